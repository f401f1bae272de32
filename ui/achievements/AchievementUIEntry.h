#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class GameplayAchievement;
class Image;
class Label;
class UIColorSwapper;

/// One achievement: what it asks for, how far the player is, and what it unlocks.
class AchievementUIEntry : public Component
{
public:
    Ref<Label> NameLabel, DescriptionLabel, ProgressLabel, RewardLabel;
    Ref<Image> AchievementImage;
    Ref<Object> RewardRoot;
    /// The first colour is for what is still to be done.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;

    static void Describe(TypeOf<AchievementUIEntry>& type);

    void Initialize(GameplayAchievement& achievement);
    GameplayAchievement* GetAchievement() const { return _achievement; }

private:
    Ref<GameplayAchievement> _achievement;
};

} // namespace tarnwick
