#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

/// What all fighting shares: numbers for attacks, how damage looks, and short effects.
class AttackManager : public Singleton<AttackManager>
{
public:
    /// Seconds that a cut voxel glows in the hit colour before it is gone.
    float VoxelCutDuration = 0.25f;
    Colour HitColor = Colour::White();
    /// Of a voxel that burns.
    Colour BodyOnFireColor{1, 0.45f, 0.1f, 0};
    /// What fire that fails to catch leaves of a colour.
    float FireBurnColorMultiplier = 0.5f;
    float NoDamageBurnColorMultiplier = 0.4f;
    float NoDamageBurnColorMultiplierWeak = 0.7f;
    /// Of one burning voxel, in seconds.
    float TimeBetweenFireParticles = 0.5f;
    /// In modes that have one of their own: a robot's attacks are so much faster.
    float MultiplayerAttackSpeedMultiplier = 1;
    /// Seconds of a swing that is seen late are skipped, up to so many.
    float MaxAnimationTimeToSkipInMultiplayer = 0.2f;
    /// In modes where jumping costs energy.
    float JumpEnergyCost = 0.5f;
    PooledTemplate SwordHitVFXPool, ArmorBreakVFXPool, MagBootVFXPool;

    static void Describe(TypeOf<AttackManager>& type);

    /// Names one swing, shot or blast, on this peer.
    int GetNextAttackID() { return _globalAttackCounter++; }
    static bool IsDamageFromEnvironmentHazard(DamageSourceType damageSourceType);
    /// -1..1, the same for all who ask in a frame: what catches fire together spreads together.
    float GetFireSpreadTimingOffset() const { return _fireSpreadTimingOffset; }
    float GetTimeBetweenFireParticlesWithRandomOffset() const;
    /// Once for each attack, however many parts it cuts.
    void PlayCutDamageSoundForNewtworkCutEvent(int attackID, bool isFireDamage, const Object& target);
    /// A short effect, which goes back to its pool after that time. None while the pool has no template.
    static Found<Object> SpawnPooledTemplateVFX(PooledTemplate& pool, const Vector3& position, float timeToLive);
    void CreateSwordHitVFX(const Vector3& position) { SpawnPooledTemplateVFX(SwordHitVFXPool, position, 1); }
    void CreateArmorBreakVFX(const Vector3& position);
    /// Returned, so that it can follow the foot.
    Found<Object> CreateMagBootVFX(const Vector3& position)
    {
        return SpawnPooledTemplateVFX(MagBootVFXPool, position, 1);
    }

    void OnFrame() override;

private:
    int _globalAttackCounter = 0;
    float _fireSpreadTimingOffset = 0;
    int _lastNetworkCutSoundAttackID = 0;
};

} // namespace tarnwick
