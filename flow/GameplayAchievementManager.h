#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Counts what the player has achieved.
class GameplayAchievementManager : public Singleton<GameplayAchievementManager>
{
public:
    void Initialize() { NotYet(); }
    void CompleteAllAchievements() { NotYet(); }
    void CompleteNextAchievement() { NotYet(); }
    bool HasUnlockedAchievement(const std::string& /*achievementID*/) const
    {
        NotYet();
        return false;
    }
    /// Translated; empty for an unknown id.
    std::string GetAchievementName(const std::string& /*achievementID*/) const
    {
        NotYet();
        return {};
    }
    float GetFractionOfAchievementsCompleted() const
    {
        NotYet();
        return 0;
    }
    bool HasNewAchievements() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
