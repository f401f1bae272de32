#pragma once
#include "combat/projectiles/Projectile.h"

namespace tarnwick
{

/// A projectile that cuts what it passes.
class ArrowProjectile : public Projectile
{
};

} // namespace tarnwick
