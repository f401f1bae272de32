#pragma once
#include "combat/WeaponType.h"
#include "engine/world/App.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

class GarbageRobot;

/// What is to become of a piece.
enum class GarbageState
{
    /// Still in use, like the body of a living robot.
    NotGarbage = 0,
    /// Lies about. Only these are collected, thinned out and moved to the garbage room.
    ReadyToCollect = 1,
    /// A garbage robot has let it fall over the chute.
    InGarbageShute = 3,
    BeingSorted = 4,
    Sorted = 5,
    /// The empty root of a dead robot.
    DestroyOnCollectStart = 6,
    DestroyWhenOutOfSight = 7
};

/// Marks what lies about, and robots, who may be carried off too. The GarbageManager knows all of them.
class GarbageTarget : public Component
{
public:
    GarbageState State = GarbageState::NotGarbage;
    /// Spared when the garbage room overflows.
    bool IsInterestingGarbage = false;
    // What sorters go by.
    WeaponType SortingWeaponType = WeaponType::None;
    MechBodyPartType SortingBodyPartType = MechBodyPartType::None;

    void MarkReadyToCollect();
    void DestroyWhenOutOfSight() { State = GarbageState::DestroyWhenOutOfSight; }
    /// Takes the piece away: to its pool if it has one. Robots of a session stay.
    void DestroyInstance();

    /// None lets go of it. While it is carried, nothing else moves it.
    void SetCarrier(GarbageRobot* carrier);
    bool HasCarrier() const { return _carrier; }
    bool IsCarriedBy(const GarbageRobot& robot) const { return _carrier == &robot; }
    /// A tick's way to where its carrier gathers its load, until it touches the carrier.
    void MoveTowards(const Vector3& position);
    void OnCollidedWithCarrier();

    void EnableColliders();
    void DisableCollodiers();

    /// -1 when `a` has been lying longer, 1 when `b` has, 0 for neither.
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
    bool _hasBeenAddedToManager = false;
    bool _hasBeenDestroyed = false;
    double _timeOfBeingReadyToCollect = 0;
};

} // namespace tarnwick
