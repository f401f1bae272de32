#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "story/CutSceneManager.h"
#include "story/CutsceneMarker.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/EndChapter2Panel.h"
#include "ui/story/EndChapterPanel.h"
#include "ui/story/StoryModeChapterSelect.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
MetagameProgressManager& story() { return *MetagameProgressManager::Instance(); }

StoryModeChapterSelect& openChapters(MenusApp& game)
{
    if (!game.Choose("Front/Play") || !game.Choose("Story Mode"))
        throw std::runtime_error("the story does not start");
    return *game.Root().TitleScreenUI->ChapterSelectUI;
}

bool isPlayingStory()
{
    return GameFlowManager::Instance() && GameFlowManager::Instance()->IsStoryMode() &&
           !LevelManager::Instance()->IsSpawningCurrentLevel() &&
           !LevelManager::Instance()->GetLastSpawnedLevelID().empty();
}

/// Saves a run that began at the first of these levels of the story and has reached the last one.
void saveStoryRun(int first, int last)
{
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    for (int i = first; i <= last; ++i)
    {
        GameDataManager::Instance()->SetCurrentLevelID("Story" + std::to_string(i));
        if (i < last)
            GameDataManager::Instance()->MarkCurrentLevelAsWon();
    }
    GameFlowManager::Instance()->SetGameMode(GameMode::None);
}
} // namespace

TEST(StoryPanels, ChaptersShowWhereThePlayerStandsAndWhatHeHasSeen)
{
    MenusApp game;
    StoryModeChapterSelect& chapters = openChapters(game);
    using enum MetagameProgress;
    struct Case
    {
        MetagameProgress Highest, Now;
        const char *Label, *Details;
        int Chapters;
    };
    for (const Case& c : {Case{P0_None, P0_None, "New game", "", 1},
                          Case{P3_ReachedAlphaCentauri, P3_ReachedAlphaCentauri, "Continue", "(Chapter 2, Level 1)", 2},
                          Case{P8_SpawnedInBattleCruiser, P0_None, "New game", "", 4},
                          Case{P10_ConqueredBattlecruiser, P10_ConqueredBattlecruiser, "Continue", "(Chapter 5)", 5},
                          Case{P12_DefeatedStoryMode, P12_DefeatedStoryMode, nullptr, nullptr, 5}})
    {
        story().SetProgress(c.Highest);
        story().SetProgress(c.Now);
        chapters.Show();
        EXPECT_EQ(chapters.ContinueButton->IsActive(), c.Label != nullptr);
        EXPECT_EQ(chapters.CongratsText->IsActive(), c.Label == nullptr);
        if (c.Label)
        {
            EXPECT_EQ(chapters.ContinueButtonLabel->Text, c.Label);
            EXPECT_EQ(chapters.ContinueDetails->Text, c.Details);
        }
        int shown = 0;
        for (const Ref<Object>& button :
             {chapters.RestartChapter1Button, chapters.RestartChapter2Button, chapters.RestartChapter3Button,
              chapters.RestartChapter4Button, chapters.RestartChapter5Button})
            shown += button->IsActive();
        EXPECT_EQ(shown, c.Chapters);
    }
    // The player has left during the last scene of chapter 1.
    saveStoryRun(1, 10);
    story().ResetToChapter2();
    chapters.Show();
    EXPECT_EQ(chapters.ContinueDetails->Text, "(Chapter 2, Level 1)");

    const float whole = chapters.ChapterPlate->Height();
    ExperimentalBranchManager::Instance()->ShowChapter5 = false;
    story().SetProgress(P10_ConqueredBattlecruiser);
    chapters.Show();
    EXPECT_TRUE(chapters.CongratsText->IsActive() && !chapters.RestartChapter5Button->IsActive());
    EXPECT_LT(chapters.ChapterPlate->Height(), whole);

    EXPECT_EQ(SettingsManager::Instance()->GetStoryDifficultyIndex(), 0);
    chapters.StoryModeDifficultyDropDown->SetValue(2);
    EXPECT_EQ(SettingsManager::Instance()->GetStoryDifficultyLevel(), DifficultyLevel::Insane);
}

