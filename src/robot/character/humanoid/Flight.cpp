#include "robot/character/humanoid/Flight.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/JetpackVFX.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "level/hazards/LavaFloor.h"
#include "net/schema/MeleeEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

// --- Commands ---

void Flight::TryEngageOrDash(const CommandStep& step)
{
    _newestFrame = std::max(_newestFrame, step.ServerFrame);
    // It may have mounted in flight, or a correction may have gone back to a flight that was already over.
    const bool isCarried = _robot.IsGrabbedByGarbageBot() || _its.Riding.IsRiding();
    if (isCarried || _its.Knockdown.IsImmobilized())
        _now.IsEngaged = false;
    if (!step.Input.JetpackHeld || _now.IsEngaged || isCarried || _its.Knockdown.IsDown() ||
        _its.Abilities.IsUsingSpecialAttack())
        _now.HasDashedForThisKeyHeld = false;
    else if (const auto* jetpack = _robot.GetUpgrade<JetpackUpgrade>(UpgradeType::Jetpack))
        tryEngage(step, *jetpack);
    else if (const auto* dash = _robot.GetUpgrade<DashUpgrade>(UpgradeType::Dash);
             dash && !_now.HasDashedForThisKeyHeld && !_its.Kick.IsKicking())
        TryDash(step, *dash);
    if (step.IsFirstExecution)
        show();
}

void Flight::Save(int serverFrame, FPMoveCommandResult&)
{
    if (serverFrame == _stoppedAfterFrame)
        _now.IsEngaged = false;
    _history.Save(serverFrame, _now);
}

void Flight::Restore(int serverFrame, const FPMoveCommandResult&)
{
    _history.Restore(serverFrame, _now);
    if (serverFrame == _stoppedAfterFrame)
        _now.IsEngaged = false;
}

bool Flight::canPay(float cost, const CommandStep& step) const
{
    if (!energy() || energy()->CanConsume(cost))
        return true;
    if (step.IsFirstExecution && _robot.IsMainPlayer())
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, cost);
    return false;
}

// --- The jetpack ---

void Flight::tryEngage(const CommandStep& step, const JetpackUpgrade& jetpack)
{
    bool isBarred = _its.SpinLimit.HasJustLetGo() || _its.Knockdown.IsImmobilized();
    if (step.IsFirstExecution)
        _wasBarred.Save(step.ServerFrame, isBarred);
    else
        _wasBarred.Restore(step.ServerFrame, isBarred);
    if (model() && !isBarred && !isDashOnCooldown(step, _robot.GetUpgrade<DashUpgrade>(UpgradeType::Dash)) &&
        canPay(jetpack.MinEnergyToActivate, step))
        engage(&jetpack);
}

void Flight::engage(const JetpackUpgrade* jetpack)
{
    _now.IsEngaged = true;
    if (jetpack)
        _now.MinEnergyLeftToDrain =
            energy() ? std::min(energy()->GetCurrentEnergy(), jetpack->EnergyToDrain) : jetpack->EnergyToDrain;
}

void Flight::SetEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade)
{
    if (engaged && model() && !_robot.IsDetached())
    {
        engage(jetpackUpgrade);
        _stoppedAfterFrame = -1;
    }
    else if (!engaged && std::exchange(_now.IsEngaged, false))
        _stoppedAfterFrame = _newestFrame;
    show();
}

Vector3 Flight::Travel(const CommandStep& step, bool slidesDownWall)
{
    if (!_now.IsEngaged || step.IsImmobile)
        return {};
    Vector3 way;
    if (const auto* jetpack = _robot.GetUpgrade<JetpackUpgrade>(UpgradeType::Jetpack))
    {
        if (!slidesDownWall)
            way = _robot.Forward() * Time().Step *
                  (GameModeManager::UsesMultiplayerJetpackSpeed() ? jetpack->TravelVelocityMultiplayer
                                                                  : jetpack->TravelVelocity);
        const float drain = Time().Step * jetpack->EnergyDrainPerSecond;
        _now.IsEngaged =
            (!energy() || energy()->CanConsume(drain)) && (_now.MinEnergyLeftToDrain > 0 || step.Input.JetpackHeld);
        if (_now.IsEngaged && energy())
            energy()->Consume(drain);
        _now.MinEnergyLeftToDrain -= drain;
    }
    else
        _now.IsEngaged = false; // it has lost its upgrades in flight
    if (step.IsFirstExecution)
        show();
    return way;
}

