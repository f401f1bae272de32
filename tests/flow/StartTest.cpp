/*
 * Runs the whole game inside a test process and checks what a player would meet: saved progress,
 * failed saves, key hints, the pointer, music and the save indicator. The first test builds and
 * ends the program three times on one save folder, so that each start reads what the one before
 * left there. The others add the game to a TestApp, load the Gameplay scene and let a few frames
 * pass before they reach the managers through Instance().
 */
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "flow/run/RoundShow.h"
#include "game/Game.h"
#include "ui/GameUIRoot.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/SaveIndicator.h"
#include "ui/menus/TutorialOverlay.h"
#include "voxel/VoxelMaterialManager.h"
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
/// The program from its start to its end.
struct Program
{
    App Game;
    // Must stay below Game: members are built in this order and destroyed in reverse, so Game
    // exists before this refers to it and outlives it.
    App::Entered Here{Game};
    int Errors = 0;

    explicit Program(const std::string& saves) : Game(settings(saves))
    {
        // Subscribed before the engine and the game are added, so that errors from their setup
        // count too. The handler holds this, so a Program must stay where it was built.
        Game.Log.Subscribe([this](const LogEntry& entry) { Errors += entry.Kind >= LogKind::Error; });
        AddEngine(Game);
        AddGame(Game);
        Game.World.LoadScene("Gameplay");
        Game.Frame(1.0 / 60); // loads the scene
        Game.Frame(1.0 / 60); // starts the scene
        Game.Frame(1.0 / 60); // starts the game
        GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    }
    ~Program()
    {
        // The scene is cleared while the log handler and the counter still exist, since members
        // are destroyed only after this body. Errors raised during the clearing are therefore part
        // of the count checked below.
        Game.World.Clear();
        EXPECT_EQ(Errors, 0);
    }
    static AppSettings settings(const std::string& saves)
    {
        AppSettings settings;
        settings.Data = DataFolders();
        settings.Saves = saves;
        settings.IsQuiet = true;
        return settings;
    }
};
} // namespace

TEST(Start, RunAndSettingsAreThereAgain)
{
    const std::string saves = testing::TempDir() + "tarnwick-start-test-" + std::to_string(getpid());
    std::filesystem::remove_all(saves);
    {
        Program first(saves);
        EXPECT_FALSE(SettingsManager::Instance()->HadSettingsDataSaved());
        SettingsManager::Instance()->SetCommentatorVolume(0.25f);
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P3_ReachedAlphaCentauri);
        // No frame follows these setters, so the values have to reach the folder at once or while
        // the scene is cleared at the end of this block.
        GameDataManager& run = *GameDataManager::Instance();
        run.SetCurrentLevelID("Story9");
        run.SetUpgradeLevel(UpgradeType::Dash, 2);
    }
    {
        Program second(saves);
        EXPECT_TRUE(SettingsManager::Instance()->HadSettingsDataSaved());
        EXPECT_EQ(SettingsManager::Instance()->GetCommentatorVolume(), 0.25f);
        EXPECT_EQ(MetagameProgressManager::Instance()->GetProgress(), MetagameProgress::P3_ReachedAlphaCentauri);
        EXPECT_EQ(GameDataManager::Instance()->GetCurrentLevelID(), "Story9");
        EXPECT_EQ(GameDataManager::Instance()->GetPlayerUpgradeDictionary().at(UpgradeType::Dash), 2);
        EXPECT_FALSE(GameUIRoot::Instance()->SaveDataResetDialog->IsActiveAndEnabled());
    }
    // Breaks each main file and its backup alike, so that neither the run nor the progress can be
    // recovered. The settings stay as they are.
    for (const char* name : {"StoryModeData", "MetagameData"})
        for (const char* end : {".json", ".json.bak"})
            Files::WriteText(saves + "/" + name + end, "{");
    {
        Program third(saves);
        SaveDataResetDialog& dialog = *GameUIRoot::Instance()->SaveDataResetDialog;
        EXPECT_TRUE(dialog.IsActiveAndEnabled());
        EXPECT_EQ(dialog.SaveFileLabel->Text, "StoryModeData, MetagameData");
        dialog.FindBelow<Button>()->Click();
        EXPECT_FALSE(dialog.IsActiveAndEnabled());
        EXPECT_EQ(GameDataManager::Instance()->GetCurrentLevelID(), "");
    }
    std::filesystem::remove_all(saves);
}

