#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class GameplayAchievement;
class Image;
class Label;
class UIColorSwapper;

/// Shows one achievement: what it requires, how far the player has got, and what it unlocks.
class AchievementUIEntry : public Component
{
public:
    Ref<Label> NameLabel, DescriptionLabel, ProgressLabel, RewardLabel;
    Ref<Image> AchievementImage;
    Ref<Object> RewardRoot;
    /// Colour 0 is for achievements that are not complete yet.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;

    static void Describe(TypeOf<AchievementUIEntry>& type);

    void Initialize(GameplayAchievement& achievement);
    GameplayAchievement* GetAchievement() const { return _achievement; }

private:
    Ref<GameplayAchievement> _achievement;
};

} // namespace tarnwick
