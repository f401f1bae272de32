#pragma once
#include "engine/world/RefValue.h"
#include "robot/character/Character.h"

namespace tarnwick
{

enum class GarbageState;
class GarbageTarget;
class ParticleSystem;
class Rotator;

/// Flies with a propeller and carries garbage below itself. The server controls its flight. The attack key makes it
/// grab nearby garbage, or drop its load. Every peer attaches its own debris to it.
class GarbageRobot : public Character
{
public:
    /// The point towards which its load is pulled.
    Ref<Object> GarbageAttachPoint;
    /// Plays while it holds garbage.
    Ref<ParticleSystem> CollectParticleSystem;
    float RadiusToPickUpGarbage = 0;
    int MaxPiecesToPickUp = 0;
    /// It counts as having arrived within this distance.
    float MoveStopDistance = 0;
    /// Seconds that it moves aside after running into an obstacle.
    float TimeToNavigateAroundObstacle = 0;
    /// The fraction of the angle to its target that it turns per second.
    float RotationSpeed = 0;
    /// Stops when the robot dies.
    Ref<Rotator> PropellerRotator;

    static void Describe(TypeOf<GarbageRobot>& type);

    /// The callback is called once, on arrival.
    void SetTargetMovePosition(const Vector3& targetPosition, Callback<> arrivedCallback = {});
    void StopMoving() { _isMoving = false; }
    /// From now on it flies through obstacles instead of around them.
    void StopAvoidingObstacles();
    /// Called on the server. Sets the target of the next grab.
    void SetGarbageTargetLocation(const Vector3& position);

    bool IsHoldingGarbage() const { return !IsDetached() && GarbageBot().IsHoldingGarbage; }
    void PickUpGarbageTarget(GarbageTarget& garbageTarget);
    void DropAllGarbage(GarbageState newState);
    /// Controls whether its load is pulled to the attach point.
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
    /// Until this game time it flies along the vector.
    double _timeToResumeNavigationAroundObstacle = 0;
    Vector3 _obstacleNavigationVector;
    int _stuckCount = 0;
    bool _avoidsObstacles = true;
    Vector3 _positionLastStep;
};

} // namespace tarnwick
