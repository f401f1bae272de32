#include "combat/effects/GlobalFireParticleSystem.h"

namespace tarnwick
{

void GlobalFireParticleSystem::Describe(TypeOf<GlobalFireParticleSystem>& type)
{
    type.Field("FireSystem", &GlobalFireParticleSystem::FireSystem);
    type.Field("FireSystemBig", &GlobalFireParticleSystem::FireSystemBig);
}

void GlobalFireParticleSystem::SpawnSingleBig(const Vector3& worldPos)
{
    GlobalFireParticleSystem* all = Instance();
    if (all && all->FireSystem)
        all->FireSystem->Emit({.Position = worldPos});
}

void GlobalFireParticleSystem::SpawnSingleBig(const Vector3& worldPos, const Vector3& startVelocity, float lifeTime)
{
    GlobalFireParticleSystem* all = Instance();
    if (all && all->FireSystemBig)
        all->FireSystemBig->Emit({.Position = worldPos, .Velocity = startVelocity, .Lifetime = lifeTime});
}

} // namespace tarnwick
