#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class CharacterCapsule;
class ConveyorBelt;
class MechBodyPart;
class SpiderLegIKController;

/// Carries the body of a walker: it rides above the ground on its legs, and on its head where they are gone, bounces,
/// slides, and leans to where legs are missing. It runs on the server; other peers see where the walker is.
class SpiderBodyBalancer : public Component
{
public:
    Ref<SpiderLegIKController> FrontRightLeg, FrontLeftLeg, BackRightLeg, BackLeftLeg;
    Ref<MechBodyPart> HeadBodyPart;
    /// It feels for the ground from here, and keeps this as high as the lowest voxel of the head.
    Ref<Object> HeadRaycastPosition;
    float MaxAngleToRotate = 30;
    /// The share of its speed along the ground that is lost in a second.
    float GroundFrictionMultiplier = 0;
    /// How quickly it leans: for so many seconds after a leg was hit, and otherwise.
    float RotationMultiplierAfterDamage = 0, RotationMultiplierIdle = 0, WaitBeforeReturningToidle = 0;
    /// So near the ground a foot stands on it, and the head lies on it.
    float IsOnGroundBufferLegs = 0, IsOnGroundBufferHead = 0;
    float HeadDistanceToApplyFriction = 0;
    float GravityMultiplier = 1;
    /// Of its speed, when the head lands.
    float HeadBounceFraction = 0;
    float GroundedUpwardAcceleration = 0, GroundedDownwardAcceleration = 0;
    float MaxBounceVelocity = 0;
    /// The legs push until the head is so high.
    float HeadDistanceToStopPushingUp = 0;
    /// The share of its rising and sinking that standing legs swallow in a second; without it the body would bob for
    /// ever.
    float LegDamping = 0;

    static void Describe(TypeOf<SpiderBodyBalancer>& type);

    const Vector3& GetVelocity() const { return _velocity; }
    void SetVelocity(const Vector3& value) { _velocity = value; }
    void AddVelocity(const Vector3& change) { _velocity += change; }
    void AddYVelocity(float change) { _velocity.Y += change; }
    /// How fast it means to walk from now on. With fewer legs on the ground it gets less far.
    void SetWalkVelocity(const Vector3& value) { _walkVelocity = value; }

    void OnLegDamaged();
    void RefreshLegConnectionToBodyNextFrame() { _shouldRefreshLegConnectionNextFrame = true; }

    bool IsOnGround() const { return _isOnGround; }
    bool IsHeadOnGround() const { return _isHeadOnGround; }
    float GetHeadDistanceToGround() const { return _headDistanceToGround; }
    bool HasHeadHitCeilingRecently() const;
    /// May be none.
    ConveyorBelt* GetConveyorBeltUnderFeet() const;
    /// Above a foot, best of a leg that is still whole. None while it stands low enough for its head to be struck.
    std::optional<Vector3> GetLegPositionForAIToAimAt() const;
    /// Of its head and its standing feet.
    Vector3 GetGroundedPointClosestTo(const Vector3& worldPosition) const;
    /// A leg steps only while those beside it stand.
    bool MayStep(const SpiderLegIKController& leg) const;

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    /// Some questions count legs in one order, some in another.
    using Legs = std::array<SpiderLegIKController*, 4>;
    Legs legs() const { return {FrontLeftLeg.Get(), FrontRightLeg.Get(), BackLeftLeg.Get(), BackRightLeg.Get()}; }
    int countStandingLegs() const;
    void refreshLegConnectionToBody();
    /// False when there is no ground within reach.
    bool probeHead(float startHeight);
    std::optional<float> feelGround();
    void move();
    void pushUpOrDown(std::optional<float> head);
    void reflectOffWall();
    void lean();
    void lowerHeadProbe();
    void onCharacterDied();

    double _timeToReturnToIdle = 0;
    double _lastTimeHeadHitCeiling = 0, _lastTimeTouchedGround = 0;
    Vector3 _velocity, _walkVelocity;
    bool _isOnGround = false, _isHeadOnGround = false;
    bool _shouldRefreshHeadMinYNextFrame = false, _shouldRefreshLegConnectionNextFrame = false;
    Ref<CharacterCapsule> _characterController;
    Ref<ConveyorBelt> _conveyorFromHeadRaycast;
    float _headDistanceToGround = 0;
    bool _simulationWaitingForLevelToSpawn = false;
};

} // namespace tarnwick
