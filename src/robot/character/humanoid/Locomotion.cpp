#include "robot/character/humanoid/Locomotion.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameModeManager.h"
#include "flow/lift/ArenaLift.h"
#include "level/hazards/ConveyorBelt.h"
#include "level/hazards/JumpPad.h"
#include "level/hazards/MovingPlatforms.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/EnergyUI.h"
#include "upgrades/Ability.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
constexpr float longestGroundProbe = 5;
/// How far the ground can be below the capsule's skin and still carry the robot.
constexpr float groundedMargin = 0.05f;
/// Minimum upward part of a normal. Below this, the surface is a wall next to the robot, not ground.
constexpr float leastUpwards = 0.1f;
/// Seconds for which a pushing platform is remembered.
constexpr double timeToRememberPlatform = 0.2;
/// Faster than the platform, so that it does not push again.
constexpr float platformPush = 1.5f;
constexpr int framesBetweenJumpPadLaunches = 30;
/// Fraction of the jump speed, for steps that the capsule does not climb by itself.
constexpr float stepUpShare = 0.4f;
/// Fractions of the robot's radius. Contacts below these heights are with a floor, or with a step.
constexpr float floorHeightShare = 0.8f, kneeHeightShare = 0.4f;

float flatLength(const Vector3& v) { return v.Flat().Length(); }

/// Returns the speed that remains when a robot lands on something that moves in the same direction.
float landed(float speed, float platformSpeed)
{
    return speed > 0 ? speed - std::min(speed, platformSpeed) : speed < 0 ? speed - std::max(speed, platformSpeed) : 0;
}
} // namespace

/// What is below the robot's feet in one move.
struct Locomotion::Ground
{
    bool IsSolid = false; // it carries the robot
    /// True if it carries the robot by itself, and not just because the robot is wedged in.
    bool IsWalkable = false;
    MovingPlatform* Platform = nullptr;
    tarnwick::JumpPad* JumpPad = nullptr;
    ConveyorBelt* Conveyor = nullptr;
    /// How far the platform moves in this tick.
    Vector3 PlatformWay;
};

void Locomotion::Initialize(CharacterCapsule* capsule)
{
    _characterController = capsule;
    if (!capsule)
        return;
    capsule->StoppedBy =
        static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask()) | App::Current().Layers.Mask({"StationBack"});
}

// --- Commands ---

void Locomotion::ReadHeading(const FPMoveCommandInput& input)
{
    Heading& heading = _heading = {};
    if (_its.Knockdown.IsDown() || _robot.IsGrabbedByGarbageBot() || _its.Abilities.IsUsing(UpgradeType::EnergyLaser) ||
        _its.Riding.IsRiding() || !_robot.IsMovementSimulationAllowed())
        return;
    const float vertical = input.VerticalMovement, horizontal = input.HorizontalMovement;
    const Push push(input);
    if (_its.Flight.IsEngaged())
        heading.Moves = true; // it flies in the direction of its look
    else if (push.Forward || push.Back)
    {
        heading.Direction += _robot.Forward() * vertical;
        heading.IsForward = vertical > 0;
        heading.IsBack = vertical < 0;
        heading.Moves = true;
    }
    if (push.Left || push.Right)
    {
        heading.Direction += _robot.Right() * horizontal;
        heading.IsRight = !heading.Moves && horizontal > 0;
        heading.IsLeft = !heading.Moves && horizontal < 0;
        heading.Moves = true;
    }
    if (!_robot.SupportPartialMoveSpeed)
        heading.Direction = heading.Direction.Unit();
}

void Locomotion::Execute(const CommandStep& step)
{
    const int now = Time().ServerFrame;
    rideUntil(step.ServerFrame);
    if (step.ServerFrame == now)
        return applyMovement(step);
    // For a late command, platforms must be where they were in the command's own frame.
    MovingPlatforms& platforms = App::Current().Get<MovingPlatforms>();
    platforms.StandAsInFrame(MovingPlatforms::BelievedFrame(step.ServerFrame));
    applyMovement(step);
    platforms.StandAsInFrame(now);
}

void Locomotion::Save(int serverFrame, FPMoveCommandResult& result)
{
    _now.ServerFrame = serverFrame;
    _now.Moved = _heading.Moves;
    _history.Save(serverFrame, _now);
    result.Position = _robot.Position();
    result.Velocity = _velocity;
    result.IsJumping = _isJumping;
}

