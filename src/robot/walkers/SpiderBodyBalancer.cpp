#include "robot/walkers/SpiderBodyBalancer.h"
#include "core/foundation/TimeManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/LegSolver.h"
#include "engine/physics/CharacterCapsule.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/hazards/ConveyorBelt.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "robot/walkers/SpiderLegIKController.h"

namespace tarnwick
{

namespace
{
/// How far above the head the search for the ground starts. Under a low roof it starts lower.
constexpr float headProbeHeight = 10, lowHeadProbeHeight = 2, headProbeLength = 30;
/// After this many seconds in the air, friction also applies there.
constexpr double longestSlide = 3;
constexpr double ceilingSeconds = 2;
constexpr float wallBounce = 0.7f;
/// A missing leg counts as a foot at this height above the ground.
constexpr float missingLegHeight = 2;
/// Heads lower than this are within reach of a blade.
constexpr float headOutOfReach = 3;
constexpr float aimAboveFoot = 2;
constexpr float nearGround = 3;

float footHeight(const SpiderLegIKController* leg)
{
    return leg && leg->HasLowerLegsAttached() ? leg->GetDistanceToGround() : missingLegHeight;
}
} // namespace

void SpiderBodyBalancer::Describe(TypeOf<SpiderBodyBalancer>& type)
{
    type.Field("FrontRightLeg", &SpiderBodyBalancer::FrontRightLeg);
    type.Field("FrontLeftLeg", &SpiderBodyBalancer::FrontLeftLeg);
    type.Field("BackRightLeg", &SpiderBodyBalancer::BackRightLeg);
    type.Field("BackLeftLeg", &SpiderBodyBalancer::BackLeftLeg);
    type.Field("HeadBodyPart", &SpiderBodyBalancer::HeadBodyPart);
    type.Field("HeadRaycastPosition", &SpiderBodyBalancer::HeadRaycastPosition);
    type.Field("MaxAngleToRotate", &SpiderBodyBalancer::MaxAngleToRotate);
    type.Field("GroundFrictionMultiplier", &SpiderBodyBalancer::GroundFrictionMultiplier);
    type.Field("RotationMultiplierAfterDamage", &SpiderBodyBalancer::RotationMultiplierAfterDamage);
    type.Field("RotationMultiplierIdle", &SpiderBodyBalancer::RotationMultiplierIdle);
    type.Field("WaitBeforeReturningToidle", &SpiderBodyBalancer::WaitBeforeReturningToidle);
    type.Field("IsOnGroundBufferLegs", &SpiderBodyBalancer::IsOnGroundBufferLegs);
    type.Field("IsOnGroundBufferHead", &SpiderBodyBalancer::IsOnGroundBufferHead);
    type.Field("HeadDistanceToApplyFriction", &SpiderBodyBalancer::HeadDistanceToApplyFriction);
    type.Field("GravityMultiplier", &SpiderBodyBalancer::GravityMultiplier);
    type.Field("HeadBounceFraction", &SpiderBodyBalancer::HeadBounceFraction);
    type.Field("GroundedUpwardAcceleration", &SpiderBodyBalancer::GroundedUpwardAcceleration);
    type.Field("GroundedDownwardAcceleration", &SpiderBodyBalancer::GroundedDownwardAcceleration);
    type.Field("MaxBounceVelocity", &SpiderBodyBalancer::MaxBounceVelocity);
    type.Field("HeadDistanceToStopPushingUp", &SpiderBodyBalancer::HeadDistanceToStopPushingUp);
    type.Field("LegDamping", &SpiderBodyBalancer::LegDamping);
}

void SpiderBodyBalancer::OnCreated() { _characterController = Find<CharacterCapsule>(); }

void SpiderBodyBalancer::OnStarted()
{
    if (Character* robot = FindAbove<Character>())
        robot->AddDeathListener({this, &SpiderBodyBalancer::onCharacterDied});
    if (HeadBodyPart)
        HeadBodyPart->BodyPartDamaged.Add({*this, [this](int, const Vector3&, Character*, DamageSourceType)
                                           { _shouldRefreshHeadMinYNextFrame = true; }});
    _simulationWaitingForLevelToSpawn = LevelManager::Instance()->IsSpawningCurrentLevel();
}

void SpiderBodyBalancer::onCharacterDied()
{
    for (SpiderLegIKController* leg : legs())
        if (leg)
            leg->SwitchOff();
    Destroy();
}

// --- Legs ---

void SpiderBodyBalancer::OnLegDamaged() { _timeToReturnToIdle = Time().Now + WaitBeforeReturningToidle; }

void SpiderBodyBalancer::refreshLegConnectionToBody()
{
    for (SpiderLegIKController* leg : legs())
        if (leg)
            leg->RefreshConnectionToBody();
}

int SpiderBodyBalancer::countStandingLegs() const
{
    return static_cast<int>(std::ranges::count_if(legs(), [this](const SpiderLegIKController* leg)
                                                  { return leg && leg->IsGrounded(IsOnGroundBufferLegs); }));
}

bool SpiderBodyBalancer::IsBrokenDown() const
{
    return (_isHeadOnGround || countStandingLegs() == 0) &&
           std::ranges::all_of(legs(), [](const SpiderLegIKController* leg) { return !leg || leg->HasTakenDamage(); });
}

bool SpiderBodyBalancer::MayStep(const SpiderLegIKController& leg) const
{
    const bool isOnFallingDiagonal = &leg == FrontLeftLeg || &leg == BackRightLeg;
    const SpiderLegIKController* beside[] = {isOnFallingDiagonal ? FrontRightLeg.Get() : FrontLeftLeg.Get(),
                                             isOnFallingDiagonal ? BackLeftLeg.Get() : BackRightLeg.Get()};
    return std::ranges::none_of(beside, [](const SpiderLegIKController* one) { return one && one->IsStepping(); });
}

// --- Queries ---

bool SpiderBodyBalancer::HasHeadHitCeilingRecently() const
{
    return _lastTimeHeadHitCeiling > 0 && Time().Now - _lastTimeHeadHitCeiling < ceilingSeconds;
}

ConveyorBelt* SpiderBodyBalancer::GetConveyorBeltUnderFeet() const
{
    if (_conveyorFromHeadRaycast)
        return _conveyorFromHeadRaycast;
    for (const SpiderLegIKController* leg : legs())
        if (leg && leg->GetConveyorBeltFoundLastRaycast())
            return leg->GetConveyorBeltFoundLastRaycast();
    return nullptr;
}

std::optional<Vector3> SpiderBodyBalancer::GetLegPositionForAIToAimAt() const
{
    if (_headDistanceToGround <= headOutOfReach)
        return {};
    const SpiderLegIKController* chosen = nullptr;
    for (const SpiderLegIKController* leg :
         {FrontLeftLeg.Get(), FrontRightLeg.Get(), BackRightLeg.Get(), BackLeftLeg.Get()})
    {
        if (!leg || !leg->HasLowerLegsAttached())
            continue;
        if (!leg->HasTakenDamage())
        {
            chosen = leg;
            break;
        }
        if (!chosen)
            chosen = leg;
    }
    if (!chosen)
        return {};
    return chosen->GetFootTransformPosition() + Vector3::Up() * aimAboveFoot;
}

Vector3 SpiderBodyBalancer::GetGroundedPointClosestTo(const Vector3& worldPosition) const
{
    Vector3 closest = HeadRaycastPosition->Position();
    for (const SpiderLegIKController* leg : legs())
        if (leg && leg->IsGrounded(nearGround))
            if (const Vector3 foot = leg->GetFootTransformPosition();
                SquaredDistance(foot, worldPosition) < SquaredDistance(closest, worldPosition))
                closest = foot;
    return closest;
}

// --- Moving ---

void SpiderBodyBalancer::OnPhysicsStep()
{
    if (_simulationWaitingForLevelToSpawn && !LevelManager::Instance()->IsSpawningCurrentLevel())
        _simulationWaitingForLevelToSpawn = false;
    if (_simulationWaitingForLevelToSpawn || TimeManager::Instance()->IsGamePaused() ||
        GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    move();
    lean();
    if (std::exchange(_shouldRefreshHeadMinYNextFrame, false))
        lowerHeadProbe();
    if (std::exchange(_shouldRefreshLegConnectionNextFrame, false))
        refreshLegConnectionToBody();
}

bool SpiderBodyBalancer::probeHead(float startHeight)
{
    _headDistanceToGround = 0;
    _conveyorFromHeadRaycast = nullptr;
    const Hit ground = PhysicsManager::FindWallOrFloor(
        Cast::Along(HeadRaycastPosition->Position() + Vector3::Up() * startHeight, -Vector3::Up(), headProbeLength));
    if (!ground)
        return false;
    _headDistanceToGround = ground.Distance - startHeight;
    if (_headDistanceToGround < IsOnGroundBufferHead)
        _conveyorFromHeadRaycast = ground.What().Find<ConveyorBelt>();
    return true;
}

/// Returns the height of the head above the ground, or nothing if there is no ground.
std::optional<float> SpiderBodyBalancer::feelGround()
{
    bool found = probeHead(headProbeHeight);
    if (found && _headDistanceToGround < 0)
        found = probeHead(lowHeadProbeHeight); // the first hit was a roof
    _isHeadOnGround = found && _headDistanceToGround < IsOnGroundBufferHead;
    return found ? std::optional(_headDistanceToGround) : std::nullopt;
}

void SpiderBodyBalancer::move()
{
    const float seconds = Time().Step;
    const double now = Time().Now;
    const int standing = countStandingLegs();
    const std::optional<float> head = feelGround();
    _isOnGround = standing >= 3 || _isHeadOnGround;
    Vector3 carried;
    if (_isOnGround)
    {
        pushUpOrDown(head);
        if (const ConveyorBelt* belt = GetConveyorBeltUnderFeet())
            carried = belt->GetCurrentMoveSpeed().Flat();
        _lastTimeTouchedGround = now;
    }
    else
        _velocity.Y += PhysicsManager::Instance()->Gravity * seconds * GravityMultiplier;

    const bool isNearGround = _headDistanceToGround > 0 && _headDistanceToGround < HeadDistanceToApplyFriction;
    if (_isOnGround || standing > 1 || isNearGround || now - _lastTimeTouchedGround > longestSlide)
    {
        const float lost = std::min(1.0f, seconds * GroundFrictionMultiplier);
        const Vector3 wanted = _walkVelocity * (static_cast<float>(std::max(1, standing)) / 4);
        _velocity.X += (wanted.X - _velocity.X) * lost;
        _velocity.Z += (wanted.Z - _velocity.Z) * lost;
    }

    if (!_characterController)
        return;
    const CharacterCapsule::Touched touched = _characterController->Move((_velocity + carried) * seconds);
    if (touched.Above && _velocity.Y > 0)
    {
        _velocity.Y = 0;
        _lastTimeHeadHitCeiling = now;
    }
    if (touched.Below && _velocity.Y < 0)
        _velocity.Y = 0; // the edge of a leaning hull can touch the ground without the head detecting it
    if (touched.Sides)
        reflectOffWall();
}

void SpiderBodyBalancer::pushUpOrDown(std::optional<float> head)
{
    const float pull = PhysicsManager::Instance()->Gravity * Time().Step * GravityMultiplier;
    if (head && *head < IsOnGroundBufferHead && _velocity.Y < 0)
        _velocity.Y = std::min(-_velocity.Y * HeadBounceFraction, MaxBounceVelocity);
    else if (head && *head < HeadDistanceToStopPushingUp)
        _velocity.Y -= pull * GroundedUpwardAcceleration;
    else
        _velocity.Y += pull * GroundedDownwardAcceleration;
    _velocity.Y *= 1 - std::min(1.0f, Time().Step * LegDamping);
}

void SpiderBodyBalancer::reflectOffWall()
{
    const float speed = _velocity.Length();
    const Vector3 middle = Position() + _characterController->Centre();
    const Hit wall = PhysicsManager::FindWallOrFloor(Cast::Along(middle, _velocity, speed));
    if (wall)
        _velocity = (_velocity - wall.Normal * (2 * Dot(_velocity, wall.Normal))).Unit() * speed * wallBounce;
}

void SpiderBodyBalancer::lean()
{
    const float frontRight = footHeight(FrontRightLeg), frontLeft = footHeight(FrontLeftLeg),
                backRight = footHeight(BackRightLeg), backLeft = footHeight(BackLeftLeg);
    const float gain =
        (Time().Now > _timeToReturnToIdle ? RotationMultiplierIdle : RotationMultiplierAfterDamage) * Time().Step;
    auto leant = [&](float angle, float by)
    { return std::clamp(DeltaAngle(0, angle + by * gain), -MaxAngleToRotate, MaxAngleToRotate); };
    const Vector3 middle = _characterController ? _characterController->Centre() : Vector3();
    const Vector3 before = Self().PointToWorld(middle), angles = Self().LocalEuler();
    Self().SetLocalEuler({leant(angles.X, std::max(frontRight, frontLeft) - std::max(backRight, backLeft)), angles.Y,
                          leant(angles.Z, std::max(frontLeft, backLeft) - std::max(frontRight, backRight))});
    // Leans about the centre of the body, since the walker's own position is on the ground below.
    Self().SetPosition(Position() + before - Self().PointToWorld(middle));
}

void SpiderBodyBalancer::lowerHeadProbe()
{
    const std::optional<Vector3> lowest = HeadBodyPart ? HeadBodyPart->GetWorldPositionOfMinLocalY() : std::nullopt;
    if (!lowest)
        return;
    const Vector3 probe = HeadRaycastPosition->Position();
    HeadRaycastPosition->SetPosition({probe.X, lowest->Y, probe.Z});
}

} // namespace tarnwick
