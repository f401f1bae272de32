#include "ui/achievements/AchievementUIEntry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/achievements/GameplayAchievement.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/UIColorSwapper.h"

namespace tarnwick
{

void AchievementUIEntry::Describe(TypeOf<AchievementUIEntry>& type)
{
    using T = AchievementUIEntry;
    type.Field("NameLabel", &T::NameLabel);
    type.Field("DescriptionLabel", &T::DescriptionLabel);
    type.Field("ProgressLabel", &T::ProgressLabel);
    type.Field("RewardLabel", &T::RewardLabel);
    type.Field("AchievementImage", &T::AchievementImage);
    type.Field("RewardRoot", &T::RewardRoot);
    type.Field("ColorSwappers", &T::ColorSwappers);
}

void AchievementUIEntry::Initialize(GameplayAchievement& achievement)
{
    _achievement = achievement;
    const int progress = GameplayAchievementManager::Instance()->GetProgress(achievement.AchievementID);
    const bool isComplete = achievement.IsComplete(progress);
    NameLabel->SetText(Translated(achievement.Name));
    DescriptionLabel->SetText(isComplete || !achievement.IsHidden ? Translated(achievement.Description) : "???");
    AchievementImage->Sprite = achievement.GetImageSprite();
    ProgressLabel->Self().SetActive(!isComplete && achievement.TargetProgress > 1);
    ProgressLabel->SetText(std::to_string(progress) + "/" + std::to_string(achievement.TargetProgress));
    if (!isComplete)
        for (const Ref<UIColorSwapper>& swapper : ColorSwappers)
            swapper->SetColorIndex(0);
    const std::string reward = achievement.GetRewardText();
    RewardRoot->SetActive(!reward.empty());
    RewardLabel->SetText(reward);
}

} // namespace tarnwick
