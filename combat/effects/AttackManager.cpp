/*
 * Holds the shared side of combat effects: which settings can be described and within what limits,
 * which damage counts as the environment's, and how pooled effects are started.
 * SpawnPooledTemplateVFX is the common way to an effect; it takes an object from a pool, places
 * it, and sets its end and its particles going. OnFrame draws the random offset that all fires
 * read until the next frame.
 */
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

void AttackManager::Describe(TypeOf<AttackManager>& type)
{
    type.Field("VoxelCutDuration", &AttackManager::VoxelCutDuration).AtLeast(0);
    type.Field("HitColor", &AttackManager::HitColor);
    type.Field("BodyOnFireColor", &AttackManager::BodyOnFireColor);
    // The three burn multipliers stay within 0 to 1, so that burning can darken a colour but not
    // brighten it.
    type.Field("FireBurnColorMultiplier", &AttackManager::FireBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplier", &AttackManager::NoDamageBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplierWeak", &AttackManager::NoDamageBurnColorMultiplierWeak).Range(0, 1);
    type.Field("JumpEnergyCost", &AttackManager::JumpEnergyCost).AtLeast(0);
    type.Field("TimeBetweenFireParticles", &AttackManager::TimeBetweenFireParticles).AtLeast(0);
    // Kept above zero, as a factor of 0 would leave attacks with no speed at all.
    type.Field("MultiplayerAttackSpeedMultiplier", &AttackManager::MultiplayerAttackSpeedMultiplier).AtLeast(0.01);
    type.Field("MaxAnimationTimeToSkipInMultiplayer", &AttackManager::MaxAnimationTimeToSkipInMultiplayer).AtLeast(0);
    type.Field("SwordHitVFXPool", &AttackManager::SwordHitVFXPool);
    type.Field("ArmorBreakVFXPool", &AttackManager::ArmorBreakVFXPool);
    type.Field("MagBootVFXPool", &AttackManager::MagBootVFXPool);
}

bool AttackManager::IsDamageFromEnvironmentHazard(DamageSourceType damageSourceType)
{
    switch (damageSourceType)
    {
    case DamageSourceType::Lava:
    case DamageSourceType::FireTrap:
    case DamageSourceType::EnvironmentFire:
    case DamageSourceType::SawBlade:
    case DamageSourceType::EnergyBeam:
    case DamageSourceType::SpikeTrap:
    case DamageSourceType::AutoLaser:
        return true;
    // A source that is added to the enum counts as no hazard until it is listed above.
    default:
        return false;
    }
}

float AttackManager::GetTimeBetweenFireParticlesWithRandomOffset() const
{
    // Up to half more or less, drawn anew on each call: 0.5 seconds become 0.25 to 0.75, so that
    // burning voxels do not all emit in step.
    return TimeBetweenFireParticles * (1 + Chance().Float(-0.5f, 0.5f));
}

void AttackManager::PlayCutDamageSoundForNewtworkCutEvent(int attackID, bool isFireDamage, const Object& target)
{
    // Stores the new number and compares the one before it. Cuts numbered 7, 7, 8 are heard at the
    // first 7 and at the 8.
    if (std::exchange(_lastNetworkCutSoundAttackID, attackID) != attackID)
        AudioManager::Instance()->PlayAt(isFireDamage ? "FireSwordImpacts" : "SwordImpacts", target.Position());
}

Found<Object> AttackManager::SpawnPooledTemplateVFX(PooledTemplate& pool, const Vector3& position, float timeToLive)
{
    // Callers have to expect an empty result, as a scene may lack the template.
    if (!pool.Template && !pool.PooledObjectTemplate)
        return {};
    Object& effect = *pool.InstantiateNewObject();
    effect.SetPosition(position);
    // The countdown needs both a time above 0 and the component on the effect. Without either, the
    // effect stays until somebody returns it to the pool.
    if (DestroyPooledAfterWait* end =
            timeToLive > 0 ? effect.Find<DestroyPooledAfterWait>() : Found<DestroyPooledAfterWait>())
        end->StartCountdown(timeToLive);
    if (ParticleSystem* particles = effect.FindBelow<ParticleSystem>())
        particles->Rewind(), particles->Play();
    return &effect;
}

void AttackManager::CreateArmorBreakVFX(const Vector3& position)
{
    Object* effect = SpawnPooledTemplateVFX(ArmorBreakVFXPool, position, 1);
    // The effect is null where the pool has no template, so it is tested before its animator is
    // looked up.
    if (Animator* animator = effect ? effect->Find<Animator>() : Found<Animator>())
        animator->Play("Break");
}

void AttackManager::OnFrame() { _fireSpreadTimingOffset = Chance().Float(-1, 1); }

} // namespace tarnwick
