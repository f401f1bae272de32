#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "net/schema/FireSpreadToken.h"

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
    type.Field("MaxAnimationTimeToSkipInMultiplayer", &AttackManager::MaxAnimationTimeToSkipInMultiplayer).AtLeast(0);
    type.Field("ArmorBreakCharacterVelocity", &AttackManager::ArmorBreakCharacterVelocity);
    type.Field("DualWieldingShockwaveRange", &AttackManager::DualWieldingShockwaveRange);
    type.Field("SwordBlockVFXTemplate", &AttackManager::SwordBlockVFXTemplate);
    type.Field("GreatSwordBlockVFXTemplate", &AttackManager::GreatSwordBlockVFXTemplate);
    type.Field("SwordHitVFXTemplate", &AttackManager::SwordHitVFXTemplate);
    type.Field("KickHitVFXTemplate", &AttackManager::KickHitVFXTemplate);
    type.Field("HammerHitEffectTemplate", &AttackManager::HammerHitEffectTemplate);
    type.Field("ForcefieldVFXTemplate", &AttackManager::ForcefieldVFXTemplate);
    type.Field("SmashSeparationVFX", &AttackManager::SmashSeparationVFX);
    type.Field("ArmorBreakVFXPool", &AttackManager::ArmorBreakVFXPool);
    type.Field("EMPExplosionVFXPool", &AttackManager::EMPExplosionVFXPool);
    type.Field("EnergyBeamExplosionPool", &AttackManager::EnergyBeamExplosionPool);
    type.Field("LaserExplosionPool", &AttackManager::LaserExplosionPool);
    type.Field("JumpPadFlatVFXPool", &AttackManager::JumpPadFlatVFXPool);
    type.Field("JumpPadForwardVFXPool", &AttackManager::JumpPadForwardVFXPool);
    type.Field("DashVFXPool", &AttackManager::DashVFXPool);
    type.Field("WeldingVFXPool", &AttackManager::WeldingVFXPool);
    type.Field("StunIdleParticlesPool", &AttackManager::StunIdleParticlesPool);
    type.Field("MagBootVFXPool", &AttackManager::MagBootVFXPool);
    type.Field("SpawnLightVFXPool", &AttackManager::SpawnLightVFXPool);
    type.Field("RocketJumpVFX", &AttackManager::RocketJumpVFX);
    type.Field("BattleCruiserLaserImpactVFXPool", &AttackManager::BattleCruiserLaserImpactVFXPool);
    type.Field("BattleCruiserGatlingImpactVFXPool", &AttackManager::BattleCruiserGatlingImpactVFXPool);
    type.Field("ShipCollisionVFX", &AttackManager::ShipCollisionVFX);
    type.Field("DualWieldingShockwaveSlamVFX", &AttackManager::DualWieldingShockwaveSlamVFX);
    type.Field("EmperorEnvironmentImpactVFXPool", &AttackManager::EmperorEnvironmentImpactVFXPool);
    type.Field("EnergySpikeTravelVFXPool", &AttackManager::EnergySpikeTravelVFXPool);
    type.Field("EmperorJumpTakeoffDustPool", &AttackManager::EmperorJumpTakeoffDustPool);
    type.Field("EmperorJumpLandingDustPool", &AttackManager::EmperorJumpLandingDustPool);
    type.Field("EmperorHeadExplosionPool", &AttackManager::EmperorHeadExplosionPool);
    type.Field("EmperorHeadSparksPool", &AttackManager::EmperorHeadSparksPool);
    type.Field("MindSpaceCubeDestroyedPool", &AttackManager::MindSpaceCubeDestroyedPool);
    type.Field("MindSpaceVozadizaraExplosionVFXPool", &AttackManager::MindSpaceVozadizaraExplosionVFXPool);
    type.Field("MindSpaceBulletExplosionVFXPool", &AttackManager::MindSpaceBulletExplosionVFXPool);
    type.Field("ShootDownArrowExplosionVFXPool", &AttackManager::ShootDownArrowExplosionVFXPool);
    type.Field("ConstructionCubePool", &AttackManager::ConstructionCubePool);
    type.Field("SmashSeparationDestroyTime", &AttackManager::SmashSeparationDestroyTime);
    type.Field("EnergyBeamExplosionDestroyTime", &AttackManager::EnergyBeamExplosionDestroyTime);
    type.Field("JumpPadVFXTimeToLive", &AttackManager::JumpPadVFXTimeToLive);
}

void AttackManager::OnCreated()
{
    Singleton::OnCreated();
    App::Current().Kept<FireSpreadToken::ParticleTimes>().Next = []
    {
        const AttackManager* attacks = Instance();
        return attacks ? attacks->GetTimeBetweenFireParticlesWithRandomOffset() : 0;
    };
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
        AudioManager::Instance()->PlayAt(isFireDamage ? "FireSwordImpacts" : "SwordImpacts", target.Position());
}

void AttackManager::OnFrame() { _fireSpreadTimingOffset = Chance().Float(-1, 1); }

} // namespace tarnwick
