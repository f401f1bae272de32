#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

class GameplayAchievement;

/// GameplayAchievementsData.json.
struct GameplayAchievementsData
{
    /// By id. What no achievement has the id of stays.
    std::map<std::string, int> ProgressDictionary;
    /// Done, and not yet looked at.
    std::vector<std::string> NewAchievements;

    static void Describe(TypeOf<GameplayAchievementsData>& type);
};

/// Counts what the player has achieved, and keeps it. An achievement that is done stays so, and stops listening in the
/// next frame. Nothing counts in levels and challenges that players made.
class GameplayAchievementManager : public Singleton<GameplayAchievementManager>
{
public:
    /// In the order of the screen. When none are named, all that lie below this object.
    std::vector<Ref<GameplayAchievement>> Achievements;

    static void Describe(TypeOf<GameplayAchievementManager>& type);

    void Initialize();

    /// 0 for what nobody has begun.
    int GetProgress(const std::string& achievementID) const;
    void SetAchievementProgress(GameplayAchievement& achievement, int progress, bool silentCompletion);
    void IncreaseAchievementProgress(GameplayAchievement& achievement);

    /// Throws before it is initialised.
    GameplayAchievement* GetAchievement(const std::string& achievementID) const;
    bool HasUnlockedAchievement(const std::string& achievementID) const;
    /// Translated; empty for an unknown id.
    std::string GetAchievementName(const std::string& achievementID) const;
    GameplayAchievement* GetCompleteChallengeAchievement(const std::string& challengeID) const;
    /// Those that may be shown.
    std::vector<GameplayAchievement*> GetAllAchievements() const;
    float GetFractionOfAchievementsCompleted() const;

    bool HasNewAchievements() const { return !_data.NewAchievements.empty(); }
    const std::vector<std::string>& GetNewAchievementIDs() const { return _data.NewAchievements; }
    void ClearNewAchievementID(const std::string& newAchievementID);
    /// Among the first so many.
    bool HasNewAchievementsWithIndexLowerThan(int achievementCount) const;
    bool IsAchievementNew(const std::string& achievementID) const;

    /// When the credits roll: the last chapter may have been played to its end on the highest difficulty.
    void TryUnlockChapter5Insane();

    // For developers.
    void CompleteAllAchievements();
    void CompleteNextAchievement();

    void OnFrame() override;
    void OnDestroyed() override;

private:
    void load();
    void migrate();

    GameplayAchievementsData _data;
    std::map<std::string, Ref<GameplayAchievement>> _idToAchievementDictionary;
    std::vector<Ref<GameplayAchievement>> _achievementsToStopMonitoringNextFrame;
    bool _isInitialized = false;
    bool _needsSaving = false;
    double _timeToMigrateOldAchievements = -1;
};

} // namespace tarnwick
