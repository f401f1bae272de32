#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

// Every peer computes the position of a hazard from these values and the server's time.

/// A thrown grenade or mortar shot.
class GrenadeState : public State
{
public:
    static constexpr int TypeId = 69;

    Place Transform{this, "Transform", Sent().WithRotation().Smooth(10)};
    Bool HasExploded{this, "HasExploded"};
    Bool HasLanded{this, "HasLanded"};
};

/// Pulls robots towards it, or pushes them away.
class MagnetState : public State
{
public:
    static constexpr int TypeId = 70;

    Bool IsActive{this, "IsActive"};
    Float Range{this, "Range"};               ///< the maximum distance at which it affects robots
    Float Acceleration{this, "Acceleration"}; ///< per pulse; a negative value pushes
    Place Transform{this, "Transform"};
    Bool OverrideVelocityEachPulse{this, "OverrideVelocityEachPulse"}; ///< instead of adding to the velocity
};

/// A platform or lift that moves between two points.
class MovingPlatformState : public State
{
public:
    static constexpr int TypeId = 74;

    Vector StartPosition{this, "StartPosition"};
    Vector EndPosition{this, "EndPosition"};
    Bool HasStoredPositions{this, "HasStoredPositions"}; ///< nothing moves the platform before this is true
    Float TimeToTravel{this, "TimeToTravel"};            ///< the time for one way
    Float StartTime{this, "StartTime"};                  ///< when it left the start point for the end point
    Float EndTime{this, "EndTime"};                      ///< when it stops; negative for never
    Int UniqueIndex{this, "UniqueIndex"};                ///< index in the level; -500 for the arena's lift
};

/// A saw blade that moves back and forth.
class SawBladeState : public State
{
public:
    static constexpr int TypeId = 79;

    Vector StartPosition{this, "StartPosition"};
    Vector EndPosition{this, "EndPosition"};
    Float MoveTime{this, "MoveTime"};                       ///< the time for one way
    Float StartOffsetFraction{this, "StartOffsetFraction"}; ///< the part of its way already done at the start
    Vector Rotation{this, "Rotation"};
    Float StartServerTime{this, "StartServerTime"};
    Text SectionID{this, "SectionID"}; ///< the level sections that it belongs to, separated by commas
};

/// A panel of floor spikes.
class SpikeTrapState : public State
{
public:
    static constexpr int TypeId = 80;

    Vector Position{this, "Position"};
    Vector Rotation{this, "Rotation"};
    Float SpikeUpStartTime{this, "SpikeUpStartTime"}; ///< when the first spike comes up; the others follow
    Text SectionID{this, "SectionID"};
};

} // namespace tarnwick
