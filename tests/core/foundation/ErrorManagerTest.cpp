#include "core/foundation/ErrorManager.h"
#include "core/foundation/Asserter.h"
#include "core/foundation/CommandLineArgumentParser.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/app/TestApp.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "game/Game.h"
#include "tests/support/game/LevelListOfTest.h"
#include "twitch/VersionNumberManager.h"
#include "ui/ErrorWindow.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct ErrorTest : testing::Test
{
    TestApp App;
    TimeManager& Clock = App.World.Create("Time").Add<TimeManager>();
    ErrorManager& Errors = App.World.Create("Errors").Add<ErrorManager>();
};

class PlayFabPlayerStatsManager : public Component
{
public:
    void OnFrame() override { throw std::runtime_error("no answer"); }
};
} // namespace

TEST_F(ErrorTest, TheFirstUnexpectedErrorPausesTheGame)
{
    App.Log.Message("a message");
    App.Log.Warning("a warning");
    App.Log.Write(LogKind::Assertion, "an assertion of the engine's own");
    App.Log.Error(std::string(ErrorManager::TwitchChatLogPrefix) + " connection lost");
    Asserter::Assert(true, "fine");
    EXPECT_FALSE(Errors.HasCrashed());
    EXPECT_EQ(App.Time.Scale, 1);

    Asserter::Assert(false, "broken");
    EXPECT_EQ(App.Errors.back(), "Assert Failed: broken");
    EXPECT_TRUE(Errors.HasCrashed());
    EXPECT_EQ(App.Time.Scale, 0);
    Clock.OnGameUnPaused(); // a crash cannot be dismissed
    EXPECT_TRUE(Clock.IsGamePaused());

    Errors.Self().DestroyNow();
    auto& fresh = App.World.Create("Errors").Add<ErrorManager>();
    EXPECT_FALSE(fresh.HasCrashed());
}

TEST_F(ErrorTest, KnownErrorsAreOnlyRecorded)
{
    App.Log.Error("<RLfoo> lost");
    App.Log.Error(std::string(SplashScreenFlowManager::ArrivedWithSessionRunning));
    App.World.Create("Stats").Add<PlayFabPlayerStatsManager>();
    App.Frames(3);
    EXPECT_FALSE(Errors.HasCrashed());
    EXPECT_EQ(Errors.SuppressedExceptions(), (std::set<std::string>{"", "PlayFabPlayerStatsManager.OnFrame"}));
    for (std::string_view frame : {"State.ChangeCallback", "Grenade.Detached"})
    {
        size_t dot = frame.find('.');
        App.Trail.push_back({frame.substr(0, dot), frame.data() + dot + 1});
        App.Log.Error("the robot has gone");
        App.Trail.pop_back();
    }
    EXPECT_TRUE(SceneTransitionManager::History().HasSuppressedDestroyForceCrash);
    Errors.RelayTransportNoise = {"relay timeout"};
    App.Log.Error("udp: relay timeout 5");
    EXPECT_FALSE(Errors.HasCrashed());
    App.Log.Error(Session::AlreadyRunning);
    EXPECT_TRUE(Errors.HasCrashed());
}

TEST_F(ErrorTest, ADisabledManagerLeavesNothingBehind)
{
    Object& object = App.World.CreateTemplate("Errors");
    object.Add<ErrorManager>().SetEnabled(false);
    App.World.Instantiate(object).DestroyNow();
    App.Frames(); // frees its memory
    App.Log.Error("nobody else hears this");
    EXPECT_TRUE(Errors.HasCrashed());
}

TEST_F(ErrorTest, TheProgramCanEndAfterAWhile)
{
    Errors.WaitThenExit();
    App.RunFor(3.9);
    EXPECT_FALSE(App.Quits());
    App.RunFor(0.2);
    EXPECT_TRUE(App.Quits());
}

