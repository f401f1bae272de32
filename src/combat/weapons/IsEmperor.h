#pragma once
#include "robot/character/Character.h"

namespace tarnwick
{

/// The emperor's weapons have their own effect on walls and floors, where others make sparks.
inline bool IsEmperor(const Character& robot)
{
    return robot.CharacterType == EnemyType::EmperorCombat || robot.CharacterType == EnemyType::EmperorNonCombat;
}

} // namespace tarnwick
