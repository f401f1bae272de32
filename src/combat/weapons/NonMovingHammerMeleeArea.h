#pragma once
#include "combat/weapons/HammerImpactMeleeArea.h"

namespace tarnwick
{

/// A stationary volume that cracks anyone who enters it: beams and blasts. Pieces fly outwards and up.
class NonMovingHammerMeleeArea : public HammerImpactMeleeArea
{
public:
    /// How fast a robot killed by it flies away, and how much it tumbles.
    float OwnerImpactVelocity = 0;
    float TorqueMultiplier = 0;
    /// The fire it starts if UseFire is set.
    tarnwick::FireSpreadDefinition FireSpreadDefinition;
    bool UseFire = false;
    /// Seconds after a hit until it starts a new attack, which hits everything that is still inside again.
    float WaitBeforeRefreshAttackID = 0;
    bool Silent = false;
    bool UseLaserImpactVFX = false, UseLaserImpactSounds = false;
    bool IncludeFarAwayImpactSound = false;

    static void Describe(TypeOf<NonMovingHammerMeleeArea>& type);
    /// Does nothing if it has just created one.
    void TryCreateImpactVFX(const Vector3& vfxPosition);

    int GetEnvironmentMeleeAreaID() const override { return _enviornmentMeleeAreaID; }
    Vector3 GetImpactDirection(const BaseBodyPart* bodyPart) const override;
    const Sounds& GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const override;
    const Sounds& GetSecondaryImpactSounds() const override;
    void OnStarted() override;
    void OnPhysicsStep() override;

protected:
    bool tryDamageBodyPart(BaseBodyPart& bodyPart) override;
    void onHitAnything() override { TryCreateImpactVFX(_lastImpactPosition); }
    void showHit() override {} // it explodes instead
    void onPlaySoundForBodyPart(BaseBodyPart& bodyPart) override;

private:
    double _timeToRefreshAttackID = -1, _timeOfLastExplosion = -1;
    Vector3 _lastImpactPosition;
    int _enviornmentMeleeAreaID = -1;
};

} // namespace tarnwick