void Locomotion::Restore(int serverFrame, const FPMoveCommandResult& result)
{
    _history.Restore(serverFrame, _now);
    _now.ServerFrame = serverFrame;
    if (!_its.Riding.IsRiding() || _its.Emotes.IsGrabbedForUpgrade())
        _robot.Self().SetPosition(result.Position);
    _velocity = result.Velocity;
    _isJumping = result.IsJumping;
}

// --- Ticks without commands ---

/// If a player's machine or line hangs, there are no commands for a while. Its robot then stays where it is on its
/// platform, and gets out from under one that comes down. Otherwise, a lift would leave without it.
void Locomotion::rideUntil(int serverFrame)
{
    constexpr int longestSilence = 1000; // after fewer frames, the connection has ended
    const int from = _now.ServerFrame, to = serverFrame - 1;
    if (to <= from)
        return;
    _now.ServerFrame = to;
    const bool hasAllCommands = _robot.IsOwner() && _robot.HasLocalControl();
    if (from == 0 || hasAllCommands || !_characterController || _its.Riding.IsRiding() ||
        _robot.IsGrabbedByGarbageBot())
        return;
    const MovingPlatforms& platforms = App::Current().Get<MovingPlatforms>();
    const Vector3 start = _robot.Position();
    Vector3 place = start;
    for (int frame = std::max(from, to - longestSilence) + 1; frame <= to; ++frame)
    {
        if (const MovingPlatform* platform = _now.Platform)
            place += platform->GetPositionInFrame(frame) - platform->GetPositionInFrame(frame - 1);
        place += platforms.GetWayOutFromBelow(place, bodyRadius(), bodyHeight(), frame);
    }
    if (place == start)
        return;
    _robot.Self().SetPosition(place);
    if (_robot.IsOwner())
        _its.Posture.LoseLead(place - start);
}

void Locomotion::FollowPlatforms()
{
    const int now = Time().ServerFrame;
    if (!_robot.IsOwner() && !_robot.HasLocalControl())
        _now.ServerFrame = now, _now.Platform = nullptr; // the server moves it
    else if (!_robot.IsOwner())
        rideUntil(now);
    else if (!_robot.HasLocalControl() && _now.Platform)
    {
        // The missing commands may still arrive, so for some time it only moves ahead of them.
        constexpr int patience = MovingPlatforms::FramesBelieved + 2;
        _its.Posture.GoBackToSimulatedPosition();
        rideUntil(now - patience);
        _its.Posture.GoAheadWithPlatform(_now.ServerFrame);
    }
}

// --- A move ---

void Locomotion::applyMovement(const CommandStep& step)
{
    _now.Platform = nullptr;
    if (_its.Riding.IsRiding() || _robot.IsGrabbedByGarbageBot() || !_characterController ||
        !_characterController->IsActiveAndEnabled())
        return;
    const PhysicsManager& rules = *PhysicsManager::Instance();
    const float seconds = Time().Step;
    _distanceToMove = {};
    Ground ground;
    probeGround(ground);
    ground.IsSolid = ground.IsWalkable || (_now.IsWedged && _velocity.Y <= 0);
    _now.Platform = ground.Platform;

    if (!_now.CollidedWithWall && !step.IsImmobile)
        _distanceToMove +=
            _heading.Direction * seconds * _robot.GetBaseMoveSpeed() * _its.LimbLoss.GetMoveSpeedMultiplier();
    _distanceToMove += _its.Flight.Travel(step, _now.CollidedWithWall);
    _distanceToMove += _its.Knockdown.Travel();
    keepApart(step);
    rideOnPlatform(ground, step);
    useJumpPadOrConveyor(ground, step);
    if (tryEnableJump(step, ground.PlatformWay / seconds))
        ground.IsSolid = false;
    if (_now.CollidedAtKneeHeight && ground.IsSolid)
        _velocity.Y += _robot.JumpVelocity.Y * stepUpShare;

    _distanceToMove += _velocity * seconds;
    stayInLift();
    move(ground, step);
    if (ground.IsSolid)
        dieIfCrushed(step);

    if (ground.IsSolid)
        stayOnGround(ground, step);
    else
        _velocity.Y += seconds * rules.Gravity * _robot.GravityMultiplier;
    _now.WasOnGround = ground.IsSolid;
}

