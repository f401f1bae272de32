#include "engine/base/Files.h"
#include "engine/describe/Record.h"
#include "engine/render/Camera.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameData.h"
#include "flow/records/GameDataManager.h"
#include "game/Game.h"
#include "level/document/LevelEditorDataManager.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/audience/AudienceRoot2019.h"
#include "robot/character/PlayerCameraMover.h"
#include "tests/robot/character/PlayerTest.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/pilot/PilotEditor.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "tests/support/game/pilot/PilotStory.h"
#include "tests/support/game/pilot/PilotThumbs.h"
#include "tools/levels/Bake.h"
#include "ui/mobile/MobileCtrLib.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

TEST(PilotTest, ItPlaysFromTheTitleScreenThroughALevelAndBuysAnUpgrade)
{
    TestApp game;
    Pilot pilot(game, {.Levels = 1, .Unhurt = true});
    AddGame(game);
    game.World.LoadScene("Gameplay");
    pilot.Fly(FlyEndless);
    EXPECT_EQ(pilot.Errors, std::vector<std::string>());
    EXPECT_EQ(pilot.Eyes.Complaints(), std::vector<std::string>());
    EXPECT_EQ(pilot.Summary(), "1 levels won, 0 deaths, 0 errors");
    EXPECT_EQ(GameDataManager::Instance()->GetNumberOfLevelsWon(), 1);
    EXPECT_EQ(GameDataManager::Instance()->GetAvailableSkillPoints(), 0);
}

TEST(PilotTest, ItEntersTheFirstFightOfAChapterWithoutUpgradesAsAPlayerDoes)
{
    TestApp game;
    AddGame(game);
    SaveStoryToGoOnWith(game, {.Which = "2", .Arena = "Story11"});
    GameData run;
    ReadRecord(game.Types, Files::ReadText(game.Settings.Saves + "/StoryModeData.json"), run);
    EXPECT_EQ(run.AvailableSkillPoints, 0);
}

/// The other modes are tested in their own folders.
struct ShortGame
{
    const char* Name;
    void (*Fly)(Pilot&);
    const char *Which = "", *Arena = "", *Section = "";
    int Won = 1;
    bool Returns = false;
    /// With two thumbs, at 30 frames a second.
    bool IsOnPhone = false;
};

class ShortGameTest : public testing::TestWithParam<ShortGame>
{
};

TEST_P(ShortGameTest, IsPlayedWithoutAnError)
{
    TestApp game;
    const PilotOrders orders{.Which = GetParam().Which,
                             .FramesASecond = GetParam().IsOnPhone ? 30 : 60,
                             .Touches = GetParam().IsOnPhone,
                             .Levels = 1,
                             .Unhurt = true,
                             .Arena = GetParam().Arena,
                             .Section = GetParam().Section,
                             .Returns = GetParam().Returns};
    Pilot pilot(game, orders);
    AddGame(game);
    if (GetParam().Fly == FlyStory)
        SaveStoryToGoOnWith(game, orders);
    game.World.LoadScene("Gameplay");
    pilot.Fly(GetParam().Fly);
    EXPECT_EQ(pilot.Errors, std::vector<std::string>());
    EXPECT_EQ(pilot.LevelsWon, GetParam().Won);
}

INSTANTIATE_TEST_SUITE_P(Pilot, ShortGameTest,
                         testing::Values(ShortGame{"StoryInTheArena", FlyStory, "1"},
                                         ShortGame{"StoryOnAJourney", FlyStory, "5", "Story23", "atFence", 0, true},
                                         ShortGame{"Challenge", FlyChallenge, "SwordOnly"},
                                         ShortGame{"Streamer", FlyTwitch},
                                         ShortGame{.Name = "Phone", .Fly = FlyEndless, .IsOnPhone = true}),
                         [](const auto& info) { return info.param.Name; });

TEST(PilotTest, ItBuildsALevelAndAChallengeInTheEditorAndWinsBoth)
{
    TestApp game;
    setenv("XDG_CACHE_HOME", game.Settings.Saves.c_str(), 1);
    Pilot pilot(game, {.Unhurt = true});
    AddGame(game);
    game.World.LoadScene("Gameplay");
    pilot.Fly(FlyEditor);
    EXPECT_EQ(pilot.Errors, std::vector<std::string>());
    EXPECT_EQ(pilot.LevelsWon, 3);
}

