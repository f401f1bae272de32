#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class BattleCruiserController;
class Character;
class CharacterModelRepairer;
class MechBodyPart;
struct MechBodyPartSnapshot;

/// Climbs out of a damaged ship, floats over its hull from one damaged part to the next and rebuilds them, and returns
/// inside. Any hit destroys it. All positions are relative to the ship's body, which is its parent.
class SpaceRepairRobot : public Component
{
public:
    // Leaving the ship.
    Vector3 StartVelocity, StartAnchorPoint;
    // Floating: it is pulled towards the place where it works, and slowed down.
    float MoveOffsetFromRepairTarget = 0;
    float GravityToAnchorPoint = 0;
    float MaxRepairRange = 0;
    /// The fractions of its speed that it loses per second: where it works, and everywhere.
    float AnchorFriction = 0, NormalFriction = 0;
    float NewTargetVelocityBoost = 0;
    // Working.
    Ref<Object> RepairParticles;
    float SecondsPerRepairChunk = 0;
    int VoxelsPerRepairChunk = 0;
    float WaitBeforeSwitchingRepairTarget = 0;
    Colour RepairColor;
    float RepairColorDuration = 0;
    // Returning.
    float GoInsideProximityTrigger = 0;
    Vector3 ReturnToShipStartOffset;
    // Its parts.
    Ref<MechBodyPart> RepairRobotBody;
    Ref<Object> BodyRoot;
    /// Has the bool "IsRepairing" and the state "Jump".
    Ref<tarnwick::Animator> Animator;

    static void Describe(TypeOf<SpaceRepairRobot>& type);

    void Initialize(BattleCruiserController& owner, CharacterModelRepairer& repairer,
                    const Vector3& localSpawnPosition);
    void OnPhysicsStep() override;

private:
    void goHome(float distance);
    void repair(float step, float distance);
    void finishIfWhole(bool isThere);
    void findNextJob();
    MechBodyPart* recreateBodyPart() const;
    void prepareNextChunk();
    void setIsRepairing(bool value);
    void onBodyDamaged(int attackID, const Vector3& impactDirection, Character* damageOrigin,
                       DamageSourceType damageSourceType);
    void die();

    Ref<BattleCruiserController> _owner;
    Ref<CharacterModelRepairer> _repairer;
    Ref<MechBodyPart> _repairTargetBodyPart;
    const MechBodyPartSnapshot* _repairTargetSnapshot = nullptr;
    Vector3 _targetAnchorPoint, _velocity, _spawnPosition;
    /// -1 while it has a job.
    double _timeToFindNextRepairJob = -1;
    bool _isRepairing = false, _isReturningToShip = false, _isGoingInsideShip = false, _isAlive = false;
    float _repairTimeLeftForNextChunk = 0;
};

} // namespace tarnwick
