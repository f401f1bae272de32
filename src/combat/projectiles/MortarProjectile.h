#pragma once
#include "combat/projectiles/Grenade.h"

namespace tarnwick
{

/// The bomb of players, mortar walkers and bombers. It bursts into shrapnel and knocks over anyone nearby.
class MortarProjectile : public Grenade
{
public:
    int NumShrapnelsToCreate = 0;
    float KnockbackRange = 0;

    static void Describe(TypeOf<MortarProjectile>& type);
    void CreateDetonationEffect() override;
};

} // namespace tarnwick