void Flight::show()
{
    if (_isShownEngaged == _now.IsEngaged || !model())
        return;
    const bool engaged = _isShownEngaged = _now.IsEngaged;
    if (FirstPersonMoverState* shared = ownState(); shared && !TheSession().IsSinglePlayer())
        shared->IsJetpackEngaged = engaged;
    setBothBools("IsJetPackEngaged", engaged);
    if (!engaged)
        model()->DisableAllKickProbes();
    else if (!_its.Kick.IsKicking())
        model()->PlayLegs("Jetpack_Idle");
    if (cameraAnimator())
        cameraAnimator()->SetBool("HasJetPack", engaged);
    if (JetpackVFX* flames = model()->JetpackVFX)
        flames->SetVFXActive(engaged);
    tellPlayer(engaged ? GlobalEvents::PlayerJetpackEngaged : GlobalEvents::PlayerJetpackDisengaged);
}

void Flight::Listen(FirstPersonMoverState& state) { listen(state.IsJetpackEngaged, &Flight::onEngagedChanged); }

void Flight::onEngagedChanged()
{
    if (const FirstPersonMoverState* shared = observedState())
        SetEngaged(shared->IsJetpackEngaged, nullptr);
}

void Flight::OnProbeTouchedLavaFloor(LavaFloor& lavaFloor)
{
    if (!_now.IsEngaged || !_its.Kick.IsKicking())
        return;
    if (MechBodyPart* leg = _robot.GetBodyPart(MechBodyPartType::RightLeg))
        lavaFloor.SetBodyPartOnFire(leg->GetMyVolume().GetVoxelWorldPosition(0, 0, 5), *leg);
}

// --- The dash ---

bool Flight::isDashOnCooldown(const CommandStep& step, const DashUpgrade* dashUpgrade) const
{
    const int since = step.ServerFrame - _now.LastServerFrameDashed;
    return dashUpgrade && since != 0 &&
           static_cast<float>(since) / std::round(1 / Time().Step) < dashUpgrade->CooldownTime;
}

void Flight::TryDash(const CommandStep& step, const DashUpgrade& dashUpgrade)
{
    if (isDashOnCooldown(step, &dashUpgrade) || !canPay(dashUpgrade.EnergyCost, step))
        return;
    _now.HasDashedForThisKeyHeld = true;
    _now.LastServerFrameDashed = step.ServerFrame;
    _now.IsEngaged = false;
    _its.Knockdown.StartKnockBack(_robot.Forward() * dashUpgrade.DashSpeed, dashUpgrade.DashDistance);
    if (const auto* leap = dynamic_cast<const JumpDashUpgrade*>(&dashUpgrade))
    {
        const Vector3 upwards(0, leap->VerticalVelocity, 0);
        if (step.IsFirstExecution)
        {
            _robot.TriggerJump(upwards);
            AttackManager::Instance()->CreateRocketJumpVFX(_robot.GetCenterOfChestPosition());
        }
        else
            _its.Locomotion.RepeatJump(upwards);
    }
    if (energy())
        energy()->Consume(dashUpgrade.EnergyCost);
    const bool isShieldBash = dashUpgrade.UpgradeType == UpgradeType::ShieldBash;
    if (step.IsFirstExecution)
    {
        show();
        playDashAnimation(isShieldBash);
        if (ownState())
        {
            auto event = DashEvent::Create(_robot.Net(), EntityTargets::EveryoneExceptController);
            event->IsShieldBash = isShieldBash;
            event->Send();
        }
    }
    if (isShieldBash)
        _its.Kick.Begin(step.ServerFrame, FacingDirection::Forward);
}

void Flight::OnDashEvent(bool isShieldBash)
{
    if (observedState() && !_robot.IsGrabbedByGarbageBot())
        playDashAnimation(isShieldBash);
}

void Flight::playDashAnimation(bool isShieldBash)
{
    if (_robot.IsDetached() || !model() || _its.Kick.IsKicking())
        return;
    if (!_its.Melee.IsSwinging() && !_its.Blocking.IsUnbalanced())
        model()->PlayUpper(isShieldBash ? "ShieldBash" : "Dash");
    model()->PlayLegs(_robot.GetUpgrade<JumpDashUpgrade>(UpgradeType::Dash) ? "SpinKickForward" : "Dash");
    if (_robot.IsMainPlayer() && !_its.Ranged.IsAimingBow())
        _robot.PlayCameraAnimation(_robot.HaveBowEquiped() ? "BowDash" : "Dash", 0.2f);
    if (const JetpackVFX* flames = model()->JetpackVFX; flames && (!flames->DisableVFXForEnemies || _robot.IsPlayer()))
        AttackManager::Instance()->CreateDashVFX(flames->Self());
    else
        AudioManager::Instance()->PlayOn("DashActivateNoJetpack", _robot.Self());
}

} // namespace tarnwick
