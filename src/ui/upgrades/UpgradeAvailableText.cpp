#include "ui/upgrades/UpgradeAvailableText.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/ui/Label.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void UpgradeAvailableText::Describe(TypeOf<UpgradeAvailableText>& type)
{
    type.Field("Label", &UpgradeAvailableText::Label);
}

void UpgradeAvailableText::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> name : {GlobalEvents::AvailableSkillPointsChanged, GlobalEvents::MultiplayerSkillPointsUpdated,
                         GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged,
                         GlobalEvents::ArenaLiftArrived, GlobalEvents::LevelSpawned, GlobalEvents::CloneActivated,
                         GlobalEvents::GameRestarted, GlobalEvents::UILanguageChanged})
        events.AddEventListener(name, this, &UpgradeAvailableText::refresh);
    events.AddEventListener(GlobalEvents::ArenaLiftStartedUp, this, &UpgradeAvailableText::hide);
    refresh();
}

void UpgradeAvailableText::refresh()
{
    const int points = UpgradeManager::Instance()->GetAvailableSkillPoints();
    // In co-op, the lift does not wait until every player's machine has built the level.
    if (points <= 0 || GameFlowManager::Instance()->HasRoundStarted() ||
        !ArenaLiftManager::Instance()->IsLiftWaitingBelow() || !GameModeManager::IsUpgradeBotUsed() ||
        GameModeManager::IsCurrentLevelHidingTheArena())
        return hide();
    Label->Self().SetActive(true);
    Label->Text = LocalizationManager::Instance()->GetTranslatedString("Upgrades:") + " " + std::to_string(points);
}

void UpgradeAvailableText::hide() { Label->Self().SetActive(false); }

} // namespace tarnwick
