// The short effects of combat.
#include "combat/effects/AttackManager.h"
#include "combat/effects/DashVFX.h"
#include "core/audio/AudioManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

namespace
{
// Makes a new object on every call, and gives null if the scene has no template. Nothing here
// limits the copy's life, so the template must end itself.
Object* copyEffect(const Object* effectTemplate, const Vector3& position)
{
    return effectTemplate ? &App::Current().World.Instantiate(*effectTemplate, Placement(position)) : nullptr;
}

// Either kind of template is enough for the pool to be used; with neither, the result is null and
// the pool is not asked. The object is not placed, timed or restarted here, which is left to the
// callers.
Object* takeEffect(PooledTemplate& pool)
{
    return pool.Template || pool.PooledObjectTemplate ? pool.InstantiateNewObject() : nullptr;
}

// Takes, places and times an effect but leaves its particles alone, so that callers can still turn
// it before they call restartEffect.
Object* placeEffect(PooledTemplate& pool, const Vector3& position, float timeToLive)
{
    Object* effect = takeEffect(pool);
    if (!effect)
        return nullptr;
    effect->SetPosition(position);
    // The countdown needs both the component and a positive time. An effect without
    // DestroyPooledAfterWait ignores timeToLive and has to be returned in some other way.
    if (DestroyPooledAfterWait* end = effect->Find<DestroyPooledAfterWait>(); end && timeToLive > 0)
        end->StartCountdown(timeToLive);
    return effect;
}

// Accepts null, so callers can pass on the result of placeEffect unchecked. An effect without
// particles is left as it is.
void restartEffect(const Object* effect)
{
    // A reused object may still be at the end of its last run, so it is rewound before it plays.
    if (ParticleSystem* particles = effect ? effect->FindBelow<ParticleSystem>() : Found<ParticleSystem>())
        particles->Rewind(), particles->Play();
}

// For effects that combine an animation with particles. The animator is optional, and the effect
// is timed to go back after one second.
void playBreakEffect(PooledTemplate& pool, const Vector3& position)
{
    const Object* effect = placeEffect(pool, position, 1);
    if (Animator* animator = effect ? effect->Find<Animator>() : Found<Animator>())
        animator->Play("Break");
    restartEffect(effect);
}

/// Rotates the effect before its first particles appear.
void playTurnedEffect(PooledTemplate& pool, const Vector3& position, const Quaternion& rotation, float timeToLive)
{
    Object* effect = placeEffect(pool, position, timeToLive);
    if (effect)
        effect->SetRotation(rotation);
    // Restarting comes last, because particles emitted before the turn could start out in the old
    // direction.
    restartEffect(effect);
}
} // namespace

// The usual route for pooled effects: place, start the countdown, then replay the particles. The
// particles are already running when the caller gets the object, so later changes of pose come
// after the start. The result is null if the pool has no template.
Found<Object> AttackManager::SpawnPooledTemplateVFX(PooledTemplate& pool, const Vector3& position, float timeToLive)
{
    Object* effect = placeEffect(pool, position, timeToLive);
    restartEffect(effect);
    return effect;
}

void AttackManager::CreateSwordBlockVFX(const Vector3& position)
{
    // Modes with their own attack speed show the great sword's variant of the block effect.
    copyEffect(GameModeManager::UsesMultiplayerSpeedMultiplier() ? GreatSwordBlockVFXTemplate : SwordBlockVFXTemplate,
               position);
}

// The three copied hit effects need no restart, since a fresh copy carries nothing over from an
// earlier use.
void AttackManager::CreateSwordHitVFX(const Vector3& position) { copyEffect(SwordHitVFXTemplate, position); }
void AttackManager::CreateKickHitVFX(const Vector3& position) { copyEffect(KickHitVFXTemplate, position); }
void AttackManager::CreateHammerHitEffectVFX(const Vector3& position) { copyEffect(HammerHitEffectTemplate, position); }
void AttackManager::CreateArmorBreakVFX(const Vector3& position) { playBreakEffect(ArmorBreakVFXPool, position); }
void AttackManager::CreateEMPExplosionVFX(const Vector3& position) { playBreakEffect(EMPExplosionVFXPool, position); }

void AttackManager::CreateForcefieldRepulseVFX(const Vector3& position, const Vector3& forwardDirection,
                                               float distanceFactor)
{
    if (Object* effect = copyEffect(ForcefieldVFXTemplate, position))
    {
        // The copy is made with a position only, so it is turned first and its particles are then
        // started again in the new direction.
        effect->SetForward(forwardDirection);
        restartEffect(effect);
    }
    // Outside the condition, so the sound is heard even in a scene that has no forcefield
    // template.
    AudioManager::Instance()->PlayAt("ForcefieldRepulse", position, distanceFactor);
}

void AttackManager::CreateEnergyBeamExplosionVFX(const Vector3& position, bool useLaserImpactVFX)
{
    // Both explosions share one lifetime, so changing EnergyBeamExplosionDestroyTime affects the
    // laser's too.
    SpawnPooledTemplateVFX(useLaserImpactVFX ? LaserExplosionPool : EnergyBeamExplosionPool, position,
                           EnergyBeamExplosionDestroyTime);
}

void AttackManager::CreateJumpPadVFX(const Vector3& position, const Vector3& eulerAngles, bool isForwardVFX)
{
    playTurnedEffect(isForwardVFX ? JumpPadForwardVFXPool : JumpPadFlatVFXPool, position,
                     Quaternion::FromEuler(eulerAngles), JumpPadVFXTimeToLive);
    // Also plays when the chosen pool has no template and nothing is shown.
    AudioManager::Instance()->PlayAt("JumpPadAcivate", position);
}

