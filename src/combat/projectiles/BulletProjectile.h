#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/projectiles/Projectile.h"

namespace tarnwick
{

class BaseBodyPart;

/// Shrapnel, shots and flames. It makes a hole in the first body part that it may damage, and disappears.
class BulletProjectile : public Projectile
{
public:
    /// Radius of the hole, in voxels.
    int VoxelDestructionRadius = 0;
    /// Knocks down the robot it hits.
    bool ApplyKnockDown = false;
    float KnockdownMultiplier = 1;
    bool OwnerImmuneToDamage = false;
    bool NoKnockBackOnImpact = false;
    /// The fire it starts.
    tarnwick::FireType FireType = tarnwick::FireType::None;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// Shows an effect on walls and floors even if it does not burn.
    bool CreateEnvironmentImpactVFX = false;
    /// What counts as a hit: the voxels of bodies, and boxes named "Hitbox" on their parts.
    bool CheckForChunkCollision = false, CheckForHitboxCollision = false;
    /// Can be null.
    Ref<TrailRenderer> Trail;
    /// Cracks the part it hits instead of making a hole.
    bool IsMindSpaceBullet = false;

    static void Describe(TypeOf<BulletProjectile>& type);

    using Projectile::StartFlying;
    void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                     Character* owner) override;
    int GetAttackID() const override { return _attackId; }
    tarnwick::FireType GetFireType() const override { return FireType; }
    tarnwick::DamageSourceType GetDamageSourceType() const;

    void OnEnabled() override { _damageSourceTypeOverride = tarnwick::DamageSourceType::None; }
    void OnTriggerEnter(Collider& other) override;

protected:
    void fly() override;
    void PlayGroundImpactAudioClip() override;
    void PlayGroundImpactVFX() override;
    bool shouldBeDeflectedBySwordBlockArea(const SwordBlockArea& swordBlockArea) const override;
    void OnProjectileDeflected(bool deflectionIsFromCharacter) override;
    /// Called after a hit, just before it is destroyed.
    virtual void onDamagedBodyPart() {}

private:
    void collect(Collider& other);
    /// Returns true if there is nothing more to do for this bullet in this tick.
    bool tryStrike();
    bool tryStrike(BaseBodyPart& bodyPart, FirstPersonMover* robot);
    void breakArmor(BaseBodyPart& bodyPart);
    int holeRadius(const FirstPersonMover* robot) const;
    void showStrike(FirstPersonMover* robot);

    Vector3 _lastPosition1, _lastPosition2;
    tarnwick::DamageSourceType _damageSourceTypeOverride = tarnwick::DamageSourceType::None;
    std::vector<Ref<BaseBodyPart>> _bodyPartsHit;
    int _attackId = -1;
};

} // namespace tarnwick