TEST_F(ErrorTest, ContextForLaterErrorsKeepsItsEnd)
{
    Errors.AddContextInfoForFutureCrash("Frame", "a");
    Errors.AddContextInfoForFutureCrash("Frame", "b");
    EXPECT_EQ(Errors.ContextInfoFor("Frame"), "a|b");
    Errors.AddContextInfoForFutureCrash("Frame", std::string(600, 'x'));
    EXPECT_EQ(Errors.ContextInfoFor("Frame"), std::string(500, 'x'));
    Errors.ClearContextInfoForFutureCrash("Frame");
    EXPECT_EQ(Errors.ContextInfoFor("Frame"), "");
}

TEST_F(ErrorTest, TheWindowTellsWhereTheGameWas)
{
    Object& panel = App.World.Create("Panel");
    auto& window = panel.Add<ErrorWindow>();
    window.StackTraceLabel = App.World.Create("Trace", &panel).Add<Label>();
    window.ContextInfoLabel = App.World.Create("Context", &panel).Add<Label>();
    window.StackTraceWindow = panel;
    window.Hide();
    App.World.Create("Version").Add<VersionNumberManager>().SetVersionString("1.2.3");
    window.Show("broken");
    EXPECT_TRUE(panel.IsActive());
    EXPECT_EQ(window.StackTraceLabel->Text, "broken");
    EXPECT_EQ(window.ContextInfoLabel->Text, "1.2.3 | ");
    AddGame(App);
    App.World.Instantiate(*App.Resources.Template("flow/Managers"));
    App.Frames();
    VersionNumberManager::Instance()->SetVersionString("1.2.3");
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    SpawnEmptyLevel("Story3");
    window.Show("broken again");
    EXPECT_EQ(window.ContextInfoLabel->Text, "1.2.3 | Story3 | StartArea | Story");
}

TEST(CommandLineArgumentParser, TheFirstFittingArgumentDecides)
{
    AppSettings settings;
    settings.CommandLine = {"game_mode=1", "-game_mode", "-game_mode=8=9", "-game_mode=7", "-empty="};
    App app(std::move(settings));
    App::Entered here(app);
    EXPECT_EQ(CommandLineArgumentParser::GetCommandLineArgWithEquals("game_mode"), "8");
    EXPECT_EQ(CommandLineArgumentParser::GetCommandLineArgWithEquals("empty"), "");
    EXPECT_EQ(CommandLineArgumentParser::GetCommandLineArgWithEquals("absent"), "");
}

TEST(TimeManager, PauseSlowMotionAndBaseScaleMeet)
{
    TestApp app;
    auto& clock = app.World.Create("Time").Add<TimeManager>();
    app.Frames();
    clock.SetBaseTimeScale(0.5f);
    clock.SetTimeScaleForSeconds(0.1f, 2);
    EXPECT_FLOAT_EQ(app.Time.Scale, 0.05f);
    clock.OnGamePaused(); // slow motion is already slower than a pause
    EXPECT_FLOAT_EQ(app.Time.Scale, 0.05f);
    EXPECT_TRUE(clock.IsGamePaused());
    app.Frames(119);
    EXPECT_FLOAT_EQ(app.Time.Scale, 0.05f);
    app.Frames(2); // real seconds, which pass during a pause, too
    EXPECT_EQ(app.Time.Scale, 0);
    clock.SetOverridePausedTimeScale(0.02f);
    EXPECT_FALSE(clock.IsGamePaused());
    EXPECT_FLOAT_EQ(app.Time.Scale, 0.02f);
    clock.RestoreOverridePausedTimeScale();
    EXPECT_EQ(app.Time.Scale, 0);
    clock.OnGameUnPaused();
    EXPECT_FLOAT_EQ(app.Time.Scale, 0.5f);
    clock.SetTimeScaleForSeconds(0.5f, 1);
    clock.OnGamePaused();
    EXPECT_EQ(app.Time.Scale, 0);
}

} // namespace tarnwick
