#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the arrows and bullets that are in the air.
class ProjectileManager : public Singleton<ProjectileManager>
{
public:
    void DestroyAllProjectiles() { NotYet(); }
};

} // namespace tarnwick
