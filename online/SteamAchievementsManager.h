#pragma once
#include <string>

namespace tarnwick
{

/// Would hand achievements to the shop that sold the game. None has: the game keeps them itself.
class SteamAchievementsManager
{
public:
    static void GiveAchievement(const std::string& /*steamAchievementID*/) {}
};

} // namespace tarnwick