TEST(StoryPanels, AChapterBeginsAnewWithoutItsRunAndWithAnEmptyShelf)
{
    MenusApp game;
    story().SetProgress(MetagameProgress::P4_HarvestStarted);
    openChapters(game);
    ASSERT_TRUE(game.Choose("Chapter2/Again"));
    EXPECT_EQ(GameDataManager::Instance()->GetNumHumansInStorage(), 0);
    game.RunUntil(isPlayingStory);
    EXPECT_EQ(story().GetProgress(), MetagameProgress::P2_FirstHumanEscaped);
    EXPECT_TRUE(story().HighestProgressReached(MetagameProgress::P4_HarvestStarted));
    EXPECT_EQ(LevelManager::Instance()->GetCurrentLevelID(), "Story11");

    // The end of the chapter reloads the scene, and leads to the next chapter.
    story().SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    game.Root().EndChapter2Panel->Show();
    game.Frames(2);
    ASSERT_TRUE(game.Choose("EndChapter2Panel/On"));
    game.RunUntil([&] { return !before && isPlayingStory(); });
    EXPECT_EQ(LevelManager::Instance()->GetCurrentLevelID(), "Story21");
}

TEST(StoryPanels, AChapterStartsWithoutAQuestionOnlyIfThePlayerLosesNothing)
{
    using enum MetagameProgress;
    struct Case
    {
        const char* Player;
        MetagameProgress Now;
        int FirstLevel, Level;
        const char* Question;
    };
    for (const Case& c : {Case{"has won three levels", P0_None, 1, 4, "startChapterLosesLevels"},
                          Case{"has just finished chapter 1", P2_FirstHumanEscaped, 1, 10, nullptr},
                          Case{"has lost in chapter 2", P4_HarvestStarted, 11, 11, nullptr},
                          Case{"has won a level since", P4_HarvestStarted, 11, 12, "startChapterLosesLevels"},
                          Case{"has just finished chapter 2", P5_DestroyedAlphaCentauri, 11, 20, nullptr},
                          Case{"has left the intro of chapter 3", P5_DestroyedAlphaCentauri, 21, 21, nullptr},
                          Case{"is in the tower", P6_EnteredFleetBeacon, 21, 21, "startChapterLosesCheckpoint"},
                          Case{"has finished the story", P12_DefeatedStoryMode, 23, 23, nullptr}})
    {
        SCOPED_TRACE(c.Player);
        MenusApp game;
        story().SetProgress(c.Now);
        saveStoryRun(c.FirstLevel, c.Level);
        openChapters(game);
        ASSERT_TRUE(game.Choose("Chapter1/Again"));
        EXPECT_EQ(GameFlowManager::Instance()->IsStoryMode(), c.Question == nullptr);
        const MessageMenu& question = *game.Root().MessageMenu;
        EXPECT_EQ(question.IsOpen() ? question.DescriptionField().Text : "", c.Question ? Translated(c.Question) : "");
    }
}

TEST(StoryPanels, ThePlayerKeepsTheirPlaceUnlessTheySayYes)
{
    for (const Hand hand : {Hand::Finger, Hand::Mouse, Hand::Pad})
    {
        SCOPED_TRACE(static_cast<int>(hand));
        MenusApp game(hand);
        story().SetProgress(MetagameProgress::P6_EnteredFleetBeacon);
        saveStoryRun(21, 21);
        openChapters(game);
        const auto hasKeptPlace = [&]
        {
            return story().GetProgress() == MetagameProgress::P6_EnteredFleetBeacon &&
                   !game.Root().MessageMenu->IsOpen() && game.Shows("Chapter3/Again");
        };
        ASSERT_TRUE(game.Choose("Chapter3/Again"));
        EXPECT_FALSE(game.Choose("Chapter1/Again")) << "it is behind the question";
        ASSERT_TRUE(game.Choose("MessageMenu/Disable"));
        EXPECT_TRUE(hasKeptPlace());
        ASSERT_TRUE(game.Choose("Chapter3/Again"));
        hand == Hand::Pad ? game.Push(PadElement::East) : game.Strike(Key::Escape);
        EXPECT_TRUE(hasKeptPlace());
        ASSERT_TRUE(game.Choose("Chapter3/Again"));
        ASSERT_TRUE(game.Choose("MessageMenu/Enable"));
        EXPECT_EQ(story().GetProgress(), MetagameProgress::P5_DestroyedAlphaCentauri);
        EXPECT_TRUE(GameFlowManager::Instance()->IsStoryMode());
    }
}

