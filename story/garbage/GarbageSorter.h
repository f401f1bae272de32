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

/// An arm in the garbage room that picks pieces of some kinds off the belts, one after the other, and lets them fall
/// elsewhere. It rests during fights.
class GarbageSorter : public Component
{
public:
    std::vector<MechBodyPartType> SortBodyPartTypes;
    std::vector<WeaponType> SortWeaponTypes;
    Ref<Object> SortingArm;
    /// Where the arm holds a piece.
    Ref<Object> SortingArmGripTarget;
    Ref<ParticleSystem> MagnetParticleSystem;
    Ref<Object> SortingLight;
    /// At which a piece comes to the grip.
    float GarbageMoveSpeed = 0;
    /// The yaw at which it lets go; it takes pieces on the other side. Degrees, and degrees a second.
    float TargetDropRotationY = 0, RotationSpeed = 0;

    static void Describe(TypeOf<GarbageSorter>& type);

    /// Takes it, or remembers it for later, if it is of the right kind.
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
    /// The piece is in the grip.
    bool _movingGarbage = false;
    float _targetRotationY = 0;
};

/// Offers whatever comes into it to some sorters.
class GarbageSorterTrigger : public Component
{
public:
    std::vector<Ref<GarbageSorter>> SortersToNotify;

    static void Describe(TypeOf<GarbageSorterTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
