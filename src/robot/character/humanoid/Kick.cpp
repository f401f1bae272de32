#include "robot/character/humanoid/Kick.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "level/triggers/WhoEntered.h"
#include "match/MultiplayerDamageManager.h"
#include "net/schema/MeleeEvents.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/RidableCharacter.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

namespace
{
struct KickMove
{
    const char* Legs;
    /// Without the suffix for what the robot holds.
    const char* UpperBody;
    /// Direction relative to the robot.
    Vector3 Way;
    float Lunge;
};
/// Indexed by FacingDirection.
constexpr KickMove kickMoves[] = {
    {"KickForwardSideLeft", "KickSideLeft", {0, 0, 1}, 1}, {"KickBackSideRight", "KickSideRight", {0, 0, -1}, 0.5f},
    {"KickSideLeft", "KickSideLeft", {-1, 0, 0}, 1},       {"KickSideRight", "KickSideRight", {1, 0, 0}, 1},
    {"KickSideRight", "KickSideRight", {1, 0, 1}, 1},      {"KickSideLeft", "KickSideLeft", {-1, 0, 1}, 1},
    {"KickSideRight", "KickSideRight", {1, 0, -1}, 1},     {"KickSideLeft", "KickSideLeft", {-1, 0, -1}, 1},
};
constexpr float lungeSpeed = 13;

/// Directions are also received from the network, so check the range.
const KickMove& kickMoveOf(FacingDirection direction)
{
    const auto index = static_cast<size_t>(direction);
    return kickMoves[index < std::size(kickMoves) ? index : 0];
}
} // namespace

// --- Commands ---

void Kick::Execute(const CommandStep& step)
{
    if (!step.Input.SecondAttackDown)
        return;
    Answer answer = Answer::Nothing;
    if (step.IsFirstExecution)
        _answers.Save(step.ServerFrame, answer = decide(step));
    else
        _answers.Restore(step.ServerFrame, answer);
    if (answer == Answer::ShieldBash)
        if (const auto* bash = _robot.GetUpgrade<DashUpgrade>(UpgradeType::ShieldBash))
            _its.Flight.TryDash(step, *bash);
    if (answer != Answer::Kick)
        return;
    const FacingDirection direction = chooseDirection(Push(step.Input));
    Begin(step.ServerFrame, direction);
    lunge();
    tryRenderKick(step.ServerFrame, direction);
    if (FirstPersonMoverState* shared = ownState())
    {
        shared->AttackDirection = static_cast<int>(direction);
        shared->LatestKickServerFrame = step.ServerFrame;
    }
}

Kick::Answer Kick::decide(const CommandStep& step) const
{
    if (!model() || !_robot.HasUpgrade(UpgradeType::KickUnlock) || _its.Ranged.IsAimingBow() ||
        _its.Knockdown.IsOnFloor() || _now.IsKicking || _its.Riding.IsRiding() ||
        _its.Melee.IsSwinging(step.ServerFrame) || _its.Abilities.IsUsingSpecialAttack())
        return Answer::Nothing;
    if (model()->IsWeaponModelVisibleAndNotDropped(WeaponType::Shield))
    {
        if (_robot.GetUpgrade<DashUpgrade>(UpgradeType::ShieldBash))
            return Answer::ShieldBash;
        tellPlayer(GlobalEvents::PlayerTriedKickingWithShield);
        return Answer::Nothing;
    }
    if (!_robot.HasLegDamage() && !_robot.IsDamaged(MechBodyPartType::Tail))
        return Answer::Kick;
    tellPlayer(GlobalEvents::PlayerTriedToKickWithLegDamage);
    return Answer::Nothing;
}

FacingDirection Kick::chooseDirection(const Push& push) const
{
    using enum FacingDirection;
    if (_its.Flight.IsEngaged())
        return Forward;
    if (push.Left)
        return push.Forward ? ForwardLeft : push.Back ? BackLeft : Left;
    if (push.Right)
        return push.Forward ? ForwardRight : push.Back ? BackRight : Right;
    return push.Back ? Back : Forward;
}