TEST(StoryPanels, TheSettingsTellFromWhenOnAnotherDifficultyCounts)
{
    MenusApp game;
    const auto notice = []
    {
        SettingsMenu& settings = *MenusApp::Root().SettingsMenu; // each game has its own
        settings.Show();
        const LocalizedTextField& shown = *settings.DifficultyNotice;
        const std::string id = shown.Self().IsActiveSelf() ? shown.LocalizationID : "";
        settings.Hide();
        return id;
    };
    EXPECT_EQ(notice(), "difficultyOnlyInStory");
    openChapters(game);
    ASSERT_TRUE(game.Choose("ChapterSelectUI/Continue"));
    game.RunUntil(isPlayingStory);
    EXPECT_EQ(notice(), "difficultyNoticeBelow") << "the robots of the first level are already waiting";
    GameFlowManager::Instance()->StartCombat();
    EXPECT_EQ(notice(), "difficultyNotice");
    GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
    EXPECT_EQ(notice(), "difficultyOnlyInStory");
}

TEST(StoryPanels, TheFourthChapterLeadsToTheMenuWhereItIsTheLast)
{
    MenusApp game;
    EndChapterPanel& end = *game.Root().EndChapter4Panel;
    story().SetProgress(MetagameProgress::P10_ConqueredBattlecruiser);
    end.Show();
    EXPECT_FALSE(end.GoToMainMenu);
    ExperimentalBranchManager::Instance()->ShowChapter5 = false;
    end.Show();
    game.Frames(2);
    EXPECT_TRUE(end.GoToMainMenu);
    EXPECT_EQ(end.ButtonLabel->Text, "Main menu");
    EXPECT_TRUE(end.ButtonLabel->Self().IsBelow(end.Self()));
}

TEST(StoryPanels, CreditsRollFasterByAKeyAndStopTheGameBehindThem)
{
    MenusApp game;
    ASSERT_TRUE(game.Choose("Front/Crawl"));
    CreditsCrawlAnimation& credits = *game.Root().CreditsCrawl;
    auto height = [&] { return credits.ScrollView->AnchoredPosition().Y; };
    game.Hold(Key::Space);
    game.RunFor(1);
    EXPECT_EQ(height(), credits.StartY);
    game.RunFor(1);
    const float fast = height();
    game.Release(Key::Space);
    game.RunFor(1);
    const float slow = height();
    game.RunFor(1);
    EXPECT_GT(fast - credits.StartY, 2 * (height() - slow));
    EXPECT_EQ(TimeManager::Instance()->GetBaseTimeScale(), 0);
    EXPECT_FALSE(credits.ExitButton->IsActive());
    credits.ScrollView->SetAnchoredPosition({0, credits.ShowExitAtY});
    game.Frames(3);
    ASSERT_TRUE(game.Choose("CreditsCrawl/Leave/Button"));
    EXPECT_TRUE(credits.IsOpen());
    game.RunFor(1.5);
    EXPECT_FALSE(credits.IsOpen());
    EXPECT_EQ(TimeManager::Instance()->GetBaseTimeScale(), 1);
    const auto& music = AudioManager::Instance()->MusicAudioSource->Clip;
    EXPECT_EQ(music, AudioLibrary::Instance()->C5_CreditsMusic.Clip);
    game.RunFor(2);
    EXPECT_EQ(music, GameFlowManager::Instance()->TitleScreenMusic.Clip);
    EXPECT_TRUE(game.Shows("Front/Play"));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(StoryPanels, AFingerSpeedsTheCreditsUpAndLeavesThem)
{
    MenusApp game(Hand::Finger);
    ASSERT_TRUE(game.Choose("Front/Crawl"));
    const CreditsCrawlAnimation& credits = *game.Root().CreditsCrawl;
    game.RunFor(2);
    game.Touch(0, {300, 300});
    game.RunFor(1);
    EXPECT_GT(credits.ScrollView->AnchoredPosition().Y - credits.StartY, 3 * credits.ScrollSpeed.Y);
    game.Lift(0);
    game.RunFor(0.5);
    ASSERT_TRUE(game.Choose("CreditsCrawl/Leave/Button"));
    game.RunFor(1.5);
    EXPECT_FALSE(credits.IsOpen());
}

TEST(StoryPanels, ACutsceneEndsWithTheLevelThatHadBegunIt)
{
    MenusApp game{Hand::Mouse};
    Object& placed = game.World.Instantiate(*game.Resources.Template("LevelObjects/Cutscenes/CutsceneMarker"));
    placed.Find<CutsceneMarker>()->EnterCutscene();
    EXPECT_TRUE(CutSceneManager::Instance()->IsInCutscene());
    placed.DestroyNow();
    EXPECT_FALSE(CutSceneManager::Instance()->IsInCutscene());
}

} // namespace tarnwick
