#include "ui/story/StoryModeChapterSelect.h"

#include "core/foundation/ExperimentalBranchManager.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
MetagameProgressManager& story() { return *MetagameProgressManager::Instance(); }

bool isChapter5Offered()
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    return branch && branch->ShowChapter5;
}

constexpr std::pair<MetagameProgress, int> laterChapters[] = {{MetagameProgress::P10_ConqueredBattlecruiser, 5},
                                                              {MetagameProgress::P7_CompletedTowerAssault, 4},
                                                              {MetagameProgress::P5_DestroyedAlphaCentauri, 3}};

int levelsWonInChapter()
{
    return GameFlowManager::Instance()->DoesStoryGoOnWithNewChapter()
               ? 0
               : GameDataManager::Instance()->GetNumberOfStoryLevelsWon();
}

/// "(Chapter 3)", or "(Chapter 1, Level 4)" if progress is counted in levels.
std::string placeInStory()
{
    for (const auto& [begin, chapter] : laterChapters)
        if (story().CurrentProgressHasReached(begin))
            return Format(Translated("placeInStory"), chapter);
    return Format(Translated("placeInStoryAndLevel"),
                  story().CurrentProgressHasReached(MetagameProgress::P2_FirstHumanEscaped) ? 2 : 1,
                  levelsWonInChapter() + 1);
}

/// The id of the text that says what the player loses by starting a chapter. Null if they lose nothing.
const char* describeLoss()
{
    // With the first value of a later chapter, "Continue" also starts it from the beginning.
    for (const auto& [begin, chapter] : laterChapters)
        if (story().CurrentProgressHasReached(begin))
            return story().CurrentProgressEquals(begin) ? nullptr : "startChapterLosesCheckpoint";
    return levelsWonInChapter() > 0 ? "startChapterLosesLevels" : nullptr;
}
} // namespace

void StoryModeChapterSelect::Describe(TypeOf<StoryModeChapterSelect>& type)
{
    using T = StoryModeChapterSelect;
    type.Field("CongratsText", &T::CongratsText);
    type.Field("ContinueButton", &T::ContinueButton);
    type.Field("ContinueDetails", &T::ContinueDetails);
    type.Field("ContinueButtonLabel", &T::ContinueButtonLabel);
    type.Field("RestartChapter1Button", &T::RestartChapter1Button);
    type.Field("RestartChapter2Button", &T::RestartChapter2Button);
    type.Field("RestartChapter3Button", &T::RestartChapter3Button);
    type.Field("RestartChapter4Button", &T::RestartChapter4Button);
    type.Field("RestartChapter5Button", &T::RestartChapter5Button);
    type.Field("StoryModeDifficultyDropDown", &T::StoryModeDifficultyDropDown);
    type.Field("ChapterPlate", &T::ChapterPlate);
    type.Field("HeightIfHidingChapter5", &T::HeightIfHidingChapter5).AtLeast(0);
    type.Method("OnExitClicked", &T::OnExitClicked);
    type.Method("OnContinueClicked", &T::OnContinueClicked);
    type.Method("OnChapter1Clicked", &T::OnChapter1Clicked);
    type.Method("OnChapter2Clicked", &T::OnChapter2Clicked);
    type.Method("OnChapter3Clicked", &T::OnChapter3Clicked);
    type.Method("OnChapter4Clicked", &T::OnChapter4Clicked);
    type.Method("OnChapter5Clicked", &T::OnChapter5Clicked);
    type.Method("OnStoryDifficultyDropdownChanged", &T::OnStoryDifficultyDropdownChanged);
}

void StoryModeChapterSelect::Show()
{
    _hasPopulatedSettings = false;
    const bool canGoOn = ShouldDisplayContinueButton();
    showWayOn(canGoOn);
    showChapters();
    StoryModeDifficultyDropDown->Options = SettingsManager::Instance()->GetDifficultyOptions();
    StoryModeDifficultyDropDown->SetValue(SettingsManager::Instance()->GetStoryDifficultyIndex());
    StoryModeDifficultyDropDown->RefreshShownValue();
    _hasPopulatedSettings = true;
    Self().SetActive(true);
    if (canGoOn)
        FocusOn(ContinueButton);
    else
        InputManager::Instance()->SetControllerSelectTargetDelayed(RestartChapter1Button);
}

