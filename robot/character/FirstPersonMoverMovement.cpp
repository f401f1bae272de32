/*
 * Moves a robot through one tick of its command and handles jumps, launches and corrections of its
 * position. applyMovement probes the ground, gathers walking, knock back, neighbours and platforms
 * in _distanceToMove, adds the velocity, and makes a single capsule move. The touches of that move
 * set flags which the next tick reads, so part of the state always lags by one tick. Ground lives
 * for one tick and is passed along: a jump or launch clears IsSolid, and everything after it then
 * treats the robot as airborne. Steps can be executed again, so what must happen once, such as
 * sounds and shared state, is mostly tied to the first execution.
 */
#include "ai/CharacterRegistry.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/WorldSounds.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "level/hazards/GroundForRobots.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "ui/EnergyDisplay.h"
#include "upgrades/Ability.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
constexpr float longestGroundProbe = 5;
/// Over the capsule's skin: the ground may be so far below and still carry.
constexpr float groundedMargin = 0.05f;
/// Of a normal: what points less upwards is a wall beside it, not something below it.
constexpr float leastUpwards = 0.1f;
constexpr float timeBetweenNeighbourSearches = 0.1f;
/// A platform that pushes is remembered so long.
constexpr double timeToRememberPlatform = 0.2;
/// Quicker than the platform, so that it does not push again.
constexpr float platformPush = 1.5f;
constexpr int framesBetweenJumpPadLaunches = 30;
/// Of the jump's speed, for a step that the capsule does not climb by itself.
constexpr float stepUpShare = 0.4f;
/// Of the robot's radius: what is touched below them is a floor, or a step.
constexpr float floorHeightShare = 0.8f, kneeHeightShare = 0.4f;

float flatLength(const Vector3& v) { return v.Flat().Length(); }

/// What is left of the speed of one who lands on something that moves along.
float landed(float speed, float platformSpeed)
{
    // Makes a speed relative to the platform without turning it round: 5 on a platform at 3 leaves
    // 2, and 5 on one at 7 leaves 0. Against a platform at -3 it becomes 8.
    return speed > 0 ? speed - std::min(speed, platformSpeed) : speed < 0 ? speed - std::max(speed, platformSpeed) : 0;
}
} // namespace

/// What a robot has under its feet in one move.
struct FirstPersonMover::Ground
{
    bool IsSolid = false; // it carries
    /// By itself, and not just because the robot is wedged in.
    bool IsWalkable = false;
    // Set for the nearest ground found even if that is out of reach, so it does not mean that the
    // robot stands on it; IsSolid tells that.
    MovingGround* Platform = nullptr;
    LaunchingGround* JumpPad = nullptr;
    ConveyingGround* Conveyor = nullptr;
    /// How far the platform goes in this tick.
    Vector3 PlatformWay;
};

void FirstPersonMover::applyMovement(const Vector3& moveDirection, const Step& step)
{
    // Cleared before the early return, so that a rider or a grabbed robot does not keep the
    // platform of an earlier tick.
    _movingPlatform = nullptr;
    if (IsRidingOtherCharacter() || IsGrabbedByGarbageBot() || !_characterController ||
        !_characterController->IsActiveAndEnabled())
        return;
    const PhysicsManager& rules = *PhysicsManager::Instance();
    const float seconds = Time().Step;
    _distanceToMove = {};
    Ground ground;
    probeGround(ground);
    // A wedged robot has no walkable ground, yet it must count as standing, or it could neither
    // walk nor jump free. While it rises this does not apply.
    ground.IsSolid = ground.IsWalkable || (_isWedged && _velocity.Y <= 0);
    _movingPlatform = ground.Platform;

    // After sliding down something steep in the last move there is no walking for this tick, or
    // the robot would press itself back against the slope.
    if (!_collidedWithWallLastMove && !step.IsImmobile)
        _distanceToMove += moveDirection * seconds * GetBaseMoveSpeed() * _moveSpeedMultiplier;
    flyWithJetpack(step);
    if (_distanceLeftToKnockBack > 0 && Time().ServerTime() > _timeToEngageTemporaryVelocity)
    {
        // The way is counted by length. With 10 per second and a tick of 0.02 it shrinks by 0.2,
        // and the tick that uses up the rest still goes its full 0.2.
        _distanceLeftToKnockBack -= seconds * _temporaryKnockBackVelocity.Length();
        _distanceToMove += _temporaryKnockBackVelocity * seconds;
    }
    // Comes after walking and knock back because it tests the place they lead to. Platform and
    // velocity are added later and are not part of that test.
    keepApart(step);
    rideOnPlatform(ground, step);
    useJumpPadOrConveyor(ground, step);
    // The way per tick becomes a speed: 0.04 in 0.02 seconds is 2. With IsSolid cleared, move does
    // not press the feet down and stayOnGround does not end the jump in the tick that began it.
    if (tryEnableJump(step, ground.PlatformWay / seconds))
        ground.IsSolid = false;
    // Lifts the robot over a step that stopped it in the last move. A jump speed of 10 adds 4
    // upwards, which stayOnGround leaves in place since it removes only downward speed.
    if (_collidedAtKneeHeightLastMove && ground.IsSolid)
        _velocity.Y += JumpVelocity.Y * stepUpShare;

    // Added after jump and conveyor have changed the velocity, so that both already count in this
    // tick.
    _distanceToMove += _velocity * seconds;
    move(ground, step);

    if (ground.IsSolid)
        stayOnGround(ground, step);
    else
        _velocity.Y += seconds * rules.Gravity * GravityMultiplier;
    // Set last: rideOnPlatform and stayOnGround need the value of the tick before, the latter to
    // recognise a landing.
    _wasOnGroundLastMove = ground.IsSolid;
}

