#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/projectiles/Projectile.h"

namespace tarnwick
{

class BaseBodyPart;
class BladeCutArea;

/// A blade that flies: it cuts what it passes, and goes on. It ends on the level, on armour, and after a while.
class ArrowProjectile : public Projectile
{
public:
    Ref<Object> NormalVisuals, FlamingVisuals;
    Ref<tarnwick::BladeCutArea> BladeCutArea;
    /// What grows with its width.
    std::vector<Ref<Object>> BladeScaleTransforms;

    static void Describe(TypeOf<ArrowProjectile>& type);

    using Projectile::StartFlying;
    /// With a blade that cuts.
    void StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound, Character* owner,
                     bool isFlaming, int serverFrame, float rotationZ);
    void SetInactive() override;
    int GetAttackID() const override;
    tarnwick::FireType GetFireType() const override;

    void SetOnFire(const FireSpreadDefinition* fireSpreadDefinition);
    /// What is seen and heard of it alone.
    void SetFlamingVisuals(bool isOnFire);
    bool IsFlaming() const { return _isFlaming; }
    Object* GetCurrentVisuals() const;
    /// None takes it back.
    void SetDamageTypeOverride(DamageSourceType value);
    void SetBladeWidth(float scale);
    /// It steers towards enemies, by so many degrees a second.
    void SetSeekTargetAtSpeed(float seekSpeed);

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
