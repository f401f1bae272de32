/*
 * Sets up a TestApp with the managers that the records depend on, but loads no scene. SetUp()
 * registers the game once and calls start(), which a test may call again to play a restart. App,
 * and with it the save folder, outlives such a restart, while pointers to managers do not. At the
 * end TearDown() fails the test if the app holds any errors.
 */
#pragma once
#include "ai/CharacterTracker.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "flow/CloneManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "game/Game.h"
#include "match/EmoteManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/PlayChallenge.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// A game with its records, but nothing to play.
struct RecordsTest : testing::Test
{
    /// The tests start the managers themselves.
    struct IdleFlow : GameFlowManager
    {
        void OnStarted() override {}
    };

    TestApp App;
    Object* Managers = nullptr;
    GameFlowManager* Game = nullptr;
    /// How often a run was reset to its beginning since the program started.
    int Resets = 0;

    void SetUp() override
    {
        AddGame(App);
        start();
    }
    /// Creates the managers as a new start of the program does.
    void start()
    {
        // The old managers go at once, before any new one is added, so that the two sets never
        // exist side by side.
        if (Managers)
            Managers->DestroyNow();
        Managers = &App.World.Create("Managers");
        Resets = 0;
        // The event manager comes first and gets its listener right away, so that resets caused
        // while the other managers start are counted too.
        Managers->Add<GlobalEventManager>().AddEventListener(GlobalEvents::UpgradesReset,
                                                             Callback<>([this] { ++Resets; }));
        Managers->Add<DataRepository>();
        Managers->Add<LocalizationManager>().SupportedLanguages = {{.LanguageCode = "en"}};
        Game = &Managers->Add<IdleFlow>();
        Managers->Add<LevelManager>();
        Managers->Add<CharacterTracker>();
        Managers->Add<ChallengeManager>().Challenges = {{.ChallengeID = "First"},
                                                        {.ChallengeID = "Second", .UseEndlessLevels = true}};
        Managers->Add<WorkshopLevelManager>();
        Managers->Add<EndlessModeManager>().TierDescriptions = {{.Tier = DifficultyTier::Bronze, .NumRounds = 15},
                                                                {.Tier = DifficultyTier::Gold, .NumRounds = -1}};
        Managers->Add<CloneManager>();
        Managers->Add<WorkshopChallengeManager>();
        auto& humans = Managers->Add<HumanFactsManager>();
        // One human and an age range of a single year leave nothing to chance, so tests can expect
        // Ada, aged 36.
        humans.SpreadsheetPathUnderAssets = "humans/OnlyAda";
        humans.AgeRange = {36, 36};
        // Makes the colour indices 0 to 2 valid; a saved human in the tests uses 2.
        humans.FavouriteColors.resize(3);
        humans.Initialize();
        // These are the upgrades a fresh run owns, and they turn up in the saved records of
        // escaped humans.
        Managers->Add<UpgradeManager>().PlayerStartUpgrades = {{UpgradeType::SwordUnlock}, {UpgradeType::Armor}};
        Managers->Add<ArmorManager>().ArmorTemplates = {
            App.Resources.Template("upgrades/Armour")->FindNamed("Head_Helmet")};
        Managers->Add<EmoteManager>();
        Managers->Add<SpeechAudioManager>();
        Managers->Add<SettingsManager>().Initialize();
    }
    // The name "MetagameData" becomes MetagameData.json in the save folder of the app.
    std::string file(const std::string& name) const { return App.Settings.Saves + "/" + name + ".json"; }
    std::string textOf(const std::string& name) const { return Files::ReadText(file(name)); }
    // A test that provokes an error on purpose has to take it out of App.Errors before it ends.
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};

} // namespace tarnwick