void FirstPersonMover::move(const Ground& ground, const Step& step)
{
    const Vector3 before = Position();
    const float flatWay = flatLength(_distanceToMove);
    // On its feet it follows the ground down slopes and stairs. Where there is none it goes back up, and falls.
    const bool keepsFeetDown = ground.IsSolid && _distanceToMove.Y <= std::max(0.0f, ground.PlatformWay.Y);
    // Down at least as far as it goes sideways, which is enough for a slope of 45 degrees, and
    // never less than a step: a way of 0.1 with a step height of 0.3 reaches 0.3.
    const float reach = keepsFeetDown ? std::max(flatWay, _characterController->StepHeight) : 0;
    // Read before the reset, because the touches during Move set both flags afresh.
    const bool wasSliding = _collidedWithWallLastMove;
    _collidedWithWallLastMove = _collidedAtKneeHeightLastMove = false;
    const bool isCarried = _characterController->Move(_distanceToMove - Vector3(0, reach, 0)).Below;
    // Nothing was found below, so the extra way down is taken back and the robot leaves the edge
    // at its own height.
    if (reach > 0 && !isCarried)
        Self().SetPosition(Position() + Vector3(0, reach, 0));
    const Vector3 way = Position() - before;
    const float rise = way.Y - ground.PlatformWay.Y;
    // Only what has stopped it needs help; most steps the capsule climbs, and stairs down it just grazes.
    _collidedAtKneeHeightLastMove &= flatLength(way) < flatWay * 0.5f;
    // Who slides and gets nowhere would never walk or jump again.
    const bool isStuck = wasSliding && way.Length() < _distanceToMove.Length() * 0.1f;
    // Being wedged begins when a sliding robot is stuck, and lasts while something too steep
    // carries it. Walkable ground or free air ends it.
    _isWedged = isCarried && !ground.IsWalkable && (_isWedged || isStuck);
    if (_isWedged)
        _collidedWithWallLastMove = _collidedAtKneeHeightLastMove = false;
    // Without this the speed of the slide would stay, though it leads nowhere.
    if (_isWedged && isStuck)
        _velocity = {};
    // Steps are taken in one tick. The body follows more softly.
    if (keepsFeetDown && isCarried && step.IsFirstExecution && std::abs(rise) > flatWay)
        _heightLag -= rise;
}

// How far the feet may be above the ground and still stand on it. The capsule keeps its skin's
// distance, so a skin of 0.08 with no extra buffer gives 0.13.
float FirstPersonMover::groundedThreshold() const
{
    return _characterController->SkinWidth + groundedMargin + AdditionalGroundedBuffer;
}