void Locomotion::move(const Ground& ground, const CommandStep& step)
{
    const Vector3 before = _robot.Position();
    const float flatWay = flatLength(_distanceToMove);
    // While it is on its feet, it follows the ground down slopes and stairs. If there is no ground, it goes back up and
    // falls.
    const bool keepsFeetDown = ground.IsSolid && _distanceToMove.Y <= std::max(0.0f, ground.PlatformWay.Y);
    const float reach = keepsFeetDown ? std::max(flatWay, _characterController->StepHeight) : 0;
    const bool wasSliding = _now.CollidedWithWall;
    _now.CollidedWithWall = _now.CollidedAtKneeHeight = false;
    const bool isCarried = _characterController->Move(_distanceToMove - Vector3(0, reach, 0)).Below;
    if (reach > 0 && !isCarried)
        _robot.Self().SetPosition(_robot.Position() + Vector3(0, reach, 0));
    const Vector3 way = _robot.Position() - before;
    const float rise = way.Y - ground.PlatformWay.Y;
    // Only help with a step that has stopped the robot. The capsule climbs most steps by itself, and only grazes stairs
    // on the way down.
    _now.CollidedAtKneeHeight &= flatLength(way) < flatWay * 0.5f;
    // A robot that slides without getting anywhere could never walk or jump again.
    const bool isStuck = wasSliding && way.Length() < _distanceToMove.Length() * 0.1f;
    _now.IsWedged = isCarried && !ground.IsWalkable && (_now.IsWedged || isStuck);
    if (_now.IsWedged)
        _now.CollidedWithWall = _now.CollidedAtKneeHeight = false;
    if (_now.IsWedged && isStuck)
        _velocity = {};
    // Steps are climbed in a single tick. The body follows more smoothly.
    if (keepsFeetDown && isCarried && step.IsFirstExecution && std::abs(rise) > flatWay)
        _its.Posture.LagBehind(rise);
}

float Locomotion::groundedThreshold() const
{
    return _characterController->SkinWidth + groundedMargin + _robot.AdditionalGroundedBuffer;
}

void Locomotion::probeGround(Ground& ground)
{
    const Vector3 feet = _robot.Position();
    const float radius = bodyRadius();
    _distanceAboveGroundY = -1;
    std::array<Hit, 10> hits;
    // Farthest first, so that the ground that the robot stands on is processed last and decides.
    const Cast down =
        Cast::Along(feet + _robot.CenterOfCharacterOffset + Vector3(0, radius, 0), -Vector3::Up(), longestGroundProbe)
            .Ball(radius)
            .FarthestFirst();
    for (const Hit& hit : PhysicsManager::FindWallsAndFloors(down, hits))
    {
        if (hit.Distance == 0 || hit.Normal.Y < leastUpwards)
            continue; // the ray started inside it, or has grazed a wall
        _its.Knockdown.OnGroundInSight();
        _distanceAboveGroundY = feet.Y - hit.Point.Y;
        const bool isNear = _distanceAboveGroundY <= groundedThreshold();
        if (_velocity.Y <= 0 && isNear)
            ground.IsWalkable |= flatLength(hit.Normal) < hit.Normal.Y;
        const Object& floor = hit.Who->Self();
        ground.Platform = floor.Parent() ? floor.Parent()->Find<MovingPlatform>() : nullptr;
        if (!isNear)
            continue;
        if (const JumpPadReference* pad = floor.Find<JumpPadReference>(); pad && !ground.JumpPad)
            ground.JumpPad = pad->JumpPad;
        if (!ground.Conveyor && !_its.Knockdown.IsFalling() && !ground.Platform && !ground.JumpPad)
            ground.Conveyor = floor.Find<ConveyorBelt>();
    }
}

void Locomotion::NotePlace() { _places.Save(Time().ServerFrame, _robot.Position()); }

/// Players see each other with a delay. For collisions, the server therefore uses the position where the player saw the
/// other robot. Otherwise every contact would end in a correction.
Vector3 Locomotion::placeOf(const Character& other, const CommandStep& step) const
{
    constexpr int framesShownLate = 1; // a client shows the position that the server recorded one frame earlier
    Vector3 place = other.Position();
    const bool isFromAfar = _robot.IsOwner() && !_robot.HasLocalControl();
    if (auto* robot = isFromAfar || !step.IsFirstExecution ? dynamic_cast<const FirstPersonMover*>(&other) : nullptr)
        facultiesOf(const_cast<FirstPersonMover&>(*robot))
            .Locomotion._places.Restore(isFromAfar ? MovingPlatforms::BelievedFrame(step.ServerFrame) - framesShownLate
                                                   : step.ServerFrame,
                                        place);
    return place;
}

