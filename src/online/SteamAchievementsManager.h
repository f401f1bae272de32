#pragma once
#include <string>

namespace tarnwick
{

/// Would pass achievements on to the store that sold the game. There is no such store, so the game manages them itself.
class SteamAchievementsManager
{
public:
    static void GiveAchievement(const std::string& /*steamAchievementID*/) {}
};

} // namespace tarnwick