// Skips placeEffect because no countdown is started here; the DashVFX component takes over once it
// knows whom to follow. Every template in this pool must therefore carry that component.
void AttackManager::CreateDashVFX(Object& transformToFollow)
{
    Object* effect = takeEffect(DashVFXPool);
    if (!effect)
        return;
    // The pose is set before PlayVFX, so the effect starts at the object it follows and not where
    // the pooled object was last used.
    effect->SetPose(transformToFollow.Position(), transformToFollow.Rotation());
    effect->Find<DashVFX>()->PlayVFX(transformToFollow);
}

Found<Object> AttackManager::CreateWeldingVFX(const Vector3& position)
{
    // Unlike most effects here, this one does not have its particles restarted. It gets a
    // countdown of four seconds.
    return placeEffect(WeldingVFXPool, position, 4);
}

void AttackManager::CreateBattleCruiserShipCollisionVFX(const Vector3& position, const Vector3& direction)
{
    playTurnedEffect(ShipCollisionVFX, position, Quaternion::Look(direction), 1.5f);
}

Found<Object> AttackManager::CreateMindSpaceCubeVFX(const Vector3& position,
                                                    const std::shared_ptr<Material>& targetMaterial)
{
    Object* effect = SpawnPooledTemplateVFX(MindSpaceCubeDestroyedPool, position, 3);
    // The material is set on every call, which also replaces the one a reused object had from its
    // last cube. The template needs a ParticleSystem that Find can return, as the material goes
    // straight onto it.
    if (effect)
        effect->Find<ParticleSystem>()->Material = targetMaterial;
    return effect;
}

void AttackManager::CreateSmashSeparationVFX(const Vector3& position)
{
    // The lifetime is a setting here, while many of the effects below have theirs fixed in the
    // call.
    SpawnPooledTemplateVFX(SmashSeparationVFX, position, SmashSeparationDestroyTime);
}

Found<Object> AttackManager::CreateMagBootVFX(const Vector3& position)
{
    return SpawnPooledTemplateVFX(MagBootVFXPool, position, 1);
}

Found<Object> AttackManager::CreateSpawnLightVFX(const Vector3& position)
{
    return SpawnPooledTemplateVFX(SpawnLightVFXPool, position, 1.5f);
}

Found<Object> AttackManager::CreateRocketJumpVFX(const Vector3& position)
{
    return SpawnPooledTemplateVFX(RocketJumpVFX, position, 1.5f);
}

void AttackManager::CreateBattleCruiserGatlingImpactVFX(const Vector3& position)
{
    SpawnPooledTemplateVFX(BattleCruiserGatlingImpactVFXPool, position, 1.5f);
}

void AttackManager::CreateDualWieldingSlamShockwaveVFX(const Vector3& position)
{
    SpawnPooledTemplateVFX(DualWieldingShockwaveSlamVFX, position, 1.5f);
}

void AttackManager::CreateEmperorWeaponEnvironmentImpactVFX(const Vector3& position)
{
    SpawnPooledTemplateVFX(EmperorEnvironmentImpactVFXPool, position, 3);
}

Found<Object> AttackManager::CreateEmperorJumpTakeOffDust(const Vector3& position)
{
    return SpawnPooledTemplateVFX(EmperorJumpTakeoffDustPool, position, 3);
}

Found<Object> AttackManager::CreateEmperorJumpLandingDust(const Vector3& position)
{
    return SpawnPooledTemplateVFX(EmperorJumpLandingDustPool, position, 5);
}

Found<Object> AttackManager::CreateEmperorHeadExplosionVFX(const Vector3& position)
{
    return SpawnPooledTemplateVFX(EmperorHeadExplosionPool, position, 5);
}

Found<Object> AttackManager::CreateEmperorHeadSparksVFX(const Vector3& position)
{
    // Ten seconds is the longest fixed lifetime among these effects.
    return SpawnPooledTemplateVFX(EmperorHeadSparksPool, position, 10);
}

void AttackManager::CreateMindspaceVozadizaraExplosionVFX(const Vector3& position)
{
    SpawnPooledTemplateVFX(MindSpaceVozadizaraExplosionVFXPool, position, 1.5f);
}

void AttackManager::CreateMindspaceBulletExplosionVFX(const Vector3& position)
{
    SpawnPooledTemplateVFX(MindSpaceBulletExplosionVFXPool, position, 1.5f);
}

Found<Object> AttackManager::CreateShootDownArrowVFX(const Vector3& position)
{
    return SpawnPooledTemplateVFX(ShootDownArrowExplosionVFXPool, position, 5);
}

Found<Object> AttackManager::CreateEnergySpikeTravelVFX(const Vector3& position)
{
    // A time of -1 fails the test for a positive time in placeEffect, so no countdown starts. The
    // caller must keep the result in order to give it back to EnergySpikeTravelVFXPool.
    return SpawnPooledTemplateVFX(EnergySpikeTravelVFXPool, position, -1);
}

// This and the next method take the object straight from the pool, with no position, countdown or
// restart. The caller has to place it, and must check for null when the pool has no template.
Found<Object> AttackManager::CreateStunnedIdleParticles() { return takeEffect(StunIdleParticlesPool); }
// DestroyBattleCruiserLaserImpactVFX is the counterpart that puts the object back into the same
// pool.
Found<Object> AttackManager::CreateBattleCruiserLaserImpactVFX() { return takeEffect(BattleCruiserLaserImpactVFXPool); }

} // namespace tarnwick
