#pragma once
#include "core/foundation/Unfinished.h"
#include <string>

namespace tarnwick
{

/// Hands achievements to the shop that sold the game.
class SteamAchievementsManager
{
public:
    static void GiveAchievement(const std::string& /*steamAchievementID*/) { NotYet(); }
};

} // namespace tarnwick
