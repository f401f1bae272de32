#pragma once
#include "ai/Humans.h"
#include "core/CoreTypes.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/persistence/GameDataManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/PlaytestLevels.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "flow/EndlessTiers.h"
#include "flow/GameModeManager.h"
#include "flow/SpareClones.h"
#include "upgrades/ArmorFitter.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// Answers for all managers that the records of runs ask.
class FakeGame : public Singleton<FakeGame, RunningGame, PlayedLevel, Challenges, PlaytestLevels, EndlessTiers,
                                  SpareClones, UpgradeDefinitions, ArmorFitter, Humans>
{
public:
    GameMode Mode = GameMode::None;
    std::string Level;
    LevelTags Tag = LevelTags::None;
    MetagameProgress Trigger = MetagameProgress::P0_None;
    bool IsEndless = false, TransfersToKiller = false;
    int Resets = 0;

    GameMode CurrentGameMode() const override { return Mode; }
    void ResetGameDataToStart() override { ++Resets; }
    std::optional<std::string> LastSpawnedLevelID() const override { return Level; }
    std::string GetCurrentTemplateName() const override { return "Arena"; }
    MetagameProgress GetCurrentProgressTrigger() const override { return Trigger; }
    bool LastSpawnedLevelHasTag(LevelTags tag) const override { return tag == Tag; }
    bool IsChallengeEndless(const std::string&) const override { return IsEndless; }
    bool IsCurrentChallengeEndless() const override { return IsEndless; }
    bool CurrentChallengeTransfersConsciousnessToKiller() const override { return TransfersToKiller; }
    int GetNumStartMindTransfersForCurrentChallenge() const override { return 7; }
    DifficultyTier GetPlaytestDifficultyTier() const override { return DifficultyTier::Gold; }
    int GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier tier) const override
    {
        return 5 * static_cast<int>(tier);
    }
    int GetNumStartingClones() const override { return 3; }
    UpgradeLevels CreateDefaultPlayerUpgrades() const override
    {
        return {{UpgradeType::SwordUnlock, 1}, {UpgradeType::Armor, 1}};
    }
    void AddStartUpgradesIfMissing(UpgradeLevels& upgrades) const override
    {
        upgrades.insert({UpgradeType::SwordUnlock, 1});
    }
    void AddArmorToPlayerData() override
    {
        GameDataManager::Instance()->GetPlayerArmorList().push_back(MechBodyPartType::Head);
    }
    HumanFactSet GetRandomFactSet() const override { return {"Ada", "Byron", "Smith", true, 36, 2}; }
};

/// A game with its records, without anything to play.
struct RecordsTest : testing::Test
{
    TestApp App;
    Object* Managers = nullptr;
    FakeGame* Game = nullptr;

    void SetUp() override
    {
        AddCoreTypes(App.Types);
        start();
    }
    /// As a new start of the program finds it.
    void start()
    {
        if (Managers)
            Managers->DestroyNow();
        Managers = &App.World.Create("Managers");
        Managers->Add<GlobalEventManager>();
        Managers->Add<DataRepository>();
        Managers->Add<LocalizationManager>().SupportedLanguages = {{.LanguageCode = "en"}};
        Game = &Managers->Add<FakeGame>();
        Managers->Add<SettingsManager>().Initialize();
    }
    std::string file(const std::string& name) const { return App.Settings.Saves + "/" + name + ".json"; }
    std::string textOf(const std::string& name) const { return Files::ReadText(file(name)); }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};

} // namespace tarnwick