void FirstPersonMover::probeGround(Ground& ground)
{
    const Vector3 feet = Position();
    const float radius = _rayCastCollisionRadius;
    // Stays -1 when the probe finds nothing below. Otherwise it ends as the height above the
    // nearest ground accepted.
    _distanceAboveGroundY = -1;
    std::array<Hit, 10> hits;
    // The farthest first, so that the last word is that of what it stands on.
    const int count = App::Current().Get<Physics>().All(
        Cast::Along(feet + CenterOfCharacterOffset + Vector3(0, radius, 0), -Vector3::Up(), longestGroundProbe)
            .Ball(radius)
            .In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask()))
            .FarthestFirst(),
        hits);
    for (const Hit& hit : std::span(hits).first(static_cast<size_t>(count)))
    {
        if (hit.Distance == 0 || hit.Normal.Y < leastUpwards)
            continue; // it began inside, or has grazed a wall
        _isFreeFallingWithNoGroundInSight = false;
        _distanceAboveGroundY = feet.Y - hit.Point.Y;
        const bool isNear = _distanceAboveGroundY <= groundedThreshold();
        // A rising robot never stands, or the ground it has just left would end its jump. The
        // normal must point more upwards than sideways, less than 45 degrees of slope: (0.6, 0.8,
        // 0) is walkable, (0.8, 0.6, 0) is not. One such hit among several is enough.
        if (_velocity.Y <= 0 && isNear)
            ground.IsWalkable |= flatLength(hit.Normal) < hit.Normal.Y;
        const Object& floor = hit.Who->Self();
        // Overwritten with each hit, even by null, so that the nearest ground decides and a
        // platform far below a solid floor does not carry.
        ground.Platform = floor.Parent() ? floor.Parent()->Find<MovingGround>() : nullptr;
        if (!isNear)
            continue;
        if (!ground.JumpPad)
            ground.JumpPad = floor.Find<LaunchingGround>();
        if (!ground.Conveyor && !_isFalling && !ground.Platform && !ground.JumpPad)
            ground.Conveyor = floor.Find<ConveyingGround>();
    }
}

void FirstPersonMover::keepApart(const Step& step)
{
    const double now = Time().SinceSceneLoad();
    // The search runs every 0.1 seconds at most. In between the same neighbour is used at its
    // present place, which is why it is tested again for being alive.
    if (now >= _pushBackCheckTimer)
    {
        _nearestCharacter = Neighbour<CharacterRegistry>().GetClosestLivingCharacterWithCollisionRadius(*this);
        _pushBackCheckTimer = now + timeBetweenNeighbourSearches;
    }
    Character* other = _nearestCharacter;
    if (!other || !other->IsAlive())
        return;
    const Vector3 offset = other->GetPositionForCharacterCollisionRadiusCheck(*this) -
                           (GetPositionForCharacterCollisionRadiusCheck(*other) + _distanceToMove);
    // Two radii of 0.5 at a distance of 0.8 overlap by 0.2, and the robot is moved back by that
    // much. If the knock back passes on to the other one, it keeps its way.
    const float overlap = CollisionRadius + other->CollisionRadius - offset.Length();
    if (overlap > 0 && !tryCascadeKnockBackOtherCharacter(*other, step))
        _distanceToMove -= offset.Unit() * overlap;
}

void FirstPersonMover::rideOnPlatform(Ground& ground, const Step& step)
{
    const double tick = Time().Step;
    // Taken from the frame of the command and not from the clock, so that a step executed again
    // asks for the same stretch of the platform's way. Frame 100 at 0.02 covers 2.0 to 2.02.
    const auto start = static_cast<float>(step.ServerFrame * tick),
               end = static_cast<float>((step.ServerFrame + 1) * tick);
    if (ground.Platform && ground.Platform->IsCurrentlyMoving())
    {
        const float sinking = -ground.Platform->GetMoveVelocityPerFrameDelta(end).Y;
        // It stays on a platform that falls away below it; who jumps at one from above falls like everybody.
        const float reach = groundedThreshold() + 2 * sinking;
        if (sinking > 0 && _velocity.Y <= 0 && !_isJumping && _distanceAboveGroundY <= reach)
        {
            // Closes the gap to the sinking platform in this tick. Only who stood in the last tick
            // counts as carried by that.
            _distanceToMove.Y -= _distanceAboveGroundY;
            ground.IsSolid |= _wasOnGroundLastMove;
        }
        // Filled in even if the robot is not carried: a jump takes its speed from it, and move
        // measures the rise against it.
        ground.PlatformWay = ground.Platform->GetPositionDiff(start, end);
        if (ground.IsSolid && !_isJumping)
            _distanceToMove += ground.PlatformWay;
    }
    else if (_movingPlatformCollidedThisFrame && step.IsFirstExecution)
    {
        // Replaces the sideways way instead of adding to it, so walking against the platform does
        // not help. Where it goes 0.04, the robot goes 0.06. The height stays as it was.
        const Vector3 push = _movingPlatformCollidedThisFrame->GetPositionDiff(start, end).Flat() * platformPush;
        _distanceToMove = {push.X, _distanceToMove.Y, push.Z};
    }
}

