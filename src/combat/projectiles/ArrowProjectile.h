#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/projectiles/Projectile.h"
#include "engine/physics/Cast.h"

namespace tarnwick
{

class BaseBodyPart;
class BladeCutArea;

/// A flying blade. It cuts through whatever it passes. Its flight ends at walls, floors and armour, and after a while.
class ArrowProjectile : public Projectile
{
public:
    Ref<Object> NormalVisuals, FlamingVisuals;
    Ref<tarnwick::BladeCutArea> BladeCutArea;
    /// Objects that are scaled with the width of the blade.
    std::vector<Ref<Object>> BladeScaleTransforms;

    static void Describe(TypeOf<ArrowProjectile>& type);

    using Projectile::StartFlying;
    /// Also activates the blade.
    void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound, Character* owner,
                     bool isFlaming, int serverFrame, float rotationZ);
    void SetInactive() override;
    void OnTriggerEnter(Collider& other) override;
    int GetAttackID() const override;
    tarnwick::FireType GetFireType() const override;

    void SetOnFire(const FireSpreadDefinition* fireSpreadDefinition);
    /// Only changes how the arrow looks and sounds.
    void SetFlamingVisuals(bool isOnFire);
    Object* GetCurrentVisuals() const;
    /// `None` removes the override.
    void SetDamageTypeOverride(DamageSourceType value);
    void SetBladeWidth(float scale);
    /// Makes the arrow steer towards enemies, at this many degrees per second.
    void SetSeekTargetAtSpeed(float seekSpeed);

    /// Returns the first part of the level between two points that ends an arrow's flight. Blocks that burst do not. If
    /// there is none, the result converts to false.
    static Hit FindWall(const Vector3& from, const Vector3& to);
    void OnDamagedBodyPart(BaseBodyPart& bodyPartDamaged);
    void OnArrowCollidedWithArmor();

protected:
    void fly() override;
    Found<TrailRenderer> GetTrailRenderer() const override;
    const Sounds& GetFlyByAudioClips() const override;
    void PlayExtraGroundImpactAudioClips() override;
    void PlayGroundImpactVFX() override;
    void OnFlamingDeflection(const FireSpreadDefinition& fireSpreadDefinition) override;
    void OnProjectileDeflected(bool deflectionIsFromCharacter) override;

private:
    void hitWall();
    void catchFireSince(const Vector3& lastPosition);
    void seek();
    void steerTowards(const Character& target);

    bool _isSeekingTarget = false;
    float _seekTargetSpeed = 0;
    Ref<Character> _targetCharacter;
    double _timeToTryToFindNextTarget = 0;
    bool _isFlaming = false;
    bool _hasAddedDamageListener = false;
};

} // namespace tarnwick
