/*
 * Sends requests for flames to shared particle systems, and ground impacts to a pool of effects.
 * The functions are static and find the single instance themselves, so callers need no reference
 * and nothing happens if there is none. Each of them first lets ofThisEdition choose between the
 * usual and the regional asset.
 */
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/effects/AttackManager.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
// Without a MobileCtrLib the usual asset is chosen. There is no fallback in the other direction:
// if the regional asset is chosen but not set, the callers below that emit flames show nothing.
template <class T>
T& ofThisEdition(T& usual, T& regional)
{
    const MobileCtrLib* mobile = MobileCtrLib::Instance();
    return mobile && mobile->IsCN ? regional : usual;
}
} // namespace

void GlobalFireParticleSystem::Describe(TypeOf<GlobalFireParticleSystem>& type)
{
    type.Field("FireSystem", &GlobalFireParticleSystem::FireSystem);
    type.Field("FireSystemBig", &GlobalFireParticleSystem::FireSystemBig);
    type.Field("FireGroundVFXPool", &GlobalFireParticleSystem::FireGroundVFXPool);
    type.Field("FireSystem_CN", &GlobalFireParticleSystem::FireSystem_CN);
    type.Field("FireSystemBig_CN", &GlobalFireParticleSystem::FireSystemBig_CN);
    type.Field("FireGroundVFXPool_CN", &GlobalFireParticleSystem::FireGroundVFXPool_CN);
    type.Field("GroundImpactVFXLifetime", &GlobalFireParticleSystem::GroundImpactVFXLifetime).AtLeast(0.01);
}

// Despite the shared name, this overload uses FireSystem and the one with a velocity uses
// FireSystemBig.
void GlobalFireParticleSystem::SpawnSingleBig(const Vector3& worldPos)
{
    if (GlobalFireParticleSystem* all = Instance())
        if (ParticleSystem* flames = ofThisEdition(all->FireSystem, all->FireSystem_CN))
            flames->Emit({.Position = worldPos});
}

void GlobalFireParticleSystem::SpawnSingleBig(const Vector3& worldPos, const Vector3& startVelocity, float lifeTime)
{
    if (GlobalFireParticleSystem* all = Instance())
        if (ParticleSystem* flames = ofThisEdition(all->FireSystemBig, all->FireSystemBig_CN))
            flames->Emit({.Position = worldPos, .Velocity = startVelocity, .Lifetime = lifeTime});
}

// Returns an empty result if there is no instance, so the caller must be ready for that.
Found<Object> GlobalFireParticleSystem::CreateGroundImpactVFX(const Vector3& position)
{
    GlobalFireParticleSystem* all = Instance();
    if (!all)
        return {};
    return AttackManager::SpawnPooledTemplateVFX(ofThisEdition(all->FireGroundVFXPool, all->FireGroundVFXPool_CN),
                                                 position, all->GroundImpactVFXLifetime);
}

} // namespace tarnwick