/// By the command's own frame, so that controller and server agree, and a launch is made again after a correction.
bool FirstPersonMover::isJumpPadReady(int jumpPadSceneID, const Step& step) const
{
    // After a launch at frame 200 the same pad is closed until 230, while another pad launches at
    // once. A difference of 0 in a repeated step is that very launch, and has to happen again.
    const int since = step.ServerFrame - _lastJumpPadServerFrame;
    return jumpPadSceneID != _lastJumpPadIDTriggered || since >= framesBetweenJumpPadLaunches ||
           (since == 0 && !step.IsFirstExecution);
}

void FirstPersonMover::useJumpPadOrConveyor(Ground& ground, const Step& step)
{
    // A pad that is ready wins over a conveyor. The launch is noted in the first execution only,
    // and the ability hears of it once.
    if (ground.JumpPad && isJumpPadReady(ground.JumpPad->GetUniqueSceneIndex(), step))
    {
        if (step.IsFirstExecution)
        {
            SetJumpPadTriggeredData(step.ServerFrame, ground.JumpPad->GetUniqueSceneIndex());
            if (_currentAbility)
                _currentAbility->OnJumpedOnJumpPad();
        }
        ground.IsSolid = false;
        ground.JumpPad->SendCharacterFlying(*this, step.IsFirstExecution);
        return;
    }
    if (!ground.Conveyor)
        return;
    const Vector3 speed = ground.Conveyor->GetCurrentMoveSpeed();
    // Brings the speed up to that of the belt and never slows down who is faster along it: on a
    // belt at 3, a speed of 1 becomes 3 and 5 stays 5. Who runs against it is turned at once, and
    // an axis with 0 changes nothing.
    auto drag = [](float& velocity, float along) {
        velocity = along > 0 ? std::max(along, velocity) : along < 0 ? std::min(along, velocity) : velocity;
    };
    drag(_velocity.X, speed.X);
    drag(_velocity.Z, speed.Z);
    if (!_isJumping)
        drag(_velocity.Y, speed.Y);
}

void FirstPersonMover::stayOnGround(const Ground& ground, const Step& step)
{
    // tryEnableJump counts from this frame how long after leaving an edge a jump is still allowed.
    _lastServerFrameTouchedGround = step.ServerFrame;
    _velocity.Y = std::max(0.0f, _velocity.Y);
    // Only in the tick of the landing. The platform's way is added separately from now on, so its
    // share must leave the robot's own speed or it would count twice.
    if (!_wasOnGroundLastMove && ground.Platform)
    {
        _velocity.X = landed(_velocity.X, ground.PlatformWay.X / Time().Step);
        _velocity.Z = landed(_velocity.Z, ground.PlatformWay.Z / Time().Step);
    }
    // The share lost in one tick: 0.02 times a multiplier of 5 takes 10 percent, so the sliding
    // fades instead of ending at once.
    const float friction = Time().Step * PhysicsManager::Instance()->GroundFrictionMultiplier;
    _velocity.X *= 1 - friction;
    _velocity.Z *= 1 - friction;
    // Cleared in repeated steps as well, because the next of them may jump again. What follows is
    // animation and shared state, and is done once.
    _isJumping = false;
    if (!step.IsFirstExecution)
        return;
    stopAirCleavingIfActive();
    if (step.IsOwner && !IsDetached())
    {
        _state->IsJumping = false;
        _state->IsAirCleaving = false;
    }
    SetIsJumpingBools(false);
    stopFallingFromGroundCollision(step.IsOwner);
}

void FirstPersonMover::OnCapsuleTouch(const CapsuleTouch& touch)
{
    if (!PhysicsManager::IsEnvironment(touch.Other.Self().Layer()))
        return;
    const Vector3& normal = touch.Normal;
    const float height = touch.Point.Y - Position().Y;
    // Comparing both parts of the normal splits at 45 degrees: floors and ceilings have more
    // upright, walls and steep slopes more along.
    const float along = flatLength(normal), upright = std::abs(normal.Y);
    const float floorHeight = CollisionRadius * floorHeightShare;
    if (height <= floorHeight && along < upright && normal.Y > 0)
        return; // a floor
    // Only a candidate for a step. move keeps it if the robot covered less than half of its
    // intended way.
    _collidedAtKneeHeightLastMove = height < CollisionRadius * kneeHeightShare;
    const bool isSteep = along > upright && normal.Y > 0;
    if (height > floorHeight && (isSteep || normal.Y < 0))
    {
        const float friction = Time().Step * PhysicsManager::Instance()->WallFrictionMultiplier;
        _velocity.X *= 1 - friction;
        _velocity.Z *= 1 - friction;
    }
    // A fall onto a steep slope becomes a slide along it, scaled by the speed it had. The flag
    // keeps the robot from walking in the next tick.
    if (isSteep && _velocity.Y < 0)
    {
        _collidedWithWallLastMove = true;
        _velocity = PhysicsManager::GetVectorAlongVerticalWall(normal, false) * _velocity.Length();
    }
    // Without this the robot would hang under the ceiling until gravity had used up its upward
    // speed.
    if (height > floorHeight && along < upright && normal.Y < 0 && _velocity.Y > 0)
        _velocity.Y = 0; // a ceiling
}

