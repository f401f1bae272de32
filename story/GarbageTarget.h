#pragma once
#include "combat/WeaponType.h"
#include "engine/world/App.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

enum class GarbageState
{
    NotGarbage = 0,
    ReadyToCollect = 1,
    InGarbageShute = 3,
    BeingSorted = 4,
    Sorted = 5,
    DestroyOnCollectStart = 6,
    DestroyWhenOutOfSight = 7
};

/// Marks what has fallen off a robot and lies about.
class GarbageTarget : public Component
{
public:
    GarbageState State = GarbageState::NotGarbage;
    MechBodyPartType SortingBodyPartType = MechBodyPartType::None;
    WeaponType SortingWeaponType = WeaponType::None;
    /// Collectors pass over the rest for it.
    bool IsInterestingGarbage = false;

    void MarkReadyToCollect()
    {
        State = GarbageState::ReadyToCollect;
        _timeOfBeingReadyToCollect = Time().Now;
    }

private:
    double _timeOfBeingReadyToCollect = 0;
};

} // namespace tarnwick
