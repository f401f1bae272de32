#pragma once
#include "combat/weapons/MeleeImpactArea.h"

namespace tarnwick
{

/// A hit volume that does not cut: it cracks what it touches into pieces, and throws robots back.
class HammerImpactMeleeArea : public MeleeImpactArea
{
public:
    /// The middle of the head: cracks start nearest to it, and pieces fly the way it goes.
    Ref<Object> ImpactCenterPoint;
    int NumOfPieces = 0;
    /// How hard the pieces are thrown.
    float ImpactMultiplier = 3;
    /// Walls and floors stop it, with sound and sparks.
    bool CreateEnvironmentImpactVFX = false;
    /// A larger hammer throws harder.
    bool TiedToHammerUpgrade = false;
    bool DisableScreenShake = false;
    bool IsMindSpaceWeapon = false;

    static void Describe(TypeOf<HammerImpactMeleeArea>& type);
    /// Along the ground, whatever the blow's slope.
    static void AddKnockBackVelocity(Character& character, const Vector3& impactDirection);
    /// By which messages name a hammer of the level; -1 for all others.
    virtual int GetEnvironmentMeleeAreaID() const { return -1; }

    Vector3 GetImpactDirection(const BaseBodyPart*) const override { return _moveDirectionLastFrame; }
    const Sounds& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const override;
    const Sounds& GetSecondaryImpactSounds() const override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;

protected:
    /// Outside co-op the server alone does. A robot that both the server and its own player had cracked would be in
    /// other pieces for each of them.
    bool canClientCalculateDamage() const override;
    bool knocksDownThroughArmor() const override { return true; }
    bool wouldAttackDamageBodyPart(const BaseBodyPart& bodyPart) const override;
    bool tryDamageBodyPart(BaseBodyPart& bodyPart) override;
    void onHitAnything() override;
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
