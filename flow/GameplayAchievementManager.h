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
