#include "combat/effects/AttackManager.h"
#include "core/audio/WorldSounds.h"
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
    type.Field("FireBurnColorMultiplier", &AttackManager::FireBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplier", &AttackManager::NoDamageBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplierWeak", &AttackManager::NoDamageBurnColorMultiplierWeak).Range(0, 1);
    type.Field("JumpEnergyCost", &AttackManager::JumpEnergyCost).AtLeast(0);
    type.Field("TimeBetweenFireParticles", &AttackManager::TimeBetweenFireParticles).AtLeast(0);
    type.Field("MultiplayerAttackSpeedMultiplier", &AttackManager::MultiplayerAttackSpeedMultiplier).AtLeast(0.01);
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
    default:
        return false;
    }
}

float AttackManager::GetTimeBetweenFireParticlesWithRandomOffset() const
{
    return TimeBetweenFireParticles * (1 + Chance().Float(-0.5f, 0.5f));
}

void AttackManager::PlayCutDamageSoundForNewtworkCutEvent(int attackID, bool isFireDamage, const Object& target)
{
    if (std::exchange(_lastNetworkCutSoundAttackID, attackID) != attackID)
        Neighbour<WorldSounds>().PlayAt(isFireDamage ? "FireSwordImpacts" : "SwordImpacts", target.Position());
}

void AttackManager::CreateArmorBreakVFX(const Vector3& position)
{
    if (!ArmorBreakVFXPool.Template && !ArmorBreakVFXPool.PooledObjectTemplate)
        return;
    Object& effect = *ArmorBreakVFXPool.InstantiateNewObject();
    effect.SetPosition(position);
    if (DestroyPooledAfterWait* end = effect.Find<DestroyPooledAfterWait>())
        end->StartCountdown(1);
    if (Animator* animator = effect.Find<Animator>())
        animator->Play("Break");
    if (ParticleSystem* particles = effect.FindBelow<ParticleSystem>())
        particles->Rewind(), particles->Play();
}

Found<Object> AttackManager::CreateMagBootVFX(const Vector3& position)
{
    if (!MagBootVFXPool.Template && !MagBootVFXPool.PooledObjectTemplate)
        return {};
    Object& effect = *MagBootVFXPool.InstantiateNewObject();
    effect.SetPosition(position);
    if (DestroyPooledAfterWait* end = effect.Find<DestroyPooledAfterWait>())
        end->StartCountdown(1);
    return &effect;
}

void AttackManager::OnFrame() { _fireSpreadTimingOffset = Chance().Float(-1, 1); }

} // namespace tarnwick
