#include "core/foundation/ErrorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/foundation/TimeManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "game/Game.h"
#include "ui/ErrorWindow.h"
#include "ui/Main.h"
#include "ui/mobile/MobileAdManagerLib.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The game's real scenes, starting with the first one.
struct ScenesTest : testing::Test
{
    TestApp App;
    void SetUp() override { AddGame(App); }
    void go(const char* scene)
    {
        App.Frames(3);
        App.Get<Session>().Leave(); // ends the previous game's session, which has started by now
        App.Frames(2);
        App.World.LoadScene(scene);
        App.Frames(2);
    }
    bool reaches(const char* scene, double seconds)
    {
        return App.RunUntil([&] { return App.World.SceneName() == scene; }, seconds);
    }
    void click(const char* button) { App.World.FindNamed(button)->Find<Button>()->Click(); }
    void press(Key key)
    {
        App.Get<Input>().SetKey(key, true);
        App.Frames();
        App.Get<Input>().SetKey(key, false);
        App.Frames();
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};

} // namespace

TEST_F(ScenesTest, LoaderLogoAndGameplayComeUpInOrder)
{
    App.World.LoadScene(0);
    App.Frames(30);
    ASSERT_EQ(App.World.SceneName(), "Loader");
    press(Key::Return);
    EXPECT_TRUE(App.World.FindNamed("Loading")->IsActive());
    click("StartButton");
    ASSERT_TRUE(reaches("Logo", 5));
    EXPECT_TRUE(App.World.FindNamed("AndroidCustomAPI"));
    ASSERT_TRUE(reaches("Gameplay", 10));
    App.Frames(30);
    EXPECT_TRUE(SceneTransitionManager::Instance());
    EXPECT_EQ(App.World.SceneName(), "Gameplay");
}

TEST_F(ScenesTest, TheLoaderWaitsForTheMobileLayer)
{
    go("Loader");
    Object& layer = App.World.Create("MobileLayer");
    layer.SurviveLoads();
    auto& mobile = layer.Add<MobileAdManagerLib>();
    mobile.SetEnabled(false); // keeps it from starting
    App.Click({9, 9});        // nobody has to hit the start button
    EXPECT_FALSE(reaches("Logo", 10));
    mobile.SetEnabled(true);
    EXPECT_TRUE(reaches("Logo", 2));
}

TEST_F(ScenesTest, TheGameComesUpWithoutItsLibraryOfSounds)
{
    Files::WriteText(App.Settings.Saves + "/data/audio/AudioLibrary.template", "broken");
    App.Resources.Folders.insert(App.Resources.Folders.begin(), App.Settings.Saves + "/data");
    go("Loader");
    click("StartButton");
    EXPECT_TRUE(reaches("Gameplay", 15));
    App.Frames(30);
    EXPECT_EQ(App.Errors.size(), 1u) << testing::PrintToString(App.Errors);
    App.Errors.clear();
}

TEST_F(ScenesTest, SOpensTheManagementOfSaveData)
{
    go("Logo");
    auto& store = *DataRepository::Instance();
    store.Save(1, "StoryModeData");
    store.Save(1, "LevelEditorData/LevelEditorData");
    store.Save(1, "LevelEditorLevels/Mine");
    press(Key::S);
    ASSERT_TRUE(App.World.FindNamed("SaveData")->IsActive());
    EXPECT_FALSE(reaches("Gameplay", 10)); // the game continues only through the panel
    EXPECT_EQ(App.World.FindNamed("Folder")->Find<Label>()->Text, "Save data folder: " + App.Settings.Saves);
    click("ResetEditor");
    EXPECT_FALSE(App.World.FindNamed("ResetEditor")->IsActive());
    EXPECT_TRUE(App.World.FindNamed("EditorReallySure")->IsActive());
    click("ResetEditorConfirm");
    ASSERT_TRUE(reaches("Gameplay", 5));
    EXPECT_FALSE(Files::FileExists(App.Settings.Saves + "/LevelEditorData/LevelEditorData.json"));
    EXPECT_FALSE(Files::FolderExists(App.Settings.Saves + "/LevelEditorLevels"));
    EXPECT_TRUE(DataRepository::Instance()->FileExists("StoryModeData"));

    go("Logo"); // again, with nothing left to delete
    press(Key::S);
    click("ResetEditor");
    click("ResetEditorConfirm");
    ASSERT_TRUE(reaches("Gameplay", 5));
    go("Logo");
    press(Key::S);
    click("Reset");
    click("ResetConfirm");
    ASSERT_TRUE(reaches("Gameplay", 5));
    EXPECT_FALSE(DataRepository::Instance()->FileExists("StoryModeData"));
}

