#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// What is shot, and flies until it meets something.
class Projectile : public Component
{
public:
    /// Seconds.
    float TimeToLive = 0;

    bool IsOwnedByPlayer() const
    {
        NotYet();
        return false;
    }
    /// Its flight ends as on the ground.
    void OnEnvironmentCollided(bool /*playImpactVFX*/) { NotYet(); }
    /// Whoever that collider belongs to may send it back.
    void TryDeflectOnTriggerEnter(Collider& /*otherCollider*/) { NotYet(); }
};

} // namespace tarnwick
