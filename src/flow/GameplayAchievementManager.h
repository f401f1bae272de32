#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

class GameplayAchievement;

/// The content of GameplayAchievementsData.json.
struct GameplayAchievementsData
{
    /// By achievement id. Entries with unknown ids are kept.
    std::map<std::string, int> ProgressDictionary;
    /// Completed achievements that the player has not looked at yet.
    std::vector<std::string> NewAchievements;

    static void Describe(TypeOf<GameplayAchievementsData>& type);
};

/// Tracks and saves the player's achievements. A completed achievement stays completed, and stops listening to events
/// in the next frame. Levels and challenges made by players do not count.
class GameplayAchievementManager : public Singleton<GameplayAchievementManager>
{
public:
    /// In the order of the achievements screen. If empty, all achievements below this object are used.
    std::vector<Ref<GameplayAchievement>> Achievements;

    static void Describe(TypeOf<GameplayAchievementManager>& type);

    void Initialize();

    /// Returns 0 if there is no progress.
    int GetProgress(const std::string& achievementID) const;
    void SetAchievementProgress(GameplayAchievement& achievement, int progress, bool silentCompletion);
    void IncreaseAchievementProgress(GameplayAchievement& achievement);

    /// Throws if the manager has not been initialised.
    GameplayAchievement* GetAchievement(const std::string& achievementID) const;
    bool HasUnlockedAchievement(const std::string& achievementID) const;
    /// Returns the translated name, or an empty text for an unknown id.
    std::string GetAchievementName(const std::string& achievementID) const;
    GameplayAchievement* GetCompleteChallengeAchievement(const std::string& challengeID) const;
    /// Returns all achievements that can be shown.
    std::vector<GameplayAchievement*> GetAllAchievements() const;
    float GetFractionOfAchievementsCompleted() const;

    bool HasNewAchievements() const { return !_data.NewAchievements.empty(); }
    const std::vector<std::string>& GetNewAchievementIDs() const { return _data.NewAchievements; }
    void ClearNewAchievementID(const std::string& newAchievementID);
    /// True if one of the first `achievementCount` achievements is new.
    bool HasNewAchievementsWithIndexLowerThan(int achievementCount) const;
    bool IsAchievementNew(const std::string& achievementID) const;

    /// Called when the credits roll, because the player may have completed the last chapter on the highest difficulty.
    void TryUnlockChapter5Insane();

    // For developers only.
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
