#pragma once
#include "ai/EnemyType.h"
#include "combat/projectiles/Grenade.h"

namespace tarnwick
{

/// Shoots a burning arrow at each robot around it.
class ArrowGrenade : public Grenade
{
public:
    float ExplosionRadius = 0;

    static void Describe(TypeOf<ArrowGrenade>& type);
    void CreateDetonationEffect() override;
};

/// The same as ArrowGrenade, with a fireball.
class FireGrenade : public Grenade
{
public:
    float ExplosionRadius = 0;

    static void Describe(TypeOf<FireGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Knocks over anyone nearby.
class ShockwaveGrenade : public Grenade
{
public:
    float KnockbackRange = 0, ForceMultiplier = 0;

    static void Describe(TypeOf<ShockwaveGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Destroys the armour of everyone nearby and stuns them.
class StunGrenade : public Grenade
{
public:
    float Range = 0;
    /// Seconds.
    float StunDuration = 0;
    float KnockbackVelocity = 0, KnockbackDistance = 0;

    static void Describe(TypeOf<StunGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Leaves a magnet behind.
class MagnetGrenade : public Grenade
{
public:
    float MagnetRange = 0, AccelerationPerPulse = 0;
    bool OverrideVelocityEachPulse = false;
    /// Seconds. A magnet with a TimeToLive of 0 stays.
    float WaitBetweenPulses = 0, TimeToLive = 0;

    static void Describe(TypeOf<MagnetGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Spawns a robot that fights for the player.
class SpawnAllyGrenade : public Grenade
{
public:
    tarnwick::EnemyType EnemyType = tarnwick::EnemyType::None;

    static void Describe(TypeOf<SpawnAllyGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Teleports its thrower to where it explodes.
class TeleportGrenade : public Grenade
{
public:
    void CreateDetonationEffect() override;
};

/// Does no damage.
class HackingGrenade : public Grenade
{
public:
    void CreateDetonationEffect() override;
};

} // namespace tarnwick