void Locomotion::keepApart(const CommandStep& step)
{
    Character* nearest = nullptr;
    Vector3 way;
    for (const Ref<Character>& each : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        Character* other = each;
        if (!other || other == &_robot || other == _its.Riding.GetRider() || other->CollisionRadius <= 0 ||
            !other->Self().IsActive())
            continue; // its rider moves along, so a robot on the floor would never get away from him
        const Vector3 there = placeOf(*other, step) - _robot.Position();
        if (!nearest || there.SquaredLength() < way.SquaredLength())
            nearest = other, way = there;
    }
    if (!nearest)
        return;
    // With large robots, their nearest foot is what counts.
    const Vector3 offset =
        way + nearest->GetPositionForCharacterCollisionRadiusCheck(_robot) - nearest->Position() - _distanceToMove;
    const float overlap = _robot.CollisionRadius + nearest->CollisionRadius - offset.Length();
    if (overlap > 0 && !_its.Knockdown.TryCascade(*nearest))
        _distanceToMove -= offset.Unit() * overlap;
}

void Locomotion::stayInLift()
{
    const ArenaLiftManager* manager = ArenaLiftManager::Instance();
    const ArenaLift* lift = manager ? manager->Lift.Get() : nullptr;
    if (lift && _robot.IsPlayer())
        _distanceToMove = lift->HoldPassenger(_robot.Position(), _distanceToMove);
}

void Locomotion::rideOnPlatform(Ground& ground, const CommandStep& step)
{
    const double tick = Time().Step;
    const auto start = static_cast<float>(step.ServerFrame * tick),
               end = static_cast<float>((step.ServerFrame + 1) * tick);
    if (ground.Platform && ground.Platform->MovesInFrame(step.ServerFrame))
    {
        const float sinking = -ground.Platform->GetMoveVelocityPerFrameDelta(end).Y;
        // It stays on a platform that drops away below it. A robot that jumps onto a platform from above falls
        // normally.
        const float reach = groundedThreshold() + 2 * sinking;
        if (sinking > 0 && _velocity.Y <= 0 && !_isJumping && _distanceAboveGroundY <= reach)
        {
            _distanceToMove.Y -= _distanceAboveGroundY;
            ground.IsSolid |= _now.WasOnGround;
        }
        ground.PlatformWay = ground.Platform->GetPositionDiff(start, end);
        if (ground.IsSolid && !_isJumping)
            _distanceToMove += ground.PlatformWay;
    }
    else if (_movingPlatformCollidedThisFrame && Time().Now <= _timeToUnsetMovingPlatform && step.IsFirstExecution)
    {
        const Vector3 push = _movingPlatformCollidedThisFrame->GetPositionDiff(start, end).Flat() * platformPush;
        if (push != Vector3()) // a platform that only rises or sinks does not hold the robot
            _distanceToMove = {push.X, _distanceToMove.Y, push.Z};
    }
    // A platform that comes down pushes the robot out from below.
    const Vector3 aside = App::Current().Get<MovingPlatforms>().GetWayOutFromBelow(_robot.Position(), bodyRadius(),
                                                                                   bodyHeight(), step.ServerFrame);
    if (aside != Vector3())
        _distanceToMove = {aside.X, _distanceToMove.Y, aside.Z};
}

/// Destroys a robot that cannot get out from under a platform. If the platform waited for it, both would be stuck
/// forever.
void Locomotion::dieIfCrushed(const CommandStep& step)
{
    // Death removes the robot from the session, which is not possible during its own command. So this checks one tick
    // ahead.
    const MovingPlatforms& platforms = App::Current().Get<MovingPlatforms>();
    if (!TheSession().IsServer() ||
        !platforms.AnyComesDownOn(_robot.Position(), bodyRadius(), bodyHeight(), step.ServerFrame + 1))
        return;
    _robot.After(0,
                 [&robot = _robot]
                 {
                     robot.ExplodeAllBodyParts();
                     robot.Kill(nullptr, DamageSourceType::ScriptedKill, -1);
                 });
}

float Locomotion::bodyRadius() const { return _characterController->Radius() * _robot.Self().LocalScale().X; }
float Locomotion::bodyHeight() const { return _characterController->Height() * _robot.Self().LocalScale().Y; }

