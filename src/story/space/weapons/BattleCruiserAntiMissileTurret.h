#pragma once
#include "story/space/weapons/BattleCruiserProjectileWeapon.h"

namespace tarnwick
{

class BattleCruiserMissile;

/// Shoots down missiles of the other side, and nothing else.
class BattleCruiserAntiMissileTurret : public BattleCruiserProjectileWeapon
{
public:
    float TargetingRange = 0;

    static void Describe(TypeOf<BattleCruiserAntiMissileTurret>& type);
    bool CanFireWeapon() const override;

protected:
    void createProjectile() override;
    void updateTargeting() override;
    const AudioClipDefinition* GetLoopingFireClip() const override;

private:
    Ref<BattleCruiserMissile> _targetMissile;
};

} // namespace tarnwick
