#pragma once
#include "combat/WeaponType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "net/schema/MechBodyPartID.h"
#include <deque>

namespace tarnwick
{

class GarbageTarget;
class ParticleSystem;

/// An arm in the garbage room that picks certain types of pieces off the belts, one at a time, and drops them
/// elsewhere. It rests during fights.
class GarbageSorter : public Component
{
public:
    std::vector<MechBodyPartType> SortBodyPartTypes;
    std::vector<WeaponType> SortWeaponTypes;
    Ref<Object> SortingArm;
    /// The place where the arm holds a piece.
    Ref<Object> SortingArmGripTarget;
    Ref<ParticleSystem> MagnetParticleSystem;
    Ref<Object> SortingLight;
    /// The speed at which a piece moves to the grip.
    float GarbageMoveSpeed = 0;
    /// The yaw at which it drops pieces. It picks them up on the opposite side. In degrees, and degrees per second.
    float TargetDropRotationY = 0, RotationSpeed = 0;

    static void Describe(TypeOf<GarbageSorter>& type);

    /// Takes the piece, or remembers it for later, if it is of the right type.
    void OnSomethingEnteredTrigger(Collider& somethingThatEntered);

    void OnCreated() override;
    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    void takeGarbage(GarbageTarget& garbage);
    void releaseGarbage(GarbageTarget& garbage);
    void pullIntoGrip(GarbageTarget& garbage);
    void letGo();
    void onAllGarbageDestroyed();
    bool turnToTarget();

    Ref<GarbageTarget> _currentGarbageToMove;
    std::deque<Ref<GarbageTarget>> _garbageWaitingTobeMoved;
    /// True while the piece is in the grip.
    bool _movingGarbage = false;
    float _targetRotationY = 0;
};

/// Offers everything that enters it to some sorters.
class GarbageSorterTrigger : public Component
{
public:
    std::vector<Ref<GarbageSorter>> SortersToNotify;

    static void Describe(TypeOf<GarbageSorterTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