/// Uses the command's own frame, so that controller and server agree, and a launch is repeated after a correction.
bool Locomotion::isJumpPadReady(int jumpPadSceneID, const CommandStep& step) const
{
    return jumpPadSceneID != _now.LastJumpPadIDTriggered ||
           step.ServerFrame - _now.LastJumpPadServerFrame >= framesBetweenJumpPadLaunches;
}

/// Returns the pad that the robot touches from above or from the side, or whose trigger it is in.
JumpPad* Locomotion::findJumpPadInReach() const
{
    const float radius = bodyRadius();
    const Cast body = Cast::Along(_robot.Position() + Vector3(0, radius, 0), Vector3::Up(), bodyHeight() - 2 * radius)
                          .Ball(radius + groundedThreshold())
                          .In(App::Current().Layers.Mask({"Default", "Environment"}))
                          .WithTriggers();
    const Vector3 head = _robot.Position() + Vector3(0, bodyHeight(), 0);
    std::array<Hit, 32> hits;
    for (const Hit& hit : App::Current().Get<Physics>().All(body, hits))
    {
        const JumpPadReference* plate = hit.What().Find<JumpPadReference>();
        if (plate && Dot(head - plate->Position(), plate->Up()) <= 0)
            continue; // it touches the underside
        if (JumpPad* pad = plate ? plate->JumpPad : hit.IsTrigger ? hit.What().Find<JumpPad>() : nullptr)
            return pad;
    }
    return nullptr;
}

void Locomotion::useJumpPadOrConveyor(Ground& ground, const CommandStep& step)
{
    // Only the server's triggers throw robots. If the robot's player is on another machine, his game would follow late,
    // with a jerk. So both look for the trigger in the same command.
    const bool isPlayedFromAfar = !TheSession().IsServer() || _robot.Net().Controller();
    if (!ground.JumpPad && isPlayedFromAfar)
        ground.JumpPad = findJumpPadInReach();
    if (ground.JumpPad && isJumpPadReady(ground.JumpPad->GetUniqueSceneIndex(), step))
    {
        SetJumpPadTriggeredData(step.ServerFrame, ground.JumpPad->GetUniqueSceneIndex());
        if (Ability* ability = step.IsFirstExecution ? _its.Abilities.Current() : nullptr)
            ability->OnJumpedOnJumpPad();
        ground.IsSolid = false;
        ground.JumpPad->SendCharacterFlying(_robot, step.IsFirstExecution);
        return;
    }
    if (!ground.Conveyor)
        return;
    const Vector3 speed = ground.Conveyor->GetCurrentMoveSpeed();
    auto drag = [](float& velocity, float along) {
        velocity = along > 0 ? std::max(along, velocity) : along < 0 ? std::min(along, velocity) : velocity;
    };
    drag(_velocity.X, speed.X);
    drag(_velocity.Z, speed.Z);
    if (!_isJumping)
        drag(_velocity.Y, speed.Y);
}

void Locomotion::stayOnGround(const Ground& ground, const CommandStep& step)
{
    _now.LastServerFrameTouchedGround = step.ServerFrame;
    _velocity.Y = std::max(0.0f, _velocity.Y);
    if (!_now.WasOnGround && ground.Platform)
    {
        _velocity.X = landed(_velocity.X, ground.PlatformWay.X / Time().Step);
        _velocity.Z = landed(_velocity.Z, ground.PlatformWay.Z / Time().Step);
    }
    const float friction = Time().Step * PhysicsManager::Instance()->GroundFrictionMultiplier;
    _velocity.X *= 1 - friction;
    _velocity.Z *= 1 - friction;
    _isJumping = false;
    if (!step.IsFirstExecution)
        return;
    _its.Melee.StopAirCleaving();
    if (FirstPersonMoverState* shared = ownState())
    {
        shared->IsJumping = false;
        shared->IsAirCleaving = false;
    }
    SetIsJumpingBools(false);
    _its.Knockdown.StopFalling();
}

