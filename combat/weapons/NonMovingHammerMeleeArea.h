#pragma once
#include "combat/weapons/HammerImpactMeleeArea.h"

namespace tarnwick
{

/// A volume that stands still and cracks whoever comes into it: beams and blasts. Pieces fly outwards and up.
class NonMovingHammerMeleeArea : public HammerImpactMeleeArea
{
public:
    /// How fast a robot flies that it has killed, and how it tumbles.
    float OwnerImpactVelocity = 0;
    float TorqueMultiplier = 0;
    /// What it sets on fire, with UseFire.
    tarnwick::FireSpreadDefinition FireSpreadDefinition;
    bool UseFire = false;
    /// So long after a hit it begins a new attack, and hits again what is still there.
    float WaitBeforeRefreshAttackID = 0;
    bool Silent = false;
    bool UseLaserImpactVFX = false, UseLaserImpactSounds = false;
    bool IncludeFarAwayImpactSound = false;

    static void Describe(TypeOf<NonMovingHammerMeleeArea>& type);
    /// Unless it has just made one.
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
    void onPlaySoundForBodyPart(BaseBodyPart& bodyPart) override;

private:
    double _timeToRefreshAttackID = -1, _timeOfLastExplosion = -1;
    Vector3 _lastImpactPosition;
    int _enviornmentMeleeAreaID = -1;
};

} // namespace tarnwick
