#pragma once
#include "combat/projectiles/Grenade.h"

namespace tarnwick
{

/// The bomb of players, mortar walkers and bombers: it bursts into shrapnel and throws over who stands near.
class MortarProjectile : public Grenade
{
public:
    int NumShrapnelsToCreate = 0;
    float KnockbackRange = 0;

    static void Describe(TypeOf<MortarProjectile>& type);
    void CreateDetonationEffect() override;
};

} // namespace tarnwick