void FirstPersonMover::SetMovingPlatformCollidedWithThisFrame(MovingGround& movingPlatform)
{
    // rideOnPlatform pushes with it only if the robot is not already over a moving platform of its
    // own.
    _movingPlatformCollidedThisFrame = movingPlatform;
    _timeToUnsetMovingPlatform = Time().Now + timeToRememberPlatform;
}

// --- Put somewhere ---

void FirstPersonMover::PushUpIfUnderGround()
{
    if (IsRidingOtherCharacter() || GameModeManager::IsInLevelEditor() || !_characterController)
        return;
    const Vector3 here = Position();
    // Cast from the top of the capsule, since from feet below the ground the ray would miss it.
    // Feet at 2.0 under ground at 2.5 are put at 2.6, a little above so that they do not start
    // inside.
    const Vector3 top(here.X, _characterController->Box().Max.Y, here.Z);
    const Hit ground = App::Current().Get<Physics>().First(
        Cast::Along(top, -Vector3::Up(), 20).In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())));
    if (ground && ground.Point.Y > here.Y)
        Self().SetPosition({here.X, ground.Point.Y + 0.1f, here.Z});
}

void FirstPersonMover::PushDownIfAboveGround() { Start(waitThenPushDown()); }

Routine FirstPersonMover::waitThenPushDown()
{
    co_await Seconds(0.05);
    // Asked after the wait, because the robot may have mounted another or lost its controller
    // meanwhile. The position is read afterwards for the same reason.
    if (IsRidingOtherCharacter() || GameModeManager::IsInLevelEditor() || !_characterController)
        co_return;
    const Vector3 here = Position();
    const Hit ground =
        App::Current().Get<Physics>().First(Cast::Along(here + CenterOfCharacterOffset, -Vector3::Up(), 20)
                                                .Ball(CollisionRadius)
                                                .In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())));
    if (ground && ground.Point.Y < here.Y)
        Self().SetPosition({here.X, ground.Point.Y, here.Z});
}

// --- Velocity ---

void FirstPersonMover::SetVelocity(const Vector3& value)
{
    _velocity = value;
    // _velocity drives the capsule. A body that physics moves needs the value too, while a
    // kinematic one does not follow velocities.
    if (_rigidBody && !_rigidBody->IsKinematic())
        _rigidBody->SetVelocity(value);
}

void FirstPersonMover::AddVelocity(const Vector3& velocityToAdd)
{
    _velocity += velocityToAdd;
    if (_rigidBody && !_rigidBody->IsKinematic())
        _rigidBody->AddVelocity(velocityToAdd);
}

// --- Jumping ---

