#include "combat/projectiles/ProjectileEnvironmentCollider.h"
#include "combat/projectiles/Projectile.h"
#include "core/util/Tags.h"
#include "engine/physics/Collider.h"

namespace tarnwick
{

void ProjectileEnvironmentCollider::Describe(TypeOf<ProjectileEnvironmentCollider>& type)
{
    type.Field("Projectile", &ProjectileEnvironmentCollider::Projectile);
}

void ProjectileEnvironmentCollider::OnTriggerEnter(Collider& other)
{
    if (Tags::IsEnvironment(other.Self().Tag))
        Projectile->OnEnvironmentCollided(true);
}

} // namespace tarnwick
