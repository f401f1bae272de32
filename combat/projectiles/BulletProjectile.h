#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/projectiles/Projectile.h"

namespace tarnwick
{

class BaseBodyPart;

/// Shrapnel, shots and flames: makes a hole in the first body part that it may damage, and is gone.
class BulletProjectile : public Projectile
{
public:
    /// Of the hole, in voxels.
    int VoxelDestructionRadius = 0;
    /// Whom it hits falls down.
    bool ApplyKnockDown = false;
    float KnockdownMultiplier = 1;
    bool OwnerImmuneToDamage = false;
    bool NoKnockBackOnImpact = false;
    /// What it sets on fire, and how.
    tarnwick::FireType FireType = tarnwick::FireType::None;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// A cold one, too, is seen to hit the level.
    bool CreateEnvironmentImpactVFX = false;
    /// What counts as a hit: the voxels of bodies, and boxes named "Hitbox" on their parts.
    bool CheckForChunkCollision = false, CheckForHitboxCollision = false;
    /// May be none.
    Ref<TrailRenderer> Trail;
    /// It cracks what it hits.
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
    /// It has struck, and is about to go.
    virtual void onDamagedBodyPart() {}

private:
    void collect(Collider& other);
    /// Whether this tick's flight ends with it.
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
