#include "ui/achievements/AchievementProgressUI.h"
#include "core/foundation/GameVersionManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/achievements/GameplayAchievement.h"
#include "presentation/effects/Followers.h"
#include "ui/achievements/AchievementUIEntry.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void AchievementProgressUI::Describe(TypeOf<AchievementProgressUI>& type)
{
    using T = AchievementProgressUI;
    type.Base<GamePanel>();
    type.Field("AchievementUIEntryTemplate", &T::AchievementUIEntryTemplate);
    type.Field("AchievementsContainer", &T::AchievementsContainer);
    type.Field("ProgressBarFillImage", &T::ProgressBarFillImage);
    type.Field("ProgressPercentageLabel", &T::ProgressPercentageLabel);
    type.Field("AchievementsPerPage", &T::AchievementsPerPage).AtLeast(1);
    type.Field("AchievementsHeader", &T::AchievementsHeader);
    type.Field("NewAchievementBG", &T::NewAchievementBG);
    type.Field("TabButtons", &T::TabButtons);
    type.Method("OnTabButton1Pressed", &T::OnTabButton1Pressed);
    type.Method("OnTabButton2Pressed", &T::OnTabButton2Pressed);
    type.Method("OnTabButton3Pressed", &T::OnTabButton3Pressed);
}

void AchievementProgressUI::Show()
{
    Self().SetActive(true);
    const GameplayAchievementManager& achievements = *GameplayAchievementManager::Instance();
    const int last = static_cast<int>(TabButtons.size()) - 1;
    int page = 0;
    while (achievements.HasNewAchievements() && page < last &&
           !achievements.HasNewAchievementsWithIndexLowerThan((page + 1) * AchievementsPerPage))
        ++page;
    showPage(page);
    ShowFraction(achievements.GetFractionOfAchievementsCompleted(), *ProgressBarFillImage, *ProgressPercentageLabel);
    if (GameVersionManager::IsPS4Build())
        AchievementsHeader->ChangeIDAndTryLocalize(LocalizedStrings::ID_TROPHIES);
}

void AchievementProgressUI::Hide()
{
    Self().SetActive(false);
    AchievementsContainer->DestroyChildren();
    NewAchievementBG->Self().DestroyChildren();
}

void AchievementProgressUI::showPage(int page)
{
    const std::vector<GameplayAchievement*> all = GameplayAchievementManager::Instance()->GetAllAchievements();
    AchievementsContainer->DestroyChildren();
    std::vector<AchievementUIEntry*> newRows;
    const auto end = std::min(static_cast<size_t>((page + 1) * AchievementsPerPage), all.size());
    for (size_t i = static_cast<size_t>(page * AchievementsPerPage); i < end; ++i)
    {
        AchievementUIEntry& row = App::Current().World.Instantiate(*AchievementUIEntryTemplate, *AchievementsContainer);
        row.Find<Animator>()->SetEnabled(false);
        row.Initialize(*all[i]);
        if (all[i]->IsAchievementNew())
            newRows.push_back(&row);
    }
    present(newRows);
    for (size_t i = 0; i < TabButtons.size(); ++i)
    {
        const bool isOpen = static_cast<int>(i) == page;
        TabButtons[i]->Interactable = !isOpen;
        if (isOpen)
            InputManager::Instance()->SetControllerSelectTarget(&TabButtons[i]->Self());
    }
}

void AchievementProgressUI::present(const std::vector<AchievementUIEntry*>& rows)
{
    Object& stage = NewAchievementBG->Self();
    stage.DestroyChildren();
    stage.SetActive(!rows.empty());
    if (rows.empty())
        return;
    NewAchievementBG->Play("NewPresentation");
    for (AchievementUIEntry* row : rows)
    {
        AchievementUIEntry& copy = App::Current().World.Instantiate(*AchievementUIEntryTemplate, stage);
        copy.Initialize(*row->GetAchievement());
        copy.Find<Animator>()->SetEnabled(true);
        copy.Find<Rectangle>()->SetAnchoredPosition({-2000, -2000}); // off the screen until it first follows its row
        copy.Self().Add<SynchTransformPosition>().TransformToFollow = row->Self();
        GameplayAchievementManager::Instance()->ClearNewAchievementID(row->GetAchievement()->AchievementID);
    }
    PlayMenuSound("AchievementRewardedSound");
}

} // namespace tarnwick