void Kick::Begin(int serverFrame, FacingDirection direction)
{
    _now = {true, direction, serverFrame + RoundToInt(_robot.KickAnimationDuration / Time().Step)};
}

void Kick::lunge()
{
    if (!_its.Flight.IsEngaged() && !_its.Locomotion.IsJumping() && _its.Knockdown.GetDistanceLeftToKnockBack() < 1)
        _its.Knockdown.StartKnockBack(getKickVector() * lungeSpeed, kickMoveOf(_now.Direction).Lunge);
}

void Kick::EndWhenOver(int serverFrame)
{
    if (!_now.IsKicking || serverFrame <= _now.LastServerFrame || _its.Flight.IsEngaged())
        return;
    _now = {}; // also resets the direction: what it hits without a kick flies forwards
    // A command that is executed again must not turn off the probes of a later kick.
    if (model() && serverFrame >= _latestKickServerFrameRendered)
        model()->DisableAllKickProbes();
}

// --- Showing a kick, on every peer ---

void Kick::tryRenderKick(int kickServerFrame, FacingDirection kickDirection)
{
    if (kickServerFrame <= _latestKickServerFrameRendered || !model())
        return;
    _latestKickServerFrameRendered = kickServerFrame;
    if (kickDirection == FacingDirection::Forward && _its.Flight.IsEngaged())
    {
        model()->PlayLegs("KickJetpackSideLeft");
        model()->PlayUpper("KickJetpackSideLeft_Sword");
    }
    else
    {
        const KickMove& move = kickMoveOf(kickDirection);
        const float skipped = Melee::GetAttackSkipDuration(kickServerFrame);
        model()->PlayLegsWithTimeSkipped(move.Legs, skipped, true);
        model()->PlayUpperWithTimeSkipped(move.UpperBody + std::string(_robot.HaveBowEquiped() ? "_Bow" : "_Sword"),
                                          skipped, true);
    }
    AudioManager::Instance()->PlayOn("KickSwoosh", _robot.Self());
}

void Kick::Listen(FirstPersonMoverState& state)
{
    listen(state.LatestKickServerFrame, &Kick::onLatestKickServerFrameChanged);
    listen(state.AttackDirection, &Kick::onAttackDirectionChanged);
}

void Kick::onLatestKickServerFrameChanged()
{
    const FirstPersonMoverState* shared = state();
    if (!shared || !model() || shared->LatestKickServerFrame <= _latestKickServerFrameRendered)
        return;
    const auto direction = shared->AttackDirection.As<FacingDirection>();
    Begin(Time().ServerFrame, direction);
    tryRenderKick(shared->LatestKickServerFrame, direction);
}

void Kick::onAttackDirectionChanged()
{
    if (const FirstPersonMoverState* shared = observedState(); shared && _now.IsKicking)
        _now.Direction = shared->AttackDirection.As<FacingDirection>();
}

void Kick::Watch()
{
    if (observedState())
        EndWhenOver(Time().ServerFrame);
    // A somersault has a probe too, and another clip may have interrupted it.
    if (!_now.IsKicking && model()->IsKickProbeActive() && model()->LegsAnimator && model()->UpperAnimator &&
        model()->LegsAnimator->State().find("Kick") == std::string::npos &&
        !model()->UpperAnimator->State().ends_with("ShieldBash"))
        model()->DisableAllKickProbes();
}

void Kick::ShowHit(const Vector3& position)
{
    AttackManager::Instance()->CreateKickHitVFX(position);
    AudioManager::Instance()->PlayOn("KickImpact", _robot.Self());
    PlayerCameraManager::Instance()->ShakeCamera(0.1f, 0.2f);
}

// --- Hits ---

Vector3 Kick::getKickVector() const { return _robot.Self().DirectionToWorld(kickMoveOf(_now.Direction).Way.Unit()); }

