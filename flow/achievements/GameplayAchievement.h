#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Sprite;

/// Something to achieve: what it is called, and how much of it is needed. The classes derived from it watch the game;
/// each takes away exactly the listeners that it added. All lie below the GameplayAchievementManager.
class GameplayAchievement : public Component
{
public:
    /// Its name in saves and in tables of what it unlocks.
    std::string AchievementID;
    /// Ids of the texts.
    std::string Name, Description;
    /// What a shop's own achievements call it; may be empty.
    std::string SteamAchievementID;
    /// Shown where it unlocks nothing that has a picture.
    std::shared_ptr<Sprite> Image;
    int TargetProgress = 1;
    /// Nobody reads how it is done until he has done it.
    bool IsHidden = false;
    bool IsHiddenUntilChapter5Released = false;

    static void Describe(TypeOf<GameplayAchievement>& type);

    bool IsComplete() const;
    bool IsComplete(int progress) const { return progress >= TargetProgress; }
    /// What counts within a run begins anew.
    virtual void Initialize() { _hasAddedEventListeners = false; }
    void InitializeMonitoring();
    void StopMonitoring();
    /// From records that are older than the achievement.
    virtual void TryMigrateOldAchievementToComplete() {}
    /// What it unlocks; often nothing.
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
