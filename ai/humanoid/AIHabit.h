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

/// Where a robot wants to go in one tick.
struct AIBearing
{
    /// To the goal itself, also while a path leads another way.
    float DistanceToTarget = 0, DistanceToTargetHorizontal = 0;
    /// The yaw of the way there, and its own.
    float RotationToTarget = 0, OwnRotation = 0;
    /// How far it has to turn, to the right above zero.
    float RelativeRotation = 0;
};

/// One side of an AISwordsmanController, with the timers that belong to it. It alone writes them; it reads the tuning
/// from the controller, and asks the other habits for what they know. Timers are moments of game time.
class AIHabit
{
public:
    explicit AIHabit(AISwordsmanController& mind) : _mind(mind) {}

protected:
    static double now() { return Time().Now; }
    /// A moment that is drawn anew.
    static double after(const MinMaxRange& wait) { return now() + wait.GetRandomValue(); }

    FirstPersonMover& robot() const;
    /// May be none.
    Character* opponent() const;
    AIRoute& route() const;
    AIFootwork& footwork() const;
    AIDriveBy& driveBy() const;
    AIAttacks& attacks() const;
    AISpecialMoves& specialMoves() const;

    AISwordsmanController& _mind;
};

} // namespace tarnwick
