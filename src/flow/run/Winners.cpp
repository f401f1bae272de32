/*
 * Answers from the current round, level and robot on each call; without a GameFlowManager nobody
 * is a winner.
 */
#include "flow/run/Winners.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

bool IsWinner(const Character& robot)
{
    const GameFlowManager* game = GameFlowManager::Instance();
    return game && game->HasWonRound() && !GameModeManager::IsCurrentLevelHidingTheArena() && robot.IsPlayer();
}

} // namespace tarnwick
