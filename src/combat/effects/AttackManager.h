#pragma once
#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Character;
class Material;
struct Blow;

/// Shared by all combat: attack ids, the look of damage, and short effects.
class AttackManager : public Singleton<AttackManager>
{
public:
    /// How long a cut voxel glows in the hit colour before it is gone, in seconds.
    float VoxelCutDuration = 0.25f;
    Colour HitColor = Colour::White();
    /// The colour of a burning voxel.
    Colour BodyOnFireColor{1, 0.45f, 0.1f, 0};
    /// Darkens the colour of voxels that a fire has touched but not ignited.
    float FireBurnColorMultiplier = 0.5f;
    float NoDamageBurnColorMultiplier = 0.4f;
    float NoDamageBurnColorMultiplierWeak = 0.7f;
    /// Seconds between the particles of one burning voxel.
    float TimeBetweenFireParticles = 0.5f;
    /// Factor for the speed of a robot's attacks, in modes that have their own attack speed.
    float MultiplayerAttackSpeedMultiplier = 1;
    /// When a swing is shown late, its animation skips ahead by at most this many seconds.
    float MaxAnimationTimeToSkipInMultiplayer = 0.2f;
    /// Only used in modes where jumping costs energy.
    float JumpEnergyCost = 0.5f;
    /// How fast a robot is thrown back when its weapon hits armour, or when its own armour breaks.
    float ArmorBreakCharacterVelocity = 12;
    /// When two weapons slam the ground, everyone within this range falls over.
    float DualWieldingShockwaveRange = 8;

    // Effects that are instantiated from a template and end by themselves.
    Ref<Object> SwordBlockVFXTemplate, GreatSwordBlockVFXTemplate, SwordHitVFXTemplate, KickHitVFXTemplate;
    Ref<Object> HammerHitEffectTemplate, ForcefieldVFXTemplate;
    // Effects that are reused from a pool.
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
    /// Code that builds a robot from these cubes takes them from the pool itself.
    PooledTemplate ConstructionCubePool;
    /// Seconds.
    float SmashSeparationDestroyTime = 1, EnergyBeamExplosionDestroyTime = 1.5f, JumpPadVFXTimeToLive = 1;

    static void Describe(TypeOf<AttackManager>& type);
    void OnCreated() override;

    /// Returns a new id for one swing, shot or blast. Ids are only valid on this peer.
    int GetNextAttackID() { return _globalAttackCounter++; }
    static bool IsDamageFromEnvironmentHazard(DamageSourceType damageSourceType);
    /// -1..1, the same for all callers within a frame, so that voxels that catch fire together also spread fire
    /// together.
    float GetFireSpreadTimingOffset() const { return _fireSpreadTimingOffset; }
    float GetTimeBetweenFireParticlesWithRandomOffset() const;
    /// In a match, two peers can report the same hit, each with an attack id of its own. Only the first report is
    /// heard. Always true in single player. `robot` is null for a piece on the floor, which is silent if the same
    /// attack has just hit anything else.
    bool IsFirstReportOfHit(const Blow& blow, const Character* robot);
    void PlayCutDamageSoundForNewtworkCutEvent(bool isFireDamage, const Object& target);

    // Effects. Those without a template in the current scene are skipped. Callers may move and rotate the returned
    // objects.
    /// The effect returns to its pool after `timeToLive` seconds, or never by itself if that is 0 or less.
    static Found<Object> SpawnPooledTemplateVFX(PooledTemplate& pool, const Vector3& position, float timeToLive);
    void CreateSwordBlockVFX(const Vector3& position);
    void CreateSwordHitVFX(const Vector3& position);
    void CreateKickHitVFX(const Vector3& position);
    void CreateHammerHitEffectVFX(const Vector3& position);
    /// `distanceFactor` multiplies the distance at which it can be heard.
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
    // These last until the caller returns them to the pool.
    Found<Object> CreateStunnedIdleParticles();
    Found<Object> CreateEnergySpikeTravelVFX(const Vector3& position);
    Found<Object> CreateBattleCruiserLaserImpactVFX();
    void DestroyBattleCruiserLaserImpactVFX(Object& vfx) { BattleCruiserLaserImpactVFXPool.DestroyObject(vfx); }

    void OnFrame() override;

private:
    struct ReportedHit
    {
        Ref<const Character> Robot, Attacker;
        DamageSourceType Source;
        int FirstAttackID;
        double Time;
    };

    int _globalAttackCounter = 0;
    float _fireSpreadTimingOffset = 0;
    std::vector<ReportedHit> _reportedHits; // only the latest ones
};

} // namespace tarnwick
