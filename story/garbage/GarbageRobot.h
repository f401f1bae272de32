#pragma once
#include "engine/world/RefValue.h"
#include "robot/character/Character.h"

namespace tarnwick
{

enum class GarbageState;
class GarbageTarget;
class ParticleSystem;
class Rotator;

/// Flies by a propeller, and carries garbage below itself. The server flies it; the attack key makes it grab what lies
/// around, or let go. Every peer hangs its own debris under it.
class GarbageRobot : public Character
{
public:
    /// Where its load gathers.
    Ref<Object> GarbageAttachPoint;
    /// Plays while it holds something.
    Ref<ParticleSystem> CollectParticleSystem;
    float RadiusToPickUpGarbage = 0;
    int MaxPiecesToPickUp = 0;
    /// That near is there.
    float MoveStopDistance = 0;
    /// Seconds for which it flies aside from what it has run into.
    float TimeToNavigateAroundObstacle = 0;
    /// The part of the way to its target's direction that it turns in a second.
    float RotationSpeed = 0;
    /// Stops when the robot dies.
    Ref<Rotator> PropellerRotator;

    static void Describe(TypeOf<GarbageRobot>& type);

    /// The callback comes once, on arrival.
    void SetTargetMovePosition(const Vector3& targetPosition, Callback<> arrivedCallback = {});
    void StopMoving() { _isMoving = false; }
    /// From now on it flies through what is in its way, not around it.
    void StopAvoidingObstacles();
    /// On the server: what the next grab is after.
    void SetGarbageTargetLocation(const Vector3& position);

    bool IsHoldingGarbage() const { return !IsDetached() && GarbageBot().IsHoldingGarbage; }
    void PickUpGarbageTarget(GarbageTarget& garbageTarget);
    void DropAllGarbage(GarbageState newState);
    /// Whether its load is drawn to the attach point.
    void SetCenterGarbageEnabled(bool value) { _centerGarbageDisabled = !value; }

    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void Attached() override;
    void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                            const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                            Character* damageOrigin, DamageSourceType damageSourceType) override;

protected:
    void onDeath(Character* killer, DamageSourceType damageSourceType, int attackID) override;

private:
    GarbageBotState& GarbageBot() const { return static_cast<GarbageBotState&>(*State()); }
    void simulate();
    void moveToTarget();
    void turnTowards(const Vector3& direction);
    void onRanIntoObstacle();
    void onHoldingGarbageChanged();
    void grabGarbageAround();
    void becomeWreck();

    std::vector<Ref<GarbageTarget>> _attachedGarbagePieces;
    bool _centerGarbageDisabled = false;
    bool _isMoving = false;
    Vector3 _targetMovePosition;
    Callback<> _moveArrivedCallback;
    /// Game time until which it flies along the vector.
    double _timeToResumeNavigationAroundObstacle = 0;
    Vector3 _obstacleNavigationVector;
    int _stuckCount = 0;
    bool _avoidsObstacles = true;
    Vector3 _positionLastStep;
};

} // namespace tarnwick
