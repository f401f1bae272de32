#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Sprite;

/// An achievement: its name, and how much progress it needs. Derived classes watch the game, and must remove exactly
/// the listeners that they have added. All achievements are below the GameplayAchievementManager in the scene.
class GameplayAchievement : public Component
{
public:
    /// Its id in saves, and in tables of what it unlocks.
    std::string AchievementID;
    /// Text ids.
    std::string Name, Description;
    /// Its id in the store's own achievement system; can be empty.
    std::string SteamAchievementID;
    /// Shown if the achievement unlocks nothing that has a picture.
    std::shared_ptr<Sprite> Image;
    int TargetProgress = 1;
    /// If true, players cannot read the description until they have completed the achievement.
    bool IsHidden = false;
    bool IsHiddenUntilChapter5Released = false;

    static void Describe(TypeOf<GameplayAchievement>& type);

    bool IsComplete() const;
    bool IsComplete(int progress) const { return progress >= TargetProgress; }
    /// Also resets anything that is counted within a run.
    virtual void Initialize() { _hasAddedEventListeners = false; }
    void InitializeMonitoring();
    void StopMonitoring();
    /// Completes the achievement if older saved data shows that the player has earned it.
    virtual void TryMigrateOldAchievementToComplete() {}
    /// Describes what the achievement unlocks; often empty.
    virtual std::string GetRewardText() const;
    std::shared_ptr<Sprite> GetImageSprite() const;
    bool IsAchievementNew() const;

    void CompleteThisAchievement(bool silentCompletion = false);

protected:
    virtual void addEventListeners() {}
    virtual void removeEventListeners() {}
    void increaseProgress();

private:
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
