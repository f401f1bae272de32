#include "ui/widgets/ControlsHintPanel.h"

#include "ai/CharacterTracker.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/session/Session.h"
#include "modes/MatchLeader.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

void ControlsHintPanel::Describe(TypeOf<ControlsHintPanel>& type)
{
    type.Field("RaptorInstructions", &ControlsHintPanel::RaptorInstructions);
    type.Field("LaserInstructions", &ControlsHintPanel::LaserInstructions);
    type.Field("NextAbilityInstructions", &ControlsHintPanel::NextAbilityInstructions);
    type.Field("AbilityText", &ControlsHintPanel::AbilityText);
}

void ControlsHintPanel::OnFrame()
{
    constexpr double secondsBetweenChecks = 0.33;
    const GameUIRoot* panels = GameUIRoot::Instance();
    const bool isCovered = panels && panels->MultiplayerPlayerList && panels->MultiplayerPlayerList->IsVisible();
    if (isCovered || SettingsManager::Instance()->ShouldHideGameUI())
        return showOnly(nullptr);
    if ((TheSession().IsServer() && !TheSession().IsSinglePlayer()) ||
        Time().Now - _timeOfLastCheck < secondsBetweenChecks)
        return;
    _timeOfLastCheck = Time().Now;
    Object* hint = wantedHint();
    if (hint && !hint->IsActiveSelf())
        Find<Animator>()->Play("Appear");
    showOnly(hint);
}

Object* ControlsHintPanel::wantedHint() const
{
    const MatchLeader* match = MatchLeader::Instance();
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    if ((match && match->IsMatchOver()) || InputManager::Instance()->IsCursorEnabled() || !player || !player->IsAlive())
        return nullptr;
    if (player->IsRidingOtherCharacter())
        return RaptorInstructions;
    // In a cutscene, the key does nothing.
    return player->GetCurrentAbility() && player->IsPlayerInputEnabled() ? LaserInstructions.Get() : nullptr;
}

void ControlsHintPanel::showOnly(const Object* hint)
{
    for (Object* each : {RaptorInstructions.Get(), LaserInstructions.Get()})
        each->SetActive(each == hint);
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    const Ability* ability = player && LaserInstructions->IsActiveSelf() ? player->GetCurrentAbility() : nullptr;
    NextAbilityInstructions->SetActive(ability && player->HasSeveralAbilities());
    if (ability)
        AbilityText->ChangeIDAndTryLocalize(ability->GetDefinition().KeyHint);
}

} // namespace tarnwick
