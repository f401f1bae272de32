#include "ui/upgrades/CloneUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/CloneManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"

namespace tarnwick
{

void CloneUI::Describe(TypeOf<CloneUI>& type)
{
    type.Field("CloneIconTemplate", &CloneUI::CloneIconTemplate);
    type.Field("TeamRevivalTemplate", &CloneUI::TeamRevivalTemplate);
    type.Field("TransferIconTemplate", &CloneUI::TransferIconTemplate);
}

void CloneUI::OnCreated()
{
    for (Event<> name : {GlobalEvents::CloneCreated, GlobalEvents::CloneDestroyed, GlobalEvents::PlayerKilled,
                         GlobalEvents::CloneActivated, GlobalEvents::GameRestarted,
                         GlobalEvents::ConsciousnessTransfersLeftChanged, GlobalEvents::NumSharedCoopClonesChanged})
        GlobalEventManager::Instance()->AddEventListener(name, this, &CloneUI::refreshIcons);
}

void CloneUI::Show()
{
    Self().SetActive(true);
    refreshIcons();
}

void CloneUI::refreshIcons()
{
    Self().DestroyChildren();
    const bool transfers = GameModeManager::ConsciousnessTransferToKillerEnabled();
    const CloneUIIcon& icon = transfers                            ? *TransferIconTemplate
                              : GameModeManager::UsesTeamRevival() ? *TeamRevivalTemplate
                                                                   : *CloneIconTemplate;
    const int count = transfers ? GameDataManager::Instance()->GetNumConsciousnessTransfersLeft()
                                : CloneManager::Instance()->GetNumClones();
    constexpr int mostThatFit = 40;
    for (int i = 0; i < std::min(count, mostThatFit); ++i)
        App::Current().World.Instantiate(icon, Placement(Self()));
}

} // namespace tarnwick
