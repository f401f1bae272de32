#pragma once
#include "combat/WeaponType.h"
#include "engine/world/App.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

class Collider;
class GarbageRobot;

/// What happens to a piece.
enum class GarbageState
{
    /// Still in use, such as the body of a living robot.
    NotGarbage = 0,
    /// Lying around. Only these pieces are collected, removed when there are too many, and moved to the garbage room.
    ReadyToCollect = 1,
    /// A garbage robot has dropped it over the chute.
    InGarbageShute = 3,
    BeingSorted = 4,
    Sorted = 5,
    /// The empty root of a dead robot.
    DestroyOnCollectStart = 6,
    DestroyWhenOutOfSight = 7
};

/// Marks garbage, and also robots, because they can be carried away too. The GarbageManager keeps track of all of them.
class GarbageTarget : public Component
{
public:
    GarbageState State = GarbageState::NotGarbage;
    /// Kept even if the garbage room overflows.
    bool IsInterestingGarbage = false;
    // Used by sorters.
    WeaponType SortingWeaponType = WeaponType::None;
    MechBodyPartType SortingBodyPartType = MechBodyPartType::None;

    /// Returns what the collider's body is marked with, or null. Ask again each time, because a robot can get its mark
    /// when it dies.
    static GarbageTarget* Of(const Collider& collider);

    void MarkReadyToCollect();
    void DestroyWhenOutOfSight() { State = GarbageState::DestroyWhenOutOfSight; }
    /// Removes the piece, or returns it to its pool if it has one. Robots that belong to a session are kept.
    void DestroyInstance();

    /// Null releases the piece. While it is carried, nothing else moves it.
    void SetCarrier(GarbageRobot* carrier);
    bool HasCarrier() const { return _carrier; }
    bool IsCarriedBy(const GarbageRobot& robot) const { return _carrier == &robot; }
    /// Moves it for one tick towards the point where its carrier gathers its load, until it touches the carrier.
    void MoveTowards(const Vector3& position);
    void OnCollidedWithCarrier();
    /// Call this in each tick for every collider that lies on a belt, with the way that the belt moves in a tick. Where
    /// belts meet, the piece moves by their average.
    void MoveWithBelt(const Vector3& way);

    void EnableColliders();
    void DisableCollodiers();

    /// Returns -1 if `a` has been lying longer, 1 if `b` has, and 0 if neither has.
    static int CompareByReadyToCollectTime(const GarbageTarget& a, const GarbageTarget& b);

    void OnEnabled() override { tryAddingToManager(); }
    void OnStarted() override { tryAddingToManager(); }
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void tryAddingToManager();
    void tryRemovingFromManager();

    Ref<GarbageRobot> _carrier;
    bool _hasCollidedWithCarrier = false;
    Vector3 _localPositionLastFrame;
    int64_t _lastTickOnBelt = -1;
    int _timesMovedByBelts = 0;
    Vector3 _wayWithBelts;
    bool _hasBeenAddedToManager = false;
    bool _hasBeenDestroyed = false;
    double _timeOfBeingReadyToCollect = 0;
};

} // namespace tarnwick
