#pragma once
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class AIAttacks;
class AIDriveBy;
class AIFootwork;
class AIRoute;
class AISpecialMoves;
class AISwordsmanController;
class Character;
class FirstPersonMover;

/// Where a robot wants to go in the current tick.
struct AIBearing
{
    /// The distance to the goal itself, even if a path leads another way.
    float DistanceToTarget = 0, DistanceToTargetHorizontal = 0;
    /// The yaw of the direction to go, and the robot's own yaw.
    float RotationToTarget = 0, OwnRotation = 0;
    /// How far it has to turn; positive values are to the right.
    float RelativeRotation = 0;
};

/// One aspect of an AISwordsmanController, together with its timers, which only this habit changes. It reads the tuning
/// from the controller, and queries the other habits. Timers are points in game time.
class AIHabit
{
public:
    explicit AIHabit(AISwordsmanController& ai) : _ai(ai) {}

protected:
    static double now() { return Time().Now; }
    /// A random time from now, within the given range.
    static double after(const MinMaxRange& wait) { return now() + wait.GetRandomValue(); }

    FirstPersonMover& robot() const;
    /// May be null.
    Character* opponent() const;
    AIRoute& route() const;
    AIFootwork& footwork() const;
    AIDriveBy& driveBy() const;
    AIAttacks& attacks() const;
    AISpecialMoves& specialMoves() const;

    AISwordsmanController& _ai;
};

} // namespace tarnwick
