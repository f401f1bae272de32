/*
 * Publishes the tunable values and effect templates of combat by name, and makes the small shared
 * decisions that depend on time or chance. Fire timing comes from random draws: one offset is
 * redrawn per frame and shared by all readers, while the particle interval is drawn anew on every
 * call. Duplicate hit reports are filtered through a short list of recent hits, which is pruned
 * whenever a new report is checked outside single player. OnCreated must run before fire tokens
 * can get their particle times from here.
 */
#include "combat/effects/AttackManager.h"
#include "combat/PeerRole.h"
#include "core/audio/AudioManager.h"
#include "flow/GameModeManager.h"
#include "net/schema/FireSpreadToken.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

// Pairs each public field with a name and, where needed, a limit. The attack counter, the fire
// offset and the reported hits are left out because they are running state, not settings.
void AttackManager::Describe(TypeOf<AttackManager>& type)
{
    type.Field("VoxelCutDuration", &AttackManager::VoxelCutDuration).AtLeast(0);
    type.Field("HitColor", &AttackManager::HitColor);
    type.Field("BodyOnFireColor", &AttackManager::BodyOnFireColor);
    // The three burn multipliers stay within 0 to 1, so they can darken a colour or leave it as it
    // is, but not brighten it.
    type.Field("FireBurnColorMultiplier", &AttackManager::FireBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplier", &AttackManager::NoDamageBurnColorMultiplier).Range(0, 1);
    type.Field("NoDamageBurnColorMultiplierWeak", &AttackManager::NoDamageBurnColorMultiplierWeak).Range(0, 1);
    type.Field("JumpEnergyCost", &AttackManager::JumpEnergyCost).AtLeast(0);
    type.Field("TimeBetweenFireParticles", &AttackManager::TimeBetweenFireParticles).AtLeast(0);
    // The lower limit is above zero, because an attack at speed factor 0 would never advance.
    type.Field("MultiplayerAttackSpeedMultiplier", &AttackManager::MultiplayerAttackSpeedMultiplier).AtLeast(0.01);
    type.Field("MaxAnimationTimeToSkipInMultiplayer", &AttackManager::MaxAnimationTimeToSkipInMultiplayer).AtLeast(0);
    type.Field("ArmorBreakCharacterVelocity", &AttackManager::ArmorBreakCharacterVelocity);
    type.Field("DualWieldingShockwaveRange", &AttackManager::DualWieldingShockwaveRange);
    // These six are plain objects that are copied for each use. The entries from
    // SmashSeparationVFX to ConstructionCubePool are pools, whose objects are used again.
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
    // For these three lifetimes, 0 or less means that no countdown starts, so the effect would not
    // return to its pool by itself.
    type.Field("SmashSeparationDestroyTime", &AttackManager::SmashSeparationDestroyTime);
    type.Field("EnergyBeamExplosionDestroyTime", &AttackManager::EnergyBeamExplosionDestroyTime);
    type.Field("JumpPadVFXTimeToLive", &AttackManager::JumpPadVFXTimeToLive);
}

void AttackManager::OnCreated()
{
    Singleton::OnCreated();
    // The function captures nothing and looks up the instance on each call, so it holds no pointer
    // to a manager that may be gone. Without a manager the interval is 0.
    App::Current().Kept<FireSpreadToken::ParticleTimes>().Next = []
    {
        const AttackManager* attacks = Instance();
        return attacks ? attacks->GetTimeBetweenFireParticlesWithRandomOffset() : 0;
    };
}

// Hazards are listed one by one and everything else counts as not environmental. A new hazard type
// must therefore be added here, or it is treated like an ordinary attack.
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

// Varies the interval by up to half either way, so that voxels do not emit in step. With
// TimeBetweenFireParticles at 0.5, the result lies between 0.25 and 0.75 seconds.
float AttackManager::GetTimeBetweenFireParticlesWithRandomOffset() const
{
    return TimeBetweenFireParticles * (1 + Chance().Float(-0.5f, 0.5f));
}

// Compares the blow with the hits remembered from the last moments. A match makes it a repeat;
// otherwise it is remembered and counts as first. Calling this changes the list, so ask once per
// report and keep the answer.
bool AttackManager::IsFirstReportOfHit(const Blow& blow, const Character* robot)
{
    if (CurrentPeerRole() == PeerRole::Alone)
        return true;
    constexpr double pause = 0.45; // reports of one hit are usually closer together, and strokes are further apart
    const double now = Time().Now;
    // In co-op, only friendly fire has two reporters. Otherwise, another id is another stroke, however soon it follows.
    const bool isFriendlyFire = robot && robot->IsPlayerTeam && blow.DamageOrigin && blow.DamageOrigin->IsPlayerTeam;
    // With one reporter, a different attack id proves a new stroke. With two, the same stroke
    // arrives under two ids, so ids cannot tell strokes apart and only the pause can.
    const bool hasOneReporter = GameModeManager::IsCoop() && !isFriendlyFire;
    // Old entries must go before the search, or a hit from long ago would silence a new one. This
    // also keeps the list short.
    std::erase_if(_reportedHits, [&](const ReportedHit& hit) { return now > hit.Time + pause; });
    // Attacker and damage source must agree in every case. For a piece on the floor that is
    // enough, whichever robot or piece was hit before. For a robot, the same robot must have been
    // hit, and with a single reporter the attack id must match too.
    for (ReportedHit& hit : _reportedHits)
        if (hit.Attacker == blow.DamageOrigin && hit.Source == blow.DamageSourceType &&
            (!robot || (hit.Robot == robot && (!hasOneReporter || hit.FirstAttackID == blow.AttackID))))
        {
            // A laser burns on. But the late reports of another peer must not silence the next hit.
            if (hit.FirstAttackID == blow.AttackID)
                hit.Time = now;
            // Example: id 7 is heard at 0 s and the other peer's id 9 comes at 0.3 s. It is silent
            // and leaves the time at 0, so a new stroke at 0.5 s is heard. Had it moved the time
            // to 0.3, that stroke would be lost. A laser repeating id 7 at 0.3 s and 0.6 s stays
            // silent, because each repeat renews the entry.
            return false;
        }
    _reportedHits.push_back({robot, blow.DamageOrigin, blow.DamageSourceType, blow.AttackID, now});
    return true;
}

// Does not consult IsFirstReportOfHit, so each call makes a sound.
void AttackManager::PlayCutDamageSoundForNewtworkCutEvent(bool isFireDamage, const Object& target)
{
    AudioManager::Instance()->PlayAt(isFireDamage ? "FireSwordImpacts" : "SwordImpacts", target.Position());
}

// Drawing once per frame, not per call, is what gives all readers the same offset until the next
// draw. Before the first frame it is 0.
void AttackManager::OnFrame() { _fireSpreadTimingOffset = Chance().Float(-1, 1); }

} // namespace tarnwick