TEST(Start, AStoryWhoseRunCannotBeReadGoesOnAtTheStartOfItsChapter)
{
    using enum MetagameProgress;
    // Each row holds the progress reached, the progress the game falls back to and the level it
    // goes on with. With P4_HarvestStarted reached, for example, the story resumes at Story11 with
    // P2_FirstHumanEscaped. The first row spells out std::tuple because the element type is
    // deduced from it.
    for (const auto& [reached, begin, level] : {std::tuple(P1_EmperorArrived, P0_None, "Story1"),
                                                {P4_HarvestStarted, P2_FirstHumanEscaped, "Story11"},
                                                {P6_EnteredFleetBeacon, P5_DestroyedAlphaCentauri, "Story21"},
                                                {P9_ArrivedInSolarSystem, P7_CompletedTowerAssault, "Story22"},
                                                {P11_StartedSpaceCombat, P10_ConqueredBattlecruiser, "Story23"}})
    {
        TestApp app;
        for (const char* file : {"/StoryModeData.json", "/StoryModeData.json.bak"})
            Files::WriteText(app.Settings.Saves + file, "{");
        AddGame(app);
        app.World.LoadScene("Gameplay");
        app.Frames(3);
        MetagameProgressManager::Instance()->SetProgress(reached);
        GameFlowManager::Instance()->StartStoryModeGame(false);
        EXPECT_EQ(GameDataManager::Instance()->GetCurrentLevelID(), level);
        EXPECT_EQ(MetagameProgressManager::Instance()->GetProgress(), begin) << level;
    }
}

