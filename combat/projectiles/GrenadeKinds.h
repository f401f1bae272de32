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

/// The same, out of a ball of fire.
class FireGrenade : public Grenade
{
public:
    float ExplosionRadius = 0;

    static void Describe(TypeOf<FireGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Throws over who stands near.
class ShockwaveGrenade : public Grenade
{
public:
    float KnockbackRange = 0, ForceMultiplier = 0;

    static void Describe(TypeOf<ShockwaveGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Takes the armour of all who stand near, and stuns them.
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
    /// Seconds; a magnet that lives for 0 stays.
    float WaitBetweenPulses = 0, TimeToLive = 0;

    static void Describe(TypeOf<MagnetGrenade>& type);
    void CreateDetonationEffect() override;
};

/// A robot comes out of it that fights for the player.
class SpawnAllyGrenade : public Grenade
{
public:
    tarnwick::EnemyType EnemyType = tarnwick::EnemyType::None;

    static void Describe(TypeOf<SpawnAllyGrenade>& type);
    void CreateDetonationEffect() override;
};

/// Brings its thrower there.
class TeleportGrenade : public Grenade
{
public:
    void CreateDetonationEffect() override;
};

/// Hurts nobody.
class HackingGrenade : public Grenade
{
public:
    void CreateDetonationEffect() override;
};

} // namespace tarnwick