bool FirstPersonMover::tryEnableJump(const Step& step, const Vector3& platformVelocity)
{
    if (_isJumping || !step.Input.Jump || step.IsImmobile || IsGrabbedByGarbageBot() ||
        IsUsingAbility(UpgradeType::EnergyLaser))
        return false;
    if (_isUsingMagBoots)
    {
        if (IsMainPlayer())
            Neighbour<EnergyDisplay>().SetErrorLabelVisible("Jumping disabled by mag boots!");
        return false;
    }
    // A short grace after leaving the ground: 0.1 seconds at a tick of 0.02 are 5 frames, so the
    // 5th still jumps and the 6th does not.
    if (step.ServerFrame - _lastServerFrameTouchedGround > RoundToInt(NotGroundedTimeToAllowJump / Time().Step))
        return false;
    // Comes after the other refusals, so that no energy is spent on a jump that does not happen.
    // The missing energy is reported once, and only to the main player.
    if (_energySource && GameModeManager::ShouldJumpCostEnergy())
    {
        const float cost = AttackManager::Instance()->JumpEnergyCost;
        if (!_energySource->CanConsume(cost))
        {
            GlobalEventManager* events = GlobalEventManager::Instance();
            if (events && step.IsFirstExecution && IsMainPlayer())
                events->Dispatch<float>(GlobalEvents::InsufficientEnergyAttempt, cost);
            return false;
        }
        _energySource->Consume(cost);
    }
    const auto* size = GetUpgrade<SizeUpgrade>(UpgradeType::Size);
    // Replaces the whole velocity, so an earlier fall does not weaken the jump. A height speed of
    // 10 with a multiplier of 1.2 on a lift rising at 2 gives 14.
    _velocity = JumpVelocity * (size ? size->JumpMultiplier : 1) + platformVelocity;
    if (step.IsOwner && !IsDetached())
        _state->IsJumping = true;
    if (step.IsFirstExecution && _hasLocalControl)
        SetIsJumpingBools(true);
    // Also set where SetIsJumpingBools was not called, as in a repeated step, so that the steps
    // after it know of the jump.
    _isJumping = true;
    return true;
}

// A jump imposed from outside: neither input, ground nor energy is asked. Only a rider is left
// alone.
void FirstPersonMover::TriggerJump(const Vector3& jumpVelocity)
{
    if (IsRidingOtherCharacter())
        return;
    stopFallingFromGroundCollision(IsOwner());
    if (IsOwner() && !IsDetached())
        _state->IsJumping = true;
    SetVelocity(jumpVelocity);
    SetIsJumpingBools(true);
    stopAirCleavingIfActive();
}

void FirstPersonMover::TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride)
{
    // In degrees; an override of 0 or less means the robot's own angle.
    const float angle = (jumpAngleOverride > 0 ? jumpAngleOverride : BigTargetJumpAngle) * DegreesToRadians;
    const Vector3 way = worldTargetPoint - Position();
    const float distance = way.Flat().Length();
    const float gravity = PhysicsManager::Instance()->Gravity;
    // Solves the throw for its starting speed; gravity is negative, hence the sign. At gravity -10
    // and 45 degrees, a level target 10 away needs a speed of 10, about 7.07 along and 7.07 up.
    const float speed =
        std::sqrt(-gravity * 0.5f * distance * distance / (distance * std::tan(angle) - way.Y)) / std::cos(angle);
    const Vector3 velocity = way.Flat().Unit() * (speed * std::cos(angle)) + Vector3(0, speed * std::sin(angle), 0);
    // A target above the line of the angle makes the root negative: 12 high at a distance of 10
    // and 45 degrees leaves -2 below the fraction. The robot then keeps its velocity and does not
    // jump.
    if (!velocity.IsFinite())
        return; // out of reach
    SetVelocity(velocity);
    SetIsJumpingBools(true);
}

void FirstPersonMover::SetIsJumpingBools(bool isJumping)
{
    // Before the test of the model, so that movement is right even without one.
    _isJumping = isJumping;
    if (!_characterModel)
        return;
    // The legs still hold the old value here, so clip and sound come only with the change to
    // jumping. Setting the bools first would silence both.
    if (isJumping && !_characterModel->GetLegsBool("IsJumping") && !_isJetpackEngaged && !_isOnFloorFromKick &&
        !_isFalling && !_isKicking)
    {
        _characterModel->PlayLegs("Jump");
        Neighbour<WorldSounds>().PlayAt("JumpUp", Position());
    }
    _characterModel->SetUpperBool("IsJumping", isJumping);
    _characterModel->SetLegsBool("IsJumping", isJumping);
}

void FirstPersonMover::onIsJumpingChanged()
{
    // A robot under local control has its flag from its own steps, and an older state must not
    // overwrite it.
    if (!_hasLocalControl && !IsDetached())
        SetIsJumpingBools(_state->IsJumping);
}

bool FirstPersonMover::HasActivatedJumpPadRecently(int jumpPadSceneID) const
{
    // Counts from the present frame, whereas isJumpPadReady counts from that of the command.
    return jumpPadSceneID == _lastJumpPadIDTriggered &&
           Time().ServerFrame - _lastJumpPadServerFrame < framesBetweenJumpPadLaunches;
}

void FirstPersonMover::SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID)
{
    // Only the latest pad is remembered. Who goes from one pad to a second and straight back is
    // launched again without waiting.
    _lastJumpPadServerFrame = serverFrame;
    _lastJumpPadIDTriggered = jumpPadSceneID;
}

} // namespace tarnwick
