/*
 * Resolves the accessors through the controller on every call, so a habit keeps no pointers of its
 * own to the robot, the opponent or other habits. The controller needs its mover before robot() is
 * used.
 */
#include "ai/humanoid/AIHabit.h"
#include "ai/AISwordsmanController.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

FirstPersonMover& AIHabit::robot() const { return *_ai._firstPersonMover; }
Character* AIHabit::opponent() const { return _ai.GetTargetOpponentCharacter(); }
AIRoute& AIHabit::route() const { return _ai._route; }
AIFootwork& AIHabit::footwork() const { return _ai._footwork; }
AIDriveBy& AIHabit::driveBy() const { return _ai._driveBy; }
AIAttacks& AIHabit::attacks() const { return _ai._attacks; }
AISpecialMoves& AIHabit::specialMoves() const { return _ai._specialMoves; }

} // namespace tarnwick
