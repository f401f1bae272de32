/*
 * Starts the whole game in its different build flavours and uses it through its menus as a player
 * would. FlavouredGame brings the game to its title screen, begins runs and leaves them again; a
 * second one, given the save folder of the first, plays the next start of the program. The tests
 * reach the managers and panels through their Instance() functions, so what they see belongs to
 * the game that was started last.
 */
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/input/InputManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "game/Game.h"
#include "tests/runner/Apart.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/settings/ControlMapperUI.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/settings/SettingsMenuTabButton.h"
#include "ui/title/GameModeCardButton.h"
#include "ui/title/GameModeSelectScreen.h"
#include "ui/title/TitleScreenUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// The game at its title screen, in one of its build flavours.
class FlavouredGame : public TestApp
{
public:
    /// If a save folder is given, starts with a copy of it.
    explicit FlavouredGame(BuildFlavour flavour, const std::string& savesToCopy = {})
        : _isDemo(flavour == BuildFlavour::Demo)
    {
        // The flavour and the copied saves have to be in place before the game is added and its
        // scene loaded, as both take part in how it starts.
        GameVersionManager::SetFlavour(*this, flavour);
        if (!savesToCopy.empty())
            std::filesystem::copy(savesToCopy, Settings.Saves, std::filesystem::copy_options::recursive);
        AddGame(*this);
        World.LoadScene("Gameplay");
        waitForTitleScreen();
    }

    // Looked up anew on each call, so that no reference to the screen is kept across Leave().
    static TitleScreenUI& Title() { return *GameUIRoot::Instance()->TitleScreenUI; }

    /// Presses the first button, and follows where it leads.
    void BeginRun()
    {
        // The button a controller would select first stands for the first button of the screen. If
        // there is none, the name compared below is empty and the check fails without a crash.
        const Object* first = InputManager::Instance()->GetControllerSelectTarget();
        EXPECT_EQ(first ? first->Name : "", _isDemo ? "Demo" : "Play");
        if (_isDemo)
            Title().OnDemoButtonClicked();
        else
            GameFlowManager::Instance()->StartEndlessModeGame();
        EXPECT_TRUE(RunUntil([] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); }, 20));
    }
    void Leave()
    {
        // The Ref turns empty when the old manager is destroyed. Waiting for that first keeps the
        // old game from being mistaken for the new title screen.
        const Ref<GameFlowManager> before = GameFlowManager::Instance();
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
        EXPECT_TRUE(RunUntil([&] { return !before; }));
        waitForTitleScreen();
    }

private:
    void waitForTitleScreen()
    {
        // RunUntil asks this again and again while the game starts. It accepts the terms whenever
        // their panel is showing, and says yes once the main menu is reached. The checks for null
        // are needed because the panels and the manager may not exist yet.
        const auto readTerms = []
        {
            if (GameUIRoot* panels = GameUIRoot::Instance(); panels && panels->EulaMenu->Self().IsActive())
            {
                EXPECT_FALSE(panels->EulaMenu->DescriptionField().Text.empty());
                panels->EulaMenu->Self().FindBelow<Button>()->Click(); // one console requires accepting the terms first
            }
            return GameFlowManager::Instance() && GameFlowManager::Instance()->IsInMainMenu();
        };
        EXPECT_TRUE(RunUntil(readTerms, 20));
        Frames(12);
    }
    // Decides which first button is expected and which way BeginRun() takes.
    bool _isDemo;
};

class FlavoursTest : public testing::TestWithParam<BuildFlavour>
{
};
} // namespace

TEST_P(FlavoursTest, StartsBeginsARunSavesAndGoesOn)
{
    FlavouredGame game(GetParam());
    game.BeginRun();
    // The 7 is followed through two steps: leaving and beginning again within the same game, then
    // a new game that starts from a copy of the saves.
    GameDataManager::Instance()->SetAvailableSkillPoints(7);
    game.Frames(3);
    game.Leave();
    game.BeginRun();
    EXPECT_EQ(GameDataManager::Instance()->GetAvailableSkillPoints(), 7) << "in another game of this start";
    game.Leave();
    game.Frames(3);
    EXPECT_EQ(game.Errors, std::vector<std::string>());

    // The first game still exists here, and its save folder is copied before the new one starts.
    // From now on Instance() is to answer for the new game, while each game keeps its own list of
    // errors.
    FlavouredGame next(GetParam(), game.Settings.Saves);
    next.BeginRun();
    EXPECT_EQ(GameDataManager::Instance()->GetAvailableSkillPoints(), 7) << "in the next start";
    EXPECT_EQ(next.Errors, std::vector<std::string>());
}

