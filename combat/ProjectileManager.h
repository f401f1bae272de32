#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class Projectile;

/// Keeps the arrows and bullets that are in the air.
class ProjectileManager : public Singleton<ProjectileManager>
{
public:
    void DestroyAllProjectiles() { NotYet(); }
    /// Units a second.
    virtual float GetArrowVelocity() const
    {
        NotYet();
        return 0;
    }
    /// May be none.
    Projectile* CreateRepairFlameProjectile(const Vector3& /*position*/, const Vector3& /*direction*/)
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
