#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Marks a robot that others can ride.
class RidableCharacter : public Component
{
public:
    bool CanBeMountedBy(const FirstPersonMover& /*rider*/) const
    {
        NotYet();
        return false;
    }
    /// Of that EnemyType, in place of the one that it has. None for no type, and for the same as last time.
    FirstPersonMover* SpawnRider(int /*riderEnemyType*/, bool /*isAlliedWithPlayer*/)
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