TEST(PilotTest, ItMakesAChallengeInTheEditorAndWinsIt)
{
    TestApp game;
    setenv("XDG_CACHE_HOME", game.Settings.Saves.c_str(), 1);
    Pilot pilot(game, {.Unhurt = true});
    AddGame(game);
    game.World.LoadScene("Gameplay");
    pilot.Fly(
        [](Pilot& it)
        {
            it.WaitFor("the title screen",
                       [] { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
            for (const auto& [name, recipe] :
                 {std::pair("One", "Swordsman1 at 0 10"), {"Two", "Bowman1 at 8 10 mirror x"}})
            {
                LevelEditorLevelData level = BakeLevel(recipe, name, RecipeLibrary());
                level.DifficultyConfigurations.at(0).EnemiesInLevel = {{EnemyType::Swordsman1, 1}};
                LevelEditorDataManager::Instance()->SaveLevelData(name, level);
            }
            GameFlowManager::Instance()->StartLevelEditorMode();
            it.Wait(0.2);
            MakeAndWinChallenge(it);
        });
    EXPECT_EQ(pilot.Errors, std::vector<std::string>());
    EXPECT_EQ(pilot.LevelsWon, 2);
}

struct PilotEyesTest : PlayerTest
{
};

TEST_F(PilotEyesTest, TheyCountEachLeapOfTheCameraAndNoGlide)
{
    Object& camera = Robot->GetPlayerCamera()->Self();
    PilotEyes eyes;
    const auto look = [&](float way)
    {
        camera.SetLocalPosition({0, way, 0});
        eyes.Look(*Robot, "Yard");
    };
    for (int i = 0; i < 6; ++i)
        look(static_cast<float>(i));
    for (const float way : {7.0f, 11.0f, 11.0f})
        look(way);
    const std::vector<std::string> report = eyes.Report();
    EXPECT_TRUE(std::ranges::any_of(report,
                                    [](const std::string& line)
                                    {
                                        return line.starts_with("The camera leaped 2 times by more than 1.5 m within a "
                                                                "frame, 1 of them by more than 3 m.");
                                    }))
        << testing::PrintToString(report);
}

TEST_F(PilotEyesTest, TheyNoticeSpectatorsInFrontOfTheRobot)
{
    App.World.Instantiate(*App.Resources.Template("stadium/audience/Audience"));
    Object& stands = App.World.Create("Stands");
    const Vector3 eye = Robot->GetPlayerCamera()->Self().Drawn().Origin,
                  seats = Lerp(eye, Robot->GetCenterOfChestPosition(), 0.75f), side(3, 0, 0);
    for (const float height : {-1.5f, -0.5f, 0.5f})
    {
        auto& row = App.World.Create("Row", &stands).Add<AudiencePlacementLine>();
        row.StartPos = App.World.Create("Start", &row.Self()), row.EndPos = App.World.Create("End", &row.Self());
        row.StartPos->SetPosition(seats - side + Vector3(0, height, 0));
        row.EndPos->SetPosition(seats + side + Vector3(0, height, 0));
    }
    stands.Add<AudienceRoot2019>();
    AudienceManager::Instance()->SpaceBetweenRobots = 0.5f;
    PilotEyes eyes;
    eyes.Look(*Robot, "Yard");
    EXPECT_FALSE(eyes.SeeFault());
    AudienceManager::Instance()->InitializeAudienceDataForLevel(stands.Add<LevelEditorArenaSettings>());
    eyes.Look(*Robot, "Yard");
    EXPECT_TRUE(eyes.SeeFault());
}

TEST(PilotTest, ItFailsOnWhatTheGameMissesAndWhenNothingMovesOn)
{
    const std::pair<void (*)(Pilot&), const char*> flights[] = {
        {[](Pilot& pilot) { TheLog().Warning("The library has no sound"), pilot.Wait(1); }, "The library has no sound"},
        {[](Pilot& pilot) { pilot.PressButton("OnNothingClicked"); }, "There has been no progress"}};
    for (const auto& [flight, complaint] : flights)
    {
        TestApp game;
        Pilot pilot(game, {});
        pilot.Fly(flight);
        ASSERT_EQ(pilot.Errors.size(), 1u);
        EXPECT_TRUE(pilot.Errors[0].starts_with(complaint)) << pilot.Errors[0];
    }
}

TEST(PilotTest, ItHasThreeMinutesEvenIfTheGameHasRunForLonger)
{
    TestApp game;
    game.RunFor(190);
    Pilot pilot(game, {.Minutes = 1});
    pilot.Fly([](Pilot& it) { it.Wait(30), ++it.LevelsWon; });
    EXPECT_EQ(pilot.Errors, std::vector<std::string>());
    EXPECT_EQ(pilot.LevelsWon, 1);
}

void beginRunWithThumbs(Pilot& pilot)
{
    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Endless Mode");
    App::Current().Get<Input>().HasTouchScreen = false; // the mouse has moved
    pilot.WaitFor("its robot", [&] { return pilot.Robot() && pilot.Hands.Thumbs()->CanPress("Attack"); });
}

TEST(PilotTest, ItsThumbsComplainAboutMissingAndCoveredButtons)
{
    const std::pair<void (*)(Pilot&), const char*> flights[] = {
        {[](Pilot& pilot)
         {
             beginRunWithThumbs(pilot);
             pilot.Hands.ChangeBody();
             pilot.Wait(3);
         },
         "There is no touch button Transfer"},
        {[](Pilot& pilot)
         {
             beginRunWithThumbs(pilot);
             Object& controls = MobileCtrLib::Instance()->Self();
             const Vector2 place = controls.FindNamed("Jump")->Find<Rectangle>()->AnchoredPosition();
             controls.FindNamed("Attack")->Find<Rectangle>()->SetAnchoredPosition(place);
             pilot.Wait(3);
         },
         "The touch button Attack is covered by MobileControls/Jump"}};
    for (const auto& [flight, complaint] : flights)
    {
        TestApp game;
        Pilot pilot(game, {.Touches = true});
        AddGame(game);
        game.World.LoadScene("Gameplay");
        pilot.Fly(flight);
        ASSERT_EQ(pilot.Errors.size(), 1u);
        EXPECT_TRUE(pilot.Errors[0].starts_with(complaint)) << pilot.Errors[0];
    }
}
} // namespace

} // namespace tarnwick
