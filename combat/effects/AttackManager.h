#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Material;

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
    /// How fast a robot is thrown back whose weapon has met armour, or whose armour breaks.
    float ArmorBreakCharacterVelocity = 12;
    /// Around the place where two weapons slam the ground, everybody falls.
    float DualWieldingShockwaveRange = 8;

    // Effects that are copied, and end by themselves.
    Ref<Object> SwordBlockVFXTemplate, GreatSwordBlockVFXTemplate, SwordHitVFXTemplate, KickHitVFXTemplate;
    Ref<Object> HammerHitEffectTemplate, ForcefieldVFXTemplate;
    // Effects that are used again.
    PooledTemplate SmashSeparationVFX, ArmorBreakVFXPool, EMPExplosionVFXPool, EnergyBeamExplosionPool,
        LaserExplosionPool;
    PooledTemplate JumpPadFlatVFXPool, JumpPadForwardVFXPool, DashVFXPool, WeldingVFXPool;
    PooledTemplate StunIdleParticlesPool, MagBootVFXPool, SpawnLightVFXPool, RocketJumpVFX;
    PooledTemplate BattleCruiserLaserImpactVFXPool, BattleCruiserGatlingImpactVFXPool, ShipCollisionVFX;
    PooledTemplate DualWieldingShockwaveSlamVFX, EmperorEnvironmentImpactVFXPool, EnergySpikeTravelVFXPool;
    PooledTemplate EmperorJumpTakeoffDustPool, EmperorJumpLandingDustPool, EmperorHeadExplosionPool,
        EmperorHeadSparksPool;
    PooledTemplate MindSpaceCubeDestroyedPool, MindSpaceVozadizaraExplosionVFXPool, MindSpaceBulletExplosionVFXPool;
    PooledTemplate ShootDownArrowExplosionVFXPool;
    /// Whoever builds a robot of them takes them himself.
    PooledTemplate ConstructionCubePool;
    /// Seconds.
    float SmashSeparationDestroyTime = 1, EnergyBeamExplosionDestroyTime = 1.5f, JumpPadVFXTimeToLive = 1;

    static void Describe(TypeOf<AttackManager>& type);
    void OnCreated() override;

    /// Names one swing, shot or blast, on this peer.
    int GetNextAttackID() { return _globalAttackCounter++; }
    static bool IsDamageFromEnvironmentHazard(DamageSourceType damageSourceType);
    /// -1..1, the same for all who ask in a frame: what catches fire together spreads together.
    float GetFireSpreadTimingOffset() const { return _fireSpreadTimingOffset; }
    float GetTimeBetweenFireParticlesWithRandomOffset() const;
    /// Once for each attack, however many parts it cuts.
    void PlayCutDamageSoundForNewtworkCutEvent(int attackID, bool isFireDamage, const Object& target);

    // Effects. One that has no template in this scene is left out. What is returned may be moved and turned.
    /// It goes back to its pool after that time; never by itself where that is not above 0.
    static Found<Object> SpawnPooledTemplateVFX(PooledTemplate& pool, const Vector3& position, float timeToLive);
    void CreateSwordBlockVFX(const Vector3& position);
    void CreateSwordHitVFX(const Vector3& position);
    void CreateKickHitVFX(const Vector3& position);
    void CreateHammerHitEffectVFX(const Vector3& position);
    /// Heard as many times as far as usual.
    void CreateForcefieldRepulseVFX(const Vector3& position, const Vector3& forwardDirection, float distanceFactor = 1);
    void CreateArmorBreakVFX(const Vector3& position);
    void CreateEMPExplosionVFX(const Vector3& position);
    void CreateEnergyBeamExplosionVFX(const Vector3& position, bool useLaserImpactVFX);
    void CreateJumpPadVFX(const Vector3& position, const Vector3& eulerAngles, bool isForwardVFX);
    void CreateDashVFX(Object& transformToFollow);
    Found<Object> CreateWeldingVFX(const Vector3& position);
    void CreateBattleCruiserShipCollisionVFX(const Vector3& position, const Vector3& direction);
    Found<Object> CreateMindSpaceCubeVFX(const Vector3& position, const std::shared_ptr<Material>& targetMaterial);
    void CreateSmashSeparationVFX(const Vector3& position);
    Found<Object> CreateMagBootVFX(const Vector3& position);
    Found<Object> CreateSpawnLightVFX(const Vector3& position);
    Found<Object> CreateRocketJumpVFX(const Vector3& position);
    void CreateBattleCruiserGatlingImpactVFX(const Vector3& position);
    void CreateDualWieldingSlamShockwaveVFX(const Vector3& position);
    void CreateEmperorWeaponEnvironmentImpactVFX(const Vector3& position);
    Found<Object> CreateEmperorJumpTakeOffDust(const Vector3& position);
    Found<Object> CreateEmperorJumpLandingDust(const Vector3& position);
    Found<Object> CreateEmperorHeadExplosionVFX(const Vector3& position);
    Found<Object> CreateEmperorHeadSparksVFX(const Vector3& position);
    void CreateMindspaceVozadizaraExplosionVFX(const Vector3& position);
    void CreateMindspaceBulletExplosionVFX(const Vector3& position);
    Found<Object> CreateShootDownArrowVFX(const Vector3& position);
    // These last until the caller gives them back.
    Found<Object> CreateStunnedIdleParticles();
    Found<Object> CreateEnergySpikeTravelVFX(const Vector3& position);
    Found<Object> CreateBattleCruiserLaserImpactVFX();
    void DestroyBattleCruiserLaserImpactVFX(Object& vfx) { BattleCruiserLaserImpactVFXPool.DestroyObject(vfx); }

    void OnFrame() override;

private:
    int _globalAttackCounter = 0;
    float _fireSpreadTimingOffset = 0;
    int _lastNetworkCutSoundAttackID = 0;
};

} // namespace tarnwick
