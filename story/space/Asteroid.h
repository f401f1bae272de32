#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A rock in space that ships shoot at.
class Asteroid : public Component
{
public:
    bool HasTakenDamage() const
    {
        NotYet();
        return false;
    }
    void SetCanTakeDamage(bool /*value*/) { NotYet(); }
    // On the player's screen.
    void TryCreateLocationMarker() { NotYet(); }
    void DestroyLocationMarker() { NotYet(); }
};

} // namespace tarnwick
