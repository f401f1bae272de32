#pragma once
#include "combat/weapons/MeleeImpactArea.h"

namespace tarnwick
{

/// A hit volume that does not cut. It cracks what it hits into pieces, and knocks robots back.
class HammerImpactMeleeArea : public MeleeImpactArea
{
public:
    /// The centre of the hammer's head. Cracks start at the closest point to it, and pieces fly in its direction of
    /// movement.
    Ref<Object> ImpactCenterPoint;
    int NumOfPieces = 0;
    /// How hard the pieces are thrown.
    float ImpactMultiplier = 3;
    /// If true, walls and floors stop it, with a sound and sparks.
    bool CreateEnvironmentImpactVFX = false;
    /// Throws harder with a higher hammer upgrade.
    bool TiedToHammerUpgrade = false;
    bool DisableScreenShake = false;
    bool IsMindSpaceWeapon = false;

    static void Describe(TypeOf<HammerImpactMeleeArea>& type);
    /// Always pushes horizontally, whatever the slope of the blow.
    static void AddKnockBackVelocity(Character& character, const Vector3& impactDirection);
    /// The id of a level's hammer in messages; -1 for all others.
    virtual int GetEnvironmentMeleeAreaID() const { return -1; }

    Vector3 GetImpactDirection(const BaseBodyPart*) const override { return _moveDirectionLastFrame; }
    const Sounds& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const override;
    const Sounds& GetSecondaryImpactSounds() const override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;

protected:
    /// Only allowed in co-op. In other modes only the server may, since a robot cracked by both the server and its own
    /// player would break into different pieces on each of them.
    bool canClientCalculateDamage() const override;
    bool knocksDownThroughArmor() const override { return true; }
    bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const override;
    bool tryDamageBodyPart(BaseBodyPart& bodyPart) override;
    void onHitAnything() override;
    virtual void showHit();
    void onStruckOpponent(Character& limbOwner) override;
    void onArmorDestroyedForCharacter(Character& owner, const Vector3& direction, BaseBodyPart& bodyPart) override;

private:
    void bounceOffEnvironment();
    void showEnvironmentImpact(const FirstPersonMover& wielder);

    Vector3 _lastImpactCenterPoint, _moveDirectionLastFrame;
    double _timeOfLastImpactVFX = -1, _lastEnvironmentImpactTime = -1;
    bool _hasMetEnvironment = false;
};

} // namespace tarnwick