bool StoryModeChapterSelect::ShouldDisplayContinueButton() const
{
    return !story().CurrentProgressHasReached(isChapter5Offered() ? MetagameProgress::P12_DefeatedStoryMode
                                                                  : MetagameProgress::P10_ConqueredBattlecruiser);
}

void StoryModeChapterSelect::showWayOn(bool canGoOn)
{
    const bool hasBegun = GameDataManager::Instance()->GetNumberOfStoryLevelsWon() > 0 ||
                          story().CurrentProgressHasReached(MetagameProgress::P2_FirstHumanEscaped);
    ContinueButton->SetActive(canGoOn);
    CongratsText->SetActive(!canGoOn);
    ContinueDetails->Self().SetActive(canGoOn && hasBegun);
    ContinueDetails->Text = hasBegun ? placeInStory() : "";
    ContinueButtonLabel->Text = Translated(hasBegun ? "Continue" : "New Game");
}

void StoryModeChapterSelect::showChapters()
{
    RestartChapter1Button->SetActive(true);
    RestartChapter2Button->SetActive(story().HasBeatChapter1());
    RestartChapter3Button->SetActive(story().HasBeatChapter2());
    RestartChapter4Button->SetActive(story().HasBeatChapter3());
    RestartChapter5Button->SetActive(story().HasBeatChapter4() && isChapter5Offered());
    if (!isChapter5Offered())
        ChapterPlate->SetHeight(HeightIfHidingChapter5);
}

void StoryModeChapterSelect::OnExitClicked()
{
    Hide();
    GameUIRoot::Instance()->TitleScreenUI->SetSinglePlayerModeSelectButtonsVisibile(true);
}

void StoryModeChapterSelect::OnContinueClicked() { GameFlowManager::Instance()->StartStoryModeGame(false); }

void StoryModeChapterSelect::startChapter(void (MetagameProgressManager::*reset)())
{
    const auto start = [reset]
    {
        (story().*reset)();
        GameFlowManager::Instance()->StartStoryModeGame(true);
        if (reset == &MetagameProgressManager::ResetToChapter2)
            GameDataManager::Instance()->ResetHumansInStorage(); // the story's run becomes the current one only now
    };
    const char* loss = ShouldDisplayContinueButton() ? describeLoss() : nullptr;
    if (!loss)
        return start();
    GameUIRoot::Instance()->MessageMenu->Show({.Title = Translated("Are you sure?"),
                                               .Description = Translated(loss),
                                               .LeftButtonText = Translated("Yes"),
                                               .RightButtonText = Translated("No"),
                                               .ButtonLayout = MessageMenu::ButtonLayout::EnableDisableButtons,
                                               .OnButtonPressed = {*this, [start](MessageMenu::PressedButton answer)
                                                                   {
                                                                       if (answer == MessageMenu::PressedButton::Enable)
                                                                           start();
                                                                   }}});
}

void StoryModeChapterSelect::OnChapter1Clicked() { startChapter(&MetagameProgressManager::ResetToChapter1); }
void StoryModeChapterSelect::OnChapter2Clicked() { startChapter(&MetagameProgressManager::ResetToChapter2); }
void StoryModeChapterSelect::OnChapter3Clicked() { startChapter(&MetagameProgressManager::ResetToChapter3); }
void StoryModeChapterSelect::OnChapter4Clicked() { startChapter(&MetagameProgressManager::ResetToChapter4); }
void StoryModeChapterSelect::OnChapter5Clicked() { startChapter(&MetagameProgressManager::ResetToChapter5); }

void StoryModeChapterSelect::OnStoryDifficultyDropdownChanged()
{
    if (_hasPopulatedSettings)
        SettingsManager::Instance()->SetStoryDifficultyIndex(StoryModeDifficultyDropDown->Value());
}

} // namespace tarnwick
