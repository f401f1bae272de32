#include "ai/humanoid/AIHabit.h"
#include "ai/AISwordsmanController.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

FirstPersonMover& AIHabit::robot() const { return *_mind._firstPersonMover; }
Character* AIHabit::opponent() const { return _mind.GetTargetOpponentCharacter(); }
AIRoute& AIHabit::route() const { return _mind._route; }
AIFootwork& AIHabit::footwork() const { return _mind._footwork; }
AIDriveBy& AIHabit::driveBy() const { return _mind._driveBy; }
AIAttacks& AIHabit::attacks() const { return _mind._attacks; }
AISpecialMoves& AIHabit::specialMoves() const { return _mind._specialMoves; }

} // namespace tarnwick