void Kick::OnProbeCollidedWith(Collider& collider, bool sendFlyingRelativeProbePos, bool disableKickingGarbage)
{
    const RigidBody* body = collider.Body();
    if (!ownState() || !model() || !body || &body->Self() == &_robot.Self())
        return;
    if (Character* target = body->Find<Character>())
    {
        if (mayKick(*target, collider))
            knockDown(*target, sendFlyingRelativeProbePos);
    }
    else if (!disableKickingGarbage)
        kickGarbage(collider);
}

void Kick::kickGarbage(Collider& collider)
{
    RigidBody& body = *collider.Body();
    const GarbageTarget* garbage = body.Find<GarbageTarget>();
    if (!garbage || garbage->State != GarbageState::ReadyToCollect)
        return;
    body.SetVelocity((getKickVector() + _robot.Up() * 0.75f) * _robot.KickedVelocityMagnitude);
    if (std::exchange(_latestServerFrameWithKickGarbageSoundPlayed, Time().ServerFrame) == Time().ServerFrame)
        return;
    AudioManager::Instance()->PlayOn("KickImpact", _robot.Self());
    AttackManager::Instance()->CreateKickHitVFX(collider.Box().Centre());
}

bool Kick::mayKick(Character& target, const Collider& collider) const
{
    if (!target.IsAlive() || IsPassedOver(collider))
        return false;
    if (const auto* robot = dynamic_cast<const FirstPersonMover*>(&target);
        robot && (robot->HasFallenDown() || robot == _robot.GetCharacterRidingUs() ||
                  // A leg is longer than many walls are thick.
                  (MeleeImpactArea::IsBehindWall(collider.Box().Centre(), _robot) &&
                   MeleeImpactArea::IsBehindWall(*robot, _robot))))
        return false;
    // A foot touches many parts of a robot before the robot starts to fall, and some robots never fall.
    if (_justKicked.Has(static_cast<int>(target.Serial())))
        return false;
    return !(GameModeManager::IsCoop() && _robot.IsPlayer() && target.IsPlayer()) ||
           MultiplayerDamageManager::Instance()->IsFriendlyFireEnalbed();
}

void Kick::knockDown(Character& target, bool sendFlyingRelativeProbePos)
{
    _justKicked.Add(static_cast<int>(target.Serial()));
    const Vector3 foot = model()->GetActiveKickProbePosition();
    Vector3 direction = getKickVector();
    if (sendFlyingRelativeProbePos)
        direction = Chance().Float(0, 1) < 0.5f ? _robot.Right() : -_robot.Right();
    auto* robot = dynamic_cast<FirstPersonMover*>(&target);
    const auto* power = _robot.GetUpgrade<PowerKickUpgrade>(UpgradeType::KickPower);
    float stayDown = power ? power->StayDownTimeMultiplier : 1;
    if (robot && robot->Find<RidableCharacter>() && _robot.HasUpgrade(UpgradeType::RaptorTamer))
        stayDown *= 1.5f;
    if (robot && power && power->AutoAimForOtherEnemy)
        if (const Character* next = CharacterTracker::Instance()->GetLivingUprightEnemyInDirection(
                _robot, robot, direction, power->AutoAimMaxDistance, power->MaxAutoAimAngleY))
            direction = (next->Position() - robot->Position()).Unit().Flat();
    if (robot)
        robot->StopRiding();
    _its.Locomotion.SetVelocity((_robot.Up() - direction).Unit() * _robot.KickVelocityMagnitude);
    MultiplayerDamageManager::Instance()->NoteHit(target, &_robot);
    target.SendFalling(direction, power ? power->PowerMultiplier : 1, stayDown, power ? 0.2f : 0.5f, &_robot);
    auto event = CreateKickVFXEvent::Create(_robot.Net());
    event->VFXPosition = foot + Vector3::Up();
    event->Send();
}

} // namespace tarnwick