TEST(Start, ASaveFolderThatTakesNothingStopsNobody)
{
    TestApp app;
    // With a plain file at this path, no file can be created below it, so saving fails.
    Files::WriteText(app.Settings.Saves, "a file in the folder's place");
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(2);
    GameFlowManager::Instance()->StartEndlessModeGame();
    app.RunFor(1);
    // Looked up anew on each call, since the scene is loaded a second time below and a kept
    // pointer would belong to the first.
    auto notice = [] { return GameUIRoot::Instance()->CannotSaveNotice; };
    EXPECT_TRUE(TheSession().IsRunning());
    ASSERT_TRUE(notice()->IsActive());
    EXPECT_EQ(notice()->FindBelow<Label>()->Text, "THE GAME CANNOT SAVE");
    app.RunFor(11);
    EXPECT_FALSE(notice()->IsActive());

    // The message appears only once, and changed settings survive the change of scenes.
    SettingsManager::Instance()->SetMusicVolume(0.25f);
    TheSession().Leave();
    app.Frames(5);
    app.World.LoadScene("Gameplay");
    app.RunFor(1);
    EXPECT_FALSE(notice()->IsActive());
    // Saving is still impossible here, so this value has survived in memory and not on disk.
    EXPECT_EQ(SettingsManager::Instance()->GetMusicVolume(), 0.25f);

    Files::Delete(app.Settings.Saves);
    app.RunFor(6);
    EXPECT_NE(Files::ReadText(app.Settings.Saves + "/SettingsData.json").find("\"MusicVolume\":0.25"),
              std::string::npos);

    // Once everything has been saved, the next failure is reported again.
    Files::Delete(app.Settings.Saves);
    Files::WriteText(app.Settings.Saves, "a file in the folder's place");
    app.RunFor(1);
    // Nothing has changed since the last save, so there is nothing to write and no failure to
    // report. The new volume below causes the next attempt.
    EXPECT_FALSE(notice()->IsActive());
    SettingsManager::Instance()->SetMusicVolume(0.5f);
    app.RunFor(1);
    EXPECT_TRUE(notice()->IsActive());
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(Start, TheColoursOfEyesAreThere)
{
    TestApp app;
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(2);
    const VoxelMaterialManager* materials = VoxelMaterialManager::Instance();
    ASSERT_TRUE(materials);
    EXPECT_NE(materials->PlayerEyeColor, materials->EnemyEyeColor);
    EXPECT_GT(materials->EyeDeathFlashTimeTotal, materials->EyeDeathFlashTimeUp);
}

TEST(Start, HumansWhoCanOnlyKickAreToldWhichKeyKicks)
{
    TestApp app;
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(3);
    GameFlowManager::Instance()->StartEndlessModeGame();
    // Replaces the whole set of upgrades, so the SwordUnlock that a new run brings along is gone.
    GameDataManager::Instance()->SetUpgradeDictironary({{UpgradeType::KickUnlock, 1}});
    RoundShow::ExplainControlsOnce();
    const Object& hints = *GameUIRoot::Instance()->TutorialOverlay->Self().ChildNamed("Window")->ChildNamed("Hints");
    EXPECT_TRUE(hints.ChildNamed("SecondAttack")->IsActive());
    EXPECT_FALSE(hints.ChildNamed("Attack")->IsActive());
}

TEST(Start, APanelThatFreesThePointerKeepsWhatIsSelectedOnIt)
{
    TestApp app;
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(3);
    SettingsManager::Instance()->MarkTutorialOverlaySeen();
    GameFlowManager::Instance()->StartEndlessModeGame();
    app.RunFor(1);
    app.Click({640, 200});
    app.Frames(3);
    ASSERT_EQ(app.Get<Input>().Cursor, CursorMode::Locked);
    SaveDataResetDialog& dialog = *GameUIRoot::Instance()->SaveDataResetDialog;
    dialog.Show({"StoryModeData"});
    Object& button = dialog.FindBelow<Button>()->Self();
    app.Get<Interface>().Select(&button);
    app.Frames();
    EXPECT_EQ(app.Get<Input>().Cursor, CursorMode::Shown);
    // Freeing the pointer must not clear the selection made just before, or return would have no
    // button to press.
    EXPECT_EQ(InputManager::Instance()->GetControllerSelectTarget(), &button) << "return presses it";
}

TEST(Start, MusicPlays)
{
    TestApp app;
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(2);
    GameFlowManager::Instance()->StartEndlessModeGame();
    app.RunFor(0.5);
    EXPECT_TRUE(AudioManager::Instance()->MusicAudioSource->IsPlaying());
}

TEST(SaveIndicator, HidesOnceItsTimeIsOverWhateverTheGameDoes)
{
    TestApp app;
    AddGame(app);
    app.World.LoadScene("Gameplay");
    app.Frames(2);
    GameUIRoot* root = GameUIRoot::Instance();
    auto isShown = [&] { return root->SaveIndicator->IsActiveAndEnabled(); };
    EXPECT_FALSE(isShown());
    // Game time stands still from here on, so the indicator can vanish only if it measures its
    // time independently of the scale.
    app.Time.Scale = 0;
    root->ShowSaveIndicator(2);
    root->ShowSaveIndicator(5); // has no effect, since the first time is still running
    // 1.9 seconds lie just inside the first time of 2, and the 0.2 after them just beyond it. Had
    // the call with 5 counted, the indicator would still be visible at 2.1.
    app.RunFor(1.9);
    EXPECT_TRUE(isShown());
    app.RunFor(0.2);
    EXPECT_FALSE(isShown());
    root->ShowSaveIndicator(5);
    // Hiding works at once, without a frame in between, and also ends the running time: the next
    // call, with 1, is accepted and runs out within 1.1 seconds.
    root->HideSaveIndicator(0);
    EXPECT_FALSE(isShown());
    root->ShowSaveIndicator(1);
    app.RunFor(1.1);
    EXPECT_FALSE(isShown());

    // A time of 0 sets no end of its own, so the request still stands two seconds later, when the
    // object is switched off by hand.
    root->ShowSaveIndicator(0);
    app.RunFor(2);
    root->SaveIndicator->Self().SetActive(false); // as in a new scene
    root->SaveIndicator->ShouldShowSaveUIIconOnStart();
    EXPECT_TRUE(isShown()); // still visible from the last scene, for a second
    app.RunFor(1.1);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

} // namespace tarnwick