TEST_P(FlavoursTest, HasNoMenuThatLeadsNowhere)
{
    const bool isDemo = GetParam() == BuildFlavour::Demo;
    FlavouredGame game(GetParam());
    GameUIRoot& panels = *GameUIRoot::Instance();
    // The result of the search is used without a check, so the panel must exist in every flavour,
    // even where it is hidden.
    const auto shows = [&](const char* path) { return panels.Self().FindNamed(path)->IsActive(); };
    const auto textOf = [](Object& panel)
    { return panel.FindNamed("Achievements")->ChildNamed("Label")->Find<Label>()->Text; };
    const std::string achievements = GetParam() == BuildFlavour::PS4 ? "Trophies" : "Achievements";
    // Two flavours go without the online button, the demo and Itch; for all others in the list
    // below it must show.
    EXPECT_EQ(shows("Online"), !isDemo && GetParam() != BuildFlavour::Itch);
    EXPECT_EQ(textOf(panels.TitleScreenUI->Self()), achievements);

    SettingsMenu& settings = *panels.SettingsMenu;
    game.Title().OnOptionsButtonClicked();
    // Opens the tabs a player can see, one after another, so that errors from any of their pages
    // end up in game.Errors. Hidden tabs are passed over, as nobody could click them.
    for (const Ref<SettingsMenuTabButton>& tab : settings.TabButtons)
        if (tab->Self().IsActive())
        {
            tab->OnTabButtonClicked();
            game.Frames(2);
        }
    EXPECT_EQ(shows("MultiplayerTab"), !isDemo);
    EXPECT_TRUE(shows("GameplayTab")) << "the story's difficulty";
    settings.OnEditControlButtonClicked();
    game.Frames(2);
    // Key bindings are offered only where a keyboard can be expected, which leaves out the console
    // builds.
    EXPECT_EQ(panels.ControlMapperUI->Self().ChildNamed("Body/Keyboard")->IsActive(),
              !GameVersionManager::IsConsoleBuild());
    panels.ControlMapperUI->Close(true);
    game.Frames(3);
    settings.Hide();
    game.Frames(12);

    game.BeginRun();
    panels.EscMenu->Show();
    EXPECT_EQ(textOf(panels.EscMenu->Self()), achievements);
    panels.EscMenu->Hide();
    // Runs once without a shop address and once with one. The expression *address reads the first
    // character, which is zero for an empty text, so the button is expected only in a demo that
    // has an address.
    for (const char* address : {"", "https://shop.example"})
    {
        game.Preferences.Set("demo.shop", address);
        panels.WinLoseDialog->ShowLoss();
        EXPECT_EQ(panels.WinLoseDialog->Self().FindNamed("Buy")->IsActive(), isDemo && *address);
        panels.WinLoseDialog->Hide();
    }
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

// Eight flavours and two parameterized tests make 16 tests. The last argument names each after its
// flavour, such as Switch; GoogleTest needs these names to be unique and free of special
// characters.
INSTANTIATE_TEST_SUITE_P(Flavours, FlavoursTest,
                         testing::Values(BuildFlavour::Steam, BuildFlavour::Itch, BuildFlavour::XboxOne,
                                         BuildFlavour::Switch, BuildFlavour::PS4, BuildFlavour::Demo,
                                         BuildFlavour::DevelopmentPreview, BuildFlavour::Editor),
                         [](const auto& flavour) { return std::string(EnumName(flavour.param)); });

TEST(Flavours, ConsolesKeepEverythingTogetherAndOfferNothingThatNeedsAMouse)
{
    FlavouredGame game(BuildFlavour::Switch);
    game.Title().OnPlaySingleplayerButtonClicked();
    const GameModeSelectScreen& modes = *game.Title().SingleplayerModeSelectScreen;
    EXPECT_EQ(modes.Self().AllBelow<GameModeCardButton>().size(), 3u) << "neither the level editor nor streams";

    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P2_FirstHumanEscaped);
    DataRepository::Instance()->SaveDataContainer();
    game.Frames(3);
    // The list must match exactly: progress goes into the one common file, and no separate record
    // may lie beside it.
    EXPECT_EQ(Files::List(game.Settings.Saves, "*.json"),
              std::vector<std::string>{game.Settings.Saves + "/saveData.json"});

    // The text cannot be parsed as JSON. The next start then has to begin at P0 although P2 had
    // been saved, and must name the damaged container.
    Files::WriteText(game.Settings.Saves + "/saveData.json", "{ damaged");
    FlavouredGame next(BuildFlavour::Switch, game.Settings.Saves);
    EXPECT_EQ(MetagameProgressManager::Instance()->GetProgress(), MetagameProgress::P0_None);
    EXPECT_EQ(DataRepository::Instance()->GetLoadedDataCorruptWithNoRecovery(), std::vector<std::string>{"SaveData"});
    // The damage is reported by the repository alone; it must not appear among the errors of the
    // game.
    EXPECT_EQ(next.Errors, std::vector<std::string>());
}

TEST(Flavours, TheDemoEndsWithALevelOfItsOwn)
{
    FlavouredGame game(BuildFlavour::Demo);
    SettingsMenu& settings = *GameUIRoot::Instance()->SettingsMenu;
    game.Title().OnOptionsButtonClicked();
    game.Frames(2);
    EXPECT_TRUE(settings.GetCurrentlySelectedTabButton());
    settings.Hide();
    game.Frames(12);

    game.BeginRun();
    std::vector<std::string> levels;
    // The body picks a level and the step of the loop then notes it, so Story6 itself is not in
    // the list. The third pick shows that the demo stays at its last level instead of moving on.
    for (GameDataManager::Instance()->SetCurrentLevelID("Story6"); levels.size() < 3;
         levels.push_back(GameDataManager::Instance()->GetCurrentLevelID()))
        LevelManager::Instance()->PickNextLevel();
    EXPECT_EQ(levels, (std::vector<std::string>{"Story7", "Story8_Demo", "Story8_Demo"}));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