void Locomotion::OnCapsuleTouch(const CapsuleTouch& touch)
{
    if (!PhysicsManager::IsEnvironment(touch.Other.Self().Layer()))
        return;
    const Vector3& normal = touch.Normal;
    const float height = touch.Point.Y - _robot.Position().Y;
    const float along = flatLength(normal), upright = std::abs(normal.Y);
    const float floorHeight = _robot.CollisionRadius * floorHeightShare;
    if (height <= floorHeight && along < upright && normal.Y > 0)
        return; // a floor
    _now.CollidedAtKneeHeight = height < _robot.CollisionRadius * kneeHeightShare;
    const bool isSteep = along > upright && normal.Y > 0;
    if (height > floorHeight && (isSteep || normal.Y < 0))
    {
        const float friction = Time().Step * PhysicsManager::Instance()->WallFrictionMultiplier;
        _velocity.X *= 1 - friction;
        _velocity.Z *= 1 - friction;
    }
    if (isSteep && _velocity.Y < 0)
    {
        _now.CollidedWithWall = true;
        _velocity = PhysicsManager::GetVectorAlongVerticalWall(normal, false) * _velocity.Length();
    }
    if (height > floorHeight && along < upright && normal.Y < 0 && _velocity.Y > 0)
        _velocity.Y = 0; // a ceiling
}

void Locomotion::SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform)
{
    _movingPlatformCollidedThisFrame = movingPlatform;
    _timeToUnsetMovingPlatform = Time().Now + timeToRememberPlatform;
}

// --- Placement ---

void Locomotion::PushUpIfUnderGround()
{
    if (_its.Riding.IsRiding() || GameModeManager::IsInLevelEditor() || !_characterController)
        return;
    const Vector3 here = _robot.Position();
    const Vector3 top(here.X, _characterController->Box().Max.Y, here.Z);
    const Hit ground = PhysicsManager::FindWallOrFloor(Cast::Along(top, -Vector3::Up(), 20));
    if (ground && ground.Point.Y > here.Y)
        _robot.Self().SetPosition({here.X, ground.Point.Y + 0.1f, here.Z});
}

Routine Locomotion::WaitThenPushDown()
{
    co_await Seconds(0.05);
    if (_its.Riding.IsRiding() || GameModeManager::IsInLevelEditor() || !_characterController)
        co_return;
    const Vector3 here = _robot.Position();
    const Hit ground = PhysicsManager::FindWallOrFloor(
        Cast::Along(here + _robot.CenterOfCharacterOffset, -Vector3::Up(), 20).Ball(_robot.CollisionRadius));
    if (ground && ground.Point.Y < here.Y)
        _robot.Self().SetPosition({here.X, ground.Point.Y, here.Z});
}

// --- Jumping ---

bool Locomotion::tryEnableJump(const CommandStep& step, const Vector3& platformVelocity)
{
    if (_isJumping || !step.Input.Jump || step.IsImmobile || _robot.IsGrabbedByGarbageBot() ||
        _its.Abilities.IsUsing(UpgradeType::EnergyLaser))
        return false;
    if (_isUsingMagBoots)
    {
        if (const GameUIRoot* root = GameUIRoot::Instance(); root && root->EnergyUI && _robot.IsMainPlayer())
            root->EnergyUI->SetErrorLabelVisible(
                LocalizationManager::Instance()->GetTranslatedString("Jumping disabled by mag boots!"));
        return false;
    }
    if (step.ServerFrame - _now.LastServerFrameTouchedGround >
        RoundToInt(_robot.NotGroundedTimeToAllowJump / Time().Step))
        return false;
    if (energy() && GameModeManager::ShouldJumpCostEnergy())
    {
        const float cost = AttackManager::Instance()->JumpEnergyCost;
        if (!energy()->CanConsume(cost))
        {
            GlobalEventManager* events = GlobalEventManager::Instance();
            if (events && step.IsFirstExecution && _robot.IsMainPlayer())
                events->Dispatch(GlobalEvents::InsufficientEnergyAttempt, cost);
            return false;
        }
        energy()->Consume(cost);
    }
    const auto* size = _robot.GetUpgrade<SizeUpgrade>(UpgradeType::Size);
    _velocity = _robot.JumpVelocity * (size ? size->JumpMultiplier : 1) + platformVelocity;
    if (FirstPersonMoverState* shared = ownState())
        shared->IsJumping = true;
    if (step.IsFirstExecution && _robot.HasLocalControl())
        SetIsJumpingBools(true);
    _isJumping = true;
    return true;
}

void Locomotion::SetVelocity(const Vector3& value)
{
    // Levels can come from other players, and a robot that is thrown too far would leave the range of valid positions.
    const Vector3 most = Vector3::One() * 1000;
    if (value.IsFinite())
        _velocity = Max(Min(value, most), -most);
}

