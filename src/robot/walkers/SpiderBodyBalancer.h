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

/// Carries the body of a walker. The body rides above the ground on its legs, and on its head where legs are gone. It
/// bounces, slides, and leans towards missing legs. This runs on the server; other peers only show where the walker is.
class SpiderBodyBalancer : public Component
{
public:
    Ref<SpiderLegIKController> FrontRightLeg, FrontLeftLeg, BackRightLeg, BackLeftLeg;
    Ref<MechBodyPart> HeadBodyPart;
    /// Where it searches for the ground. It is kept at the height of the head's lowest voxel.
    Ref<Object> HeadRaycastPosition;
    float MaxAngleToRotate = 30;
    /// Fraction of its horizontal speed that is lost per second.
    float GroundFrictionMultiplier = 0;
    /// How quickly it leans. The first one applies for WaitBeforeReturningToidle seconds after a leg was hit, the
    /// second at all other times.
    float RotationMultiplierAfterDamage = 0, RotationMultiplierIdle = 0, WaitBeforeReturningToidle = 0;
    /// If a foot is closer to the ground than this, it stands on it; if the head is, it lies on it.
    float IsOnGroundBufferLegs = 0, IsOnGroundBufferHead = 0;
    float HeadDistanceToApplyFriction = 0;
    float GravityMultiplier = 1;
    /// Fraction of its speed that it keeps when the head lands.
    float HeadBounceFraction = 0;
    float GroundedUpwardAcceleration = 0, GroundedDownwardAcceleration = 0;
    float MaxBounceVelocity = 0;
    /// The legs push until the head is this high.
    float HeadDistanceToStopPushingUp = 0;
    /// Fraction of its vertical speed that standing legs absorb per second. Without it, the body would bob forever.
    float LegDamping = 0;

    static void Describe(TypeOf<SpiderBodyBalancer>& type);

    const Vector3& GetVelocity() const { return _velocity; }
    void SetVelocity(const Vector3& value) { _velocity = value; }
    void AddVelocity(const Vector3& change) { _velocity += change; }
    void AddYVelocity(float change) { _velocity.Y += change; }
    /// The velocity at which it tries to walk from now on. With fewer legs on the ground it is slower.
    void SetWalkVelocity(const Vector3& value) { _walkVelocity = value; }

    void OnLegDamaged();
    void RefreshLegConnectionToBodyNextFrame() { _shouldRefreshLegConnectionNextFrame = true; }

    bool IsHeadOnGround() const { return _isHeadOnGround; }
    float GetHeadDistanceToGround() const { return _headDistanceToGround; }
    bool HasHeadHitCeilingRecently() const;
    /// Can be null.
    ConveyorBelt* GetConveyorBeltUnderFeet() const;
    /// A point above a foot, preferably of an undamaged leg. Empty while the head is low enough to be struck.
    std::optional<Vector3> GetLegPositionForAIToAimAt() const;
    /// Considers its head and its standing feet.
    Vector3 GetGroundedPointClosestTo(const Vector3& worldPosition) const;
    /// True if all legs are damaged, and it lies on the ground or on debris instead of standing on what is left of
    /// them.
    bool IsBrokenDown() const;
    /// A leg may only step while the legs next to it are standing.
    bool MayStep(const SpiderLegIKController& leg) const;

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    /// The order that most functions use. GetLegPositionForAIToAimAt has its own.
    using Legs = std::array<SpiderLegIKController*, 4>;
    Legs legs() const { return {FrontLeftLeg.Get(), FrontRightLeg.Get(), BackLeftLeg.Get(), BackRightLeg.Get()}; }
    int countStandingLegs() const;
    void refreshLegConnectionToBody();
    /// Returns false if there is no ground within reach.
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
