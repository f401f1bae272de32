#include "robot/character/humanoid/Knockdown.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "net/schema/MeleeEvents.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
/// One way for a robot to get up.
struct GetUpRoll
{
    FacingDirection Direction;
    const char* Animation;
    /// Direction relative to the robot.
    Vector3 Way;
    float Distance;
    /// Seconds until it starts to move, and until it stands.
    float Wait, Duration;
};
constexpr GetUpRoll getUpRolls[] = {
    {FacingDirection::Forward, "Fallen_RollUp", {0, 0, 1}, 2, 0.6f, 1},
    {FacingDirection::Back, "Fallen_RollBack", {0, 0, -1}, 10, 0.3f, 1},
    {FacingDirection::Left, "Fallen_RollLeft", {-1, 0, 0}, 10, 0, 0.8f},
    {FacingDirection::Right, "Fallen_RollRight", {1, 0, 0}, 10, 0, 0.8f},
};
constexpr float rollSpeed = 25;
constexpr float secondsBetweenKnockBacks = 2;
/// While it slides over the floor faster than this, it knocks over others.
constexpr float slowestCascade = 0.2f;
/// A robot with no ground within this distance below it is falling out of the world.
constexpr float freeFallDepth = 100;

/// Results contain a push in steps of a hundredth, from -100 to 100, and truncate the rest; see FPMoveCommandResult.
constexpr float pushGrain = 0.01f;
float roundedForResult(float value)
{
    return std::round((std::clamp(value, -99.0f, 99.0f) + 100) / pushGrain) * pushGrain - 100;
}
} // namespace

bool Knockdown::IsImmobilized() const
{
    const FirstPersonMoverState* shared = state();
    return IsDown() || (shared && Time().ServerTime() < shared->TimeToRecoverFromStunned);
}

// --- Falling ---

void Knockdown::SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                            float verticalForceAddition, Character* characterWhoKickedUs)
{
    FirstPersonMoverState* shared = ownState();
    if (!shared || !_robot.IsAlive() || _robot.CannotFallOver || _its.Riding.IsRiding())
        return;
    rememberKicker(characterWhoKickedUs);
    float stayDown = GameModeManager::IsUsingMultiplayerStayDownTime() ? _robot.KickedTimeToStayDownMultiplayer
                                                                       : _robot.KickedTimeToStayDown;
    if (upgrades())
        stayDown = upgrades()->GetUpgradedFloat(UpgradeType::GetUp, stayDown);
    shared->IsFalling = true;
    shared->TimeToRecoverFromFall = Time().ServerTime() + stayDown * stayDownMultiplier;
    auto event = SendFallingEvent::Create(_robot.Net());
    event->NewVelocity =
        (direction + Vector3::Up() * verticalForceAddition).Unit() * _robot.KickedVelocityMagnitude * powerMultiplier;
    event->Send();
}

void Knockdown::OnThrown(const Vector3& velocity)
{
    if (!_robot.IsAlive())
        return;
    _robot.SwingCamera();
    if (_robot.IsOwner() || _robot.HasLocalControl())
    {
        _its.Locomotion.SetVelocity(velocity);
        if (velocity != Vector3())
            _its.Turning.Face(YawOf(velocity) + 180); // towards where the blow came from
        if (Ability* ability = _its.Abilities.Current())
            ability->OnOwnerKicked();
        _its.Abilities.StopUsing();
        if (FirstPersonMoverState* shared = ownState())
            shared->IsOnFloorFromKick = true;
        _isOnFloorFromKick = true;
        _timeToStopBeingKnockedOver = -1;
        tellCamera(true);
    }
    _isGettingUpFromKick = false;
    SetFallingBools(true);
}

void Knockdown::SetFallingBools(bool value)
{
    if (value)
    {
        _its.Melee.TurnDamageOff();
        // A robot that has rolled up in mid-air is still falling, and must be shown lying again.
        Animator* legs = model() ? model()->LegsAnimator.Get() : nullptr;
        if (!_isFalling || (legs && legs->State().find("FallDown") == std::string::npos))
            playBoth("FallDown_Intro");
        if (model())
            model()->DisableAllKickProbes(); // the clip that would have done this is interrupted
        _robot.StopJetpackingAndAimingBow();
    }
    setBothBools("IsFalling", value);
    _isFalling = value;
}

void Knockdown::StopFalling()
{
    if (!_isFalling)
        return;
    SetFallingBools(false);
    if (FirstPersonMoverState* shared = ownState())
        shared->IsFalling = false;
}

bool Knockdown::TryCascade(Character& other)
{
    const Vector3& velocity = _its.Locomotion.GetVelocity();
    if (!_robot.IsOwner() || _isGettingUpFromKick ||
        !(_isFalling || (_isOnFloorFromKick && velocity.Length() > slowestCascade)))
        return false;
    auto* kicker = dynamic_cast<FirstPersonMover*>(_robot.GetCharacterWhoKickedUsServer());
    auto* target = dynamic_cast<FirstPersonMover*>(&other);
    if (!kicker || !kicker->HasUpgrade(UpgradeType::KickPower) || !target || target == kicker || !target->IsAlive() ||
        target->HasFallenDown() || target->IsRidingOtherCharacter() || target->CannotFallOver)
        return false;
    target->SendFalling(velocity.Unit(), 1, 1, 0.5f, kicker);
    AudioManager::Instance()->PlayOn("KickImpact", _robot.Self());
    AttackManager::Instance()->CreateKickHitVFX((_robot.Position() + target->Position()) * 0.5f + Vector3::Up());
    return true;
}