void Locomotion::TriggerJump(const Vector3& jumpVelocity)
{
    if (_its.Riding.IsRiding())
        return;
    _its.Knockdown.StopFalling();
    if (FirstPersonMoverState* shared = ownState())
        shared->IsJumping = true;
    _robot.SetVelocity(jumpVelocity);
    SetIsJumpingBools(true);
    _its.Melee.StopAirCleaving();
}

void Locomotion::TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride)
{
    const float angle = (jumpAngleOverride > 0 ? jumpAngleOverride : _robot.BigTargetJumpAngle) * DegreesToRadians;
    const Vector3 way = worldTargetPoint - _robot.Position();
    const float distance = way.Flat().Length();
    const float gravity = PhysicsManager::Instance()->Gravity;
    const float speed =
        std::sqrt(-gravity * 0.5f * distance * distance / (distance * std::tan(angle) - way.Y)) / std::cos(angle);
    const Vector3 velocity = way.Flat().Unit() * (speed * std::cos(angle)) + Vector3(0, speed * std::sin(angle), 0);
    if (!velocity.IsFinite())
        return; // out of reach
    _robot.SetVelocity(velocity);
    SetIsJumpingBools(true);
}

void Locomotion::SetIsJumpingBools(bool isJumping)
{
    _isJumping = isJumping;
    if (!model())
        return;
    if (isJumping && !model()->GetLegsBool("IsJumping") && !_its.Flight.IsEngaged() && !_its.Knockdown.IsDown() &&
        !_its.Kick.IsKicking())
    {
        model()->PlayLegs("Jump");
        AudioManager::Instance()->PlayAt("JumpUp", _robot.Position());
    }
    model()->SetUpperBool("IsJumping", isJumping);
    model()->SetLegsBool("IsJumping", isJumping);
}

bool Locomotion::HasActivatedJumpPadRecently(int jumpPadSceneID) const
{
    return jumpPadSceneID == _now.LastJumpPadIDTriggered &&
           Time().ServerFrame - _now.LastJumpPadServerFrame < framesBetweenJumpPadLaunches;
}

void Locomotion::SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID)
{
    _now.LastJumpPadServerFrame = serverFrame;
    _now.LastJumpPadIDTriggered = jumpPadSceneID;
}

// --- Replicated state ---

void Locomotion::Show(const CommandStep& step, bool simulatesMovement)
{
    refreshShownHeading();
    if (FirstPersonMoverState* shared = ownState())
    {
        shared->IsMoving = _shownHeading.Moves;
        shared->IsMovingBack = _shownHeading.IsBack;
    }
    if (_robot.HasLocalControl() && step.IsFirstExecution && simulatesMovement)
        setIsMovingBools(_shownHeading.Moves, _shownHeading.IsBack);
}

/// An enemy that keeps its distance from a moving opponent stops and runs on many times a second. Its legs run through
/// such pauses, but not during a blow, because they carry it. The robots and mounts that players steer show each step
/// at once.
void Locomotion::refreshShownHeading()
{
    constexpr double longestPause = 0.2;
    if (_heading.Moves)
        _timeOfLastStep = Time().Now;
    if (_heading.Moves || !_robot.IsAIEnabled() || _robot.IsSwingingMeleeWeapon() ||
        Time().Now > _timeOfLastStep + longestPause)
        _shownHeading = _heading;
}

void Locomotion::setIsMovingBools(bool isMoving, bool isMovingBack)
{
    if (!model())
        return;
    model()->SetUpperBool("IsMoving", isMoving);
    model()->SetLegsBool("IsMoving", isMoving);
    model()->SetLegsBool("IsMovingBack", isMovingBack);
}

void Locomotion::Listen(FirstPersonMoverState& state)
{
    listen(state.IsMoving, &Locomotion::onWalkingChanged);
    listen(state.IsMovingBack, &Locomotion::onWalkingChanged);
    listen(state.IsJumping, &Locomotion::onIsJumpingChanged);
}

void Locomotion::ShowState()
{
    onWalkingChanged();
    onIsJumpingChanged();
}

void Locomotion::onWalkingChanged()
{
    if (const FirstPersonMoverState* shared = uncontrolledState())
        setIsMovingBools(shared->IsMoving, shared->IsMovingBack);
}

void Locomotion::onIsJumpingChanged()
{
    if (const FirstPersonMoverState* shared = uncontrolledState())
        SetIsJumpingBools(shared->IsJumping);
}

} // namespace tarnwick
