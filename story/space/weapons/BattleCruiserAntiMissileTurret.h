#pragma once
#include "story/space/weapons/BattleCruiserProjectileWeapon.h"

namespace tarnwick
{

class BattleCruiserMissile;

/// Shoots missiles of the other side down, and nothing else.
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
