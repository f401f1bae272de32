#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

// Every peer computes where a hazard is from these values and the server's time.

/// A thrown grenade or mortar shot.
class GrenadeState : public State
{
public:
    static constexpr int TypeId = 69;

    Place Transform{this, "Transform", Sent().WithRotation().Smooth(10)};
    Bool HasExploded{this, "HasExploded"};
    Bool HasLanded{this, "HasLanded"};
};

/// Pulls robots to it, or pushes them away.
class MagnetState : public State
{
public:
    static constexpr int TypeId = 70;

    Bool IsActive{this, "IsActive"};
    Float Range{this, "Range"};               ///< within which robots are moved
    Float Acceleration{this, "Acceleration"}; ///< of one pulse; below zero it pushes
    Place Transform{this, "Transform"};
    Bool OverrideVelocityEachPulse{this, "OverrideVelocityEachPulse"}; ///< instead of adding to it
};

/// A platform or lift on its way between two points.
class MovingPlatformState : public State
{
public:
    static constexpr int TypeId = 74;

    Vector StartPosition{this, "StartPosition"};
    Vector EndPosition{this, "EndPosition"};
    Bool HasStoredPositions{this, "HasStoredPositions"}; ///< until then nobody moves the platform
    Float TimeToTravel{this, "TimeToTravel"};            ///< one length of the way
    Float StartTime{this, "StartTime"};                  ///< when it was at the start, heading for the end
    Float EndTime{this, "EndTime"};                      ///< when it stops; below zero never
    Int UniqueIndex{this, "UniqueIndex"};                ///< of the platform in the level; the arena's lift is -500
};

/// A saw blade that goes back and forth.
class SawBladeState : public State
{
public:
    static constexpr int TypeId = 79;

    Vector StartPosition{this, "StartPosition"};
    Vector EndPosition{this, "EndPosition"};
    Float MoveTime{this, "MoveTime"};                       ///< one length of the way
    Float StartOffsetFraction{this, "StartOffsetFraction"}; ///< of a length done when it started
    Vector Rotation{this, "Rotation"};
    Float StartServerTime{this, "StartServerTime"};
    Text SectionID{this, "SectionID"}; ///< the level's sections it belongs to, with commas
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