void Knockdown::SendFlyingTowards(const Vector3& targetLocation)
{
    const Vector3 way = (targetLocation - _robot.Position()).Unit().Flat();
    if (RigidBody* body = _robot.Find<RigidBody>(); body && !body->IsKinematic())
        body->SetVelocity((_robot.Up() - way).Unit() * _robot.KickVelocityMagnitude);
    _robot.SendFalling(way, 1.71f, 0.5f, 0.35f, nullptr);
    _robot.Start(glideTo(targetLocation));
}

Routine Knockdown::glideTo(Vector3 targetLocation)
{
    constexpr float seconds = 1.8f;
    const Vector3 start = _robot.Position();
    for (float left = 1; left > 0;)
    {
        co_await AfterPhysicsStep();
        left = std::max(0.0f, left - Time().Step / seconds);
        _robot.MoveXAndZToPosition(Lerp(start, targetLocation, 1 - left * left * left));
    }
}

void Knockdown::CheckFreeFall()
{
    if (_isFreeFallingWithNoGroundInSight || !_its.Locomotion.IsHighAboveGround() ||
        Time().Now - _lastFreeFallingEvaluationTime < 1)
        return;
    _lastFreeFallingEvaluationTime = Time().Now;
    _isFreeFallingWithNoGroundInSight =
        !PhysicsManager::FindWallOrFloor(Cast::Along(_robot.Position(), -Vector3::Up(), freeFallDepth));
}

bool Knockdown::IsFreeFallingWithNoGroundInSight() const
{
    return _isFreeFallingWithNoGroundInSight && _its.Locomotion.GetVelocity().Y < -1;
}

// --- Getting up ---

void Knockdown::TryGetUp(const CommandStep& step)
{
    FirstPersonMoverState* shared = ownState();
    if (shared && _isOnFloorFromKick && !_isGettingUpFromKick && Time().ServerTime() > shared->TimeToRecoverFromFall &&
        Time().ServerTime() > shared->TimeToRecoverFromStunned)
    {
        const Push push(step.Input);
        const bool sitsUp = push.Forward || step.Input.AttackKeyDown;
        if (sitsUp || push.Right || push.Left || push.Back)
        {
            shared->GetUpFacingDirection = static_cast<int>(sitsUp       ? FacingDirection::Forward
                                                            : push.Right ? FacingDirection::Right
                                                            : push.Left  ? FacingDirection::Left
                                                                         : FacingDirection::Back);
            shared->GetUpCount = shared->GetUpCount + 1;
        }
    }
    if (_timeToStopBeingKnockedOver > 0 && TheSession().NetworkTime() > _timeToStopBeingKnockedOver)
        standUp();
}

void Knockdown::standUp()
{
    if (FirstPersonMoverState* shared = ownState())
        shared->IsOnFloorFromKick = false;
    _isOnFloorFromKick = _isGettingUpFromKick = false;
    _timeToStopBeingKnockedOver = -1;
    tellCamera(false);
}

void Knockdown::tellCamera(bool isDown)
{
    if (cameraAnimator())
        cameraAnimator()->SetBool("IsDown", isDown);
}

void Knockdown::onGetUpCountChanged()
{
    const FirstPersonMoverState* shared = state();
    if (!shared || shared->GetUpCount < 1)
        return;
    const auto roll =
        std::ranges::find(getUpRolls, shared->GetUpFacingDirection.As<FacingDirection>(), &GetUpRoll::Direction);
    if (roll == std::end(getUpRolls))
        return;
    // Observers must know this too. Otherwise a hit would show the robot lying down for good.
    _isGettingUpFromKick = _isOnFloorFromKick;
    if (_robot.IsOwner() || _robot.HasLocalControl())
    {
        _isGettingUpFromKick = true;
        StartKnockBack(_robot.Self().DirectionToWorld(roll->Way) * rollSpeed, roll->Distance);
        if (roll->Wait > 0)
            _timeToEngageTemporaryVelocity = Time().ServerTime() + roll->Wait;
        _timeToStopBeingKnockedOver = TheSession().NetworkTime() + roll->Duration;
    }
    tellCamera(false);
    playBoth(roll->Animation);
}

// --- Pushes ---

void Knockdown::StartKnockBack(const Vector3& velocity, float distance)
{
    _temporaryKnockBackVelocity = velocity;
    _distanceLeftToKnockBack = distance;
}

void Knockdown::KnockBack(const Vector3& velocity, float distance)
{
    if (Time().ServerTime() - _lastKnockBackTime <= secondsBetweenKnockBacks)
        return;
    _lastKnockBackTime = Time().ServerTime();
    StartKnockBack(velocity.Flat(), distance);
}

