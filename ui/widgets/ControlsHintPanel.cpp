#include "ui/widgets/ControlsHintPanel.h"

#include "ai/CharacterTracker.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/session/Session.h"
#include "modes/MatchLeader.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void ControlsHintPanel::Describe(TypeOf<ControlsHintPanel>& type)
{
    type.Field("RaptorInstructions", &ControlsHintPanel::RaptorInstructions);
    type.Field("LaserInstructions", &ControlsHintPanel::LaserInstructions);
}

void ControlsHintPanel::OnFrame()
{
    constexpr double secondsBetweenChecks = 0.33;
    if (SettingsManager::Instance()->ShouldHideGameUI())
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
    return player->HasUpgrade(UpgradeType::EnergyLaser) ? LaserInstructions.Get() : nullptr;
}

void ControlsHintPanel::showOnly(const Object* hint)
{
    for (Object* each : {RaptorInstructions.Get(), LaserInstructions.Get()})
        each->SetActive(each == hint);
}

} // namespace tarnwick
