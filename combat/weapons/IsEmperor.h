#pragma once
#include "robot/character/Character.h"

namespace tarnwick
{

/// His weapons shake the ground where others strike sparks.
inline bool IsEmperor(const Character& robot)
{
    return robot.CharacterType == EnemyType::EmperorCombat || robot.CharacterType == EnemyType::EmperorNonCombat;
}

} // namespace tarnwick