void Knockdown::RollBack()
{
    if (model())
        model()->PlayLegs("SpinKickForward");
    StartKnockBack((Vector3(0, 0.55f, 0) - _robot.Forward()) * rollSpeed, 7);
}

void Knockdown::Reset()
{
    const bool wasLying = IsLying();
    StopFalling();
    standUp();
    if (wasLying)
    {
        _robot.RestoreUpperAnimationToIdle();
        _robot.RestoreLowerAnimationToIdle();
    }
    StartKnockBack({}, 0);
    _timeToEngageTemporaryVelocity = -1;
}

Vector3 Knockdown::Travel()
{
    if (_distanceLeftToKnockBack <= 0 || Time().ServerTime() <= _timeToEngageTemporaryVelocity)
        return {};
    const float speed = _temporaryKnockBackVelocity.Length();
    // A push without speed would never end.
    _distanceLeftToKnockBack = speed > 0.5f ? _distanceLeftToKnockBack - Time().Step * speed : 0;
    return _temporaryKnockBackVelocity * Time().Step;
}

// --- Stuns ---

void Knockdown::Stun(float stunDuration)
{
    FirstPersonMoverState* shared = ownState();
    if (!shared)
        return;
    shared->IsStunned = true;
    shared->TimeToRecoverFromStunned = Time().ServerTime() + stunDuration;
}

void Knockdown::EndStun()
{
    FirstPersonMoverState* shared = ownState();
    if (shared && shared->IsStunned && Time().ServerTime() > shared->TimeToRecoverFromStunned)
        shared->IsStunned = false;
}

void Knockdown::SetIsStunnedBools(bool value)
{
    if (!model())
        return;
    if (value)
    {
        _its.Melee.TurnDamageOff();
        _robot.StopJetpackingAndAimingBow();
        if (!IsDown())
            playBoth("Stunned_Upright");
        if (!_stunnedIdleParticles)
            if (Object* sparks = AttackManager::Instance()->CreateStunnedIdleParticles())
            {
                _stunnedIdleParticles = sparks;
                sparks->SetParent(&_robot.Self());
                sparks->SetPosition(model()->GetCenterOfChestPosition());
            }
    }
    else
        DestroyStunnedIdleParticles();
    setBothBools("IsStunned", value);
}

void Knockdown::DestroyStunnedIdleParticles()
{
    Object* sparks = std::exchange(_stunnedIdleParticles, {});
    if (!sparks)
        return;
    if (PooledTemplateReference* pooled = sparks->Find<PooledTemplateReference>())
        pooled->DestroyOrReturnToPool();
    else
        sparks->Destroy();
}

// --- Replicated state ---

void Knockdown::Listen(FirstPersonMoverState& state)
{
    listen(state.IsFalling, &Knockdown::onIsFallingChanged);
    listen(state.IsStunned, &Knockdown::onIsStunnedChanged);
    listen(state.GetUpCount, &Knockdown::onGetUpCountChanged);
    listen(state.IsOnFloorFromKick, &Knockdown::onIsOnFloorChanged);
}

void Knockdown::ShowState()
{
    if (IsLying())
    {
        setBothBools("IsFalling", _isFalling);
        playBoth(_isFalling ? "FallDown" : "Fallen");
    }
    if (const FirstPersonMoverState* shared = state(); shared && shared->IsStunned)
        SetIsStunnedBools(true);
}

void Knockdown::onIsFallingChanged()
{
    const FirstPersonMoverState* shared = state();
    if (!shared)
        return;
    if (shared->IsFalling && observedState())
        _isGettingUpFromKick = false;
    SetFallingBools(shared->IsFalling);
}

void Knockdown::onIsStunnedChanged()
{
    if (const FirstPersonMoverState* shared = state())
        SetIsStunnedBools(shared->IsStunned);
}

void Knockdown::onIsOnFloorChanged()
{
    const FirstPersonMoverState* shared = state();
    if (!shared || _robot.IsOwner())
        return;
    _isOnFloorFromKick = shared->IsOnFloorFromKick;
    if (!_isOnFloorFromKick)
        standUp();
}

void Knockdown::Save(int /*serverFrame*/, FPMoveCommandResult& result)
{
    // Continues with exactly the values that arrive in its result, so that a correction leaves no difference.
    const Vector3 velocity = _temporaryKnockBackVelocity;
    StartKnockBack({roundedForResult(velocity.X), roundedForResult(velocity.Y), roundedForResult(velocity.Z)},
                   roundedForResult(std::max(0.0f, _distanceLeftToKnockBack)));
    result.TemporaryKnockBackVelocity = _temporaryKnockBackVelocity + Vector3::One() * (pushGrain / 2);
    result.DistanceLeftToKnockBack = _distanceLeftToKnockBack + pushGrain / 2;
}

void Knockdown::Restore(int /*serverFrame*/, const FPMoveCommandResult& result)
{
    StartKnockBack(result.TemporaryKnockBackVelocity, result.DistanceLeftToKnockBack);
}

} // namespace tarnwick