TEST_F(ScenesTest, AResetThatFailsSaysSoAndLetsThePlayerGoOn)
{
    Files::WriteText(App.Settings.Saves, "a file in the folder's place");
    App.Preferences.Set("ShowTsBtn", 1);
    go("Logo");
    press(Key::S);
    click("Reset");
    click("ResetConfirm");
    EXPECT_FALSE(reaches("Gameplay", 5));
    EXPECT_TRUE(App.World.FindNamed("Folder")->Find<Label>()->Text.starts_with("The data could not be deleted."));
    App.Click({9, 9}); // takes the focus from "Continue"
    press(Key::Return);
    EXPECT_TRUE(reaches("Gameplay", 5));
}

TEST_F(ScenesTest, AnErrorOpensAWindowThatLeadsToAnAllNewMainMenu)
{
    go("Gameplay");
    Ref<ErrorManager> before = ErrorManager::Instance();
    std::vector<Ref<Component>> managers;
    for (Component* component : App.World.All<Component>())
        if (component->Type().StartStage == 0 && component->Name() != "AudioLibrary")
            managers.emplace_back(component);
    ASSERT_GT(managers.size(), 20u);
    App.Log.Error("The sky fell.");
    App.Log.Error("And then the ground.");
    App.Errors.clear();
    Object& window = *App.World.FindNamed("ErrorWindow");
    EXPECT_TRUE(window.IsActive());
    EXPECT_EQ(App.Time.Scale, 0);
    EXPECT_EQ(App.World.FindNamed("Trace")->Find<Label>()->Text, "The sky fell. ");
    EXPECT_EQ(window.FindNamed("Context")->Find<Label>()->Text.ends_with("StartArea | None"), true);

    int exits = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ExitingToMainMenu, Callback<>([&] { ++exits; }));
    press(Key::Space); // the player meant to control the robot, so the window ignores it
    EXPECT_EQ(exits, 0);
    App.RunFor(1);
    press(Key::Space);
    EXPECT_EQ(exits, 1);
    App.Frames(2);
    EXPECT_FALSE(App.World.FindNamed("ErrorWindow")->IsActive());
    EXPECT_FALSE(before);
    for (const Ref<Component>& manager : managers)
        EXPECT_FALSE(manager) << manager->Type().Name;
    EXPECT_TRUE(ErrorManager::Instance());
    EXPECT_EQ(App.Time.Scale, 1);
    EXPECT_FALSE(SceneTransitionManager::Instance()->IsDisconnecting());
    EXPECT_GE(SceneTransitionManager::History().LastDisconnectTime, 0);
}

TEST_F(ScenesTest, BrokenListenersKeepNobodyInABrokenGame)
{
    go("Gameplay");
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> event : {GlobalEvents::GamePaused, GlobalEvents::ExitingToMainMenu})
        events.AddEventListener(event, Callback<>([] { throw std::runtime_error("broken as well"); }));
    App.Log.Error("The sky fell.");
    EXPECT_TRUE(App.World.FindNamed("ErrorWindow")->IsActive());
    Ref<ErrorManager> before = ErrorManager::Instance();
    click("GameUIRoot/ErrorWindow/Panel/Exit");
    App.Frames(2);
    EXPECT_FALSE(before);
    EXPECT_TRUE(ErrorManager::Instance());
    EXPECT_EQ(App.Errors.size(), 3u);
    App.Errors.clear();
}

TEST_F(ScenesTest, LeavingAGameShutsItsSessionDownFirst)
{
    go("Gameplay");
    GameFlowManager::Instance()->StartEndlessModeGame();
    ASSERT_TRUE(App.RunUntil([] { return TheSession().IsRunning(); }));
    Ref<SceneTransitionManager> scene = SceneTransitionManager::Instance();
    scene->DisconnectAndExitToMainMenu();
    scene->DisconnectAndExitToMainMenu();
    EXPECT_TRUE(scene->IsDisconnecting());
    EXPECT_TRUE(App.World.FindNamed("SceneTransitionCover"));
    EXPECT_TRUE(App.RunUntil([] { return !TheSession().IsRunning(); }));
    App.Frames(2);
    EXPECT_FALSE(scene);
    EXPECT_TRUE(SceneTransitionManager::History().LastDisconnectHadTavrinRunning);

    // If a session ends normally, no disconnect follows.
    GameFlowManager::Instance()->StartEndlessModeGame();
    ASSERT_TRUE(App.RunUntil([] { return TheSession().IsRunning(); }));
    scene = SceneTransitionManager::Instance();
    TheSession().Leave();
    App.Frames(10);
    ASSERT_TRUE(scene);
    EXPECT_FALSE(scene->IsDisconnecting());
}

} // namespace tarnwick
