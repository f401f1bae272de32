#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/ChallengeRows.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/WorkshopOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/UpgradeConfigUIIcon.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

using Upgrades = std::vector<UpgradeTypeAndLevel>;

/// The whole game, with the list of the player's challenges open in the editor. The player has the levels "Pit" and
/// "Yard", with one enemy at each of two difficulties.
struct ChallengeEditorTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};

    ChallengeEditorTest()
    {
        setenv("XDG_CACHE_HOME", Game.Settings.Saves.c_str(), 1);
        LevelEditorLevelData level;
        level.DialogueTag = "Lava";
        for (DifficultyTier tier : {DifficultyTier::Bronze, DifficultyTier::Gold})
            level.DifficultyConfigurations.push_back({tier, {{EnemyType::Swordsman1, 2}, {EnemyType::Bowman1, 1}}});
        for (const char* path : {"Pit", "Yard"})
            LevelEditorDataManager::Instance()->SaveLevelData(path, level);
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        Screen().Show();
        Game.Frames(20);
    }
    ~ChallengeEditorTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static ChallengeConfigUI& Screen() { return *LevelEditorUI::Instance()->ChallengeConfigUI; }
    static LevelEditorChallengeData& Edited() { return *Screen().GetCurrentlyEditedChallenge(); }
    /// Returns the challenge as it is stored on disk.
    static LevelEditorChallengeData Stored(size_t number = 0)
    {
        return *ChallengeEditorDataManager::TryLoadChallengeEditorData()->Challenges.at(number);
    }
    void Write(std::string_view field, std::string_view text)
    {
        ASSERT_TRUE(Game.Choose(field));
        Game.Frames(2);
        Game.Get<Input>().Type(text);
        Game.Frames(3);
    }
    /// Checks all languages.
    void ExpectRoomForAllTexts(const Object& panel, const std::string& name)
    {
        for (const char* language : {"de", "zh-CN", "en"})
        {
            LocalizationManager::Instance()->SetCurrentLanguage(language);
            Game.Frames(20);
            Game.TakePicture(name + language);
            for (const Label* label : panel.AllBelow<Label>())
            {
                const Rect room = label->Frame()->Area(), taken = label->TextArea();
                EXPECT_TRUE(!label->CutsAWord() && taken.Width <= room.Width + 1 && taken.Height <= room.Height + 1)
                    << language << " " << label->Self().Path() << " has no room for '" << label->Text << "'";
            }
        }
    }
};

TEST_F(ChallengeEditorTest, WhatIsTypedIsKeptHoweverTheFieldIsLeft)
{
    EXPECT_EQ(ChallengeListItemDisplay::NameOf(Stored()), "<no name>");
    Write("My challenges/Title", "Trial");
    ASSERT_TRUE(Game.Choose("My challenges/New"));
    EXPECT_EQ(Stored(0).Title, "Trial");
    Write("My challenges/Title", "Second");
    const auto rows = Screen().ChallengeListContainer->AllBelow<ChallengeListItemDisplay>();
    ASSERT_EQ(rows.size(), 2u);
    Game.Tap(MenusApp::MiddleOf(rows[0]->Self())); // the press first applies the new title
    EXPECT_EQ(Edited().Title, "Trial");
    EXPECT_EQ(Stored(1).Title, "Second");
    EXPECT_EQ(rows[1]->Name->Text, "Second");
    Write("My challenges/Title", "Trial");
    Game.Strike(Key::Tab);
    Game.Get<Input>().Type("A text");
    Game.Frames(3);
    Screen().Hide();
    EXPECT_EQ(Stored(0).Description, "A text");
    EXPECT_EQ(Stored(0).SavedVersionNumber, 0) << "it is the same game";
}

TEST_F(ChallengeEditorTest, ADamagedLevelIsNotCalledMissing)
{
    Files::WriteText(LevelEditorFilesManager::Instance()->FullPathForLevel("Torn", true), "{");
    Screen().AddLevelFileEntry({"Torn"});
    const auto& row = *Screen().ChallengeLevelsContainer->FindBelow<LevelEditorChallengeLevelDisplay>();
    EXPECT_TRUE(row.LevelNotFoundMessage->Text.ends_with("Torn.json could not be loaded."));
}

TEST_F(ChallengeEditorTest, LevelsAreAddedMovedAndSet)
{
    for (const char* level : {"Pit", "Yard", "Gone"})
        Screen().AddLevelFileEntry({level});
    Game.Frames(3);
    ExpectRoomForAllTexts(Screen().Self(), "Levels");
    const auto row = [](size_t i)
    { return Screen().ChallengeLevelsContainer->AllBelow<LevelEditorChallengeLevelDisplay>()[i]; };
    EXPECT_FALSE(row(0)->MoveUpButton->IsActive());
    EXPECT_FALSE(row(2)->MoveDownButton->IsActive());
    EXPECT_TRUE(row(2)->LevelNotFoundBox->IsActive());
    EXPECT_TRUE(row(2)->LevelNotFoundMessage->Text.ends_with("LevelEditorLevels/Gone.json"));
    EXPECT_EQ(row(0)->DialogueTagLabel->Text, "Lava");

    // The commentators' topic for the level can be chosen. It is shown in the player's language.
    Game.Tap(MenusApp::MiddleOf(*row(0)->DialogueTagLabel->Self().Parent())), Game.Frames(20);
    Game.TakePicture("Tags");
    const auto tags = LevelEditorUI::Instance()->LevelTagSelector->Self().AllBelow<LevelTagButton>();
    ASSERT_FALSE(tags.empty());
    Game.Tap(MenusApp::MiddleOf(tags.front()->Self())), Game.Frames(20);
    EXPECT_FALSE(LevelEditorUI::Instance()->LevelTagSelector->IsOpen());
    EXPECT_EQ(Stored().LevelsAndDifficulties.at(0).DialogueTagOverride, "Swords");
    EXPECT_EQ(row(0)->DialogueTagLabel->Text, "Swords");
    EXPECT_NE(row(0)->EnemiesListLabel->Text, "");

    int version = Stored().SavedVersionNumber;
    const auto press = [&](const Object& element) { Game.Tap(MenusApp::MiddleOf(element)), Game.Frames(2); };
    press(*row(0)->MoveDownButton);
    EXPECT_EQ(Stored().LevelsAndDifficulties.at(0).LevelPath, "Yard");
    press(row(0)->DifficultiesDropdown->Self());
    Game.TakePicture("Difficulties");
    Game.Frames(20);
    press(*row(0)->DifficultiesDropdown->Self().FindNamed("Dropdown List")->AllBelow<Toggle>()[1]->Self().Parent());
    row(0)->DifficultiesDropdown->SetValue(1);
    row(0)->OnSelectedDiffiultyChanged(); // the same value again
    EXPECT_EQ(Stored().LevelsAndDifficulties.at(0).DifficultyIndex, 1);
    EXPECT_EQ(Stored().SavedVersionNumber, version += 2);
    Screen().ShowGameModifierDisplay();
    Game.Frames(20);
    EXPECT_EQ(Edited().NumMindTransfers, 5);
    EXPECT_EQ(Stored().SavedVersionNumber, version);
    press(Screen().GameModifierMindTransferToggle->Self());
    ExpectRoomForAllTexts(*Screen().GameModifierSelectionScreen, "Rules");
    EXPECT_EQ(Stored().GameplayModifiers, (std::vector{GameplayModifierType::TransferConsciousnessToKiller}));
    EXPECT_EQ(Stored().SavedVersionNumber, version + 1);
    ASSERT_TRUE(Game.Choose("Modifiers/Close"));
    Screen().RemoveItemAtIndex(7); // an invalid index changes nothing
    EXPECT_EQ(Stored().LevelsAndDifficulties.size(), 3u);
}

TEST_F(ChallengeEditorTest, ADifficultyThatIsGoneIsNotReplacedUnasked)
{
    Screen().AddLevelFileEntry({"Pit"});
    Edited().LevelsAndDifficulties[0].DifficultyIndex = 5;
    Screen().LoadLatestOrCreateChallenge();
    EXPECT_EQ(Edited().LevelsAndDifficulties[0].DifficultyIndex, 5);
    Dropdown& difficulty = *Screen().ChallengeLevelsContainer->FindBelow<Dropdown>();
    EXPECT_EQ(difficulty.Caption->Text, "");
    difficulty.SetValue(1);
    EXPECT_EQ(Stored().LevelsAndDifficulties[0].DifficultyIndex, 1);
}

TEST_F(ChallengeEditorTest, WhatIsAddedIsSeen)
{
    for (int i = 0; i < 14; ++i)
        ASSERT_TRUE(Game.Choose("My challenges/New")), Game.Frames(2);
    for (int i = 0; i < 6; ++i)
        Screen().AddLevelFileEntry({i % 2 ? "Pit" : "Yard"}), Game.Frames(2);
    Write("My challenges/Title", "Sixty letters are what a title has room for, with all of them");
    Write("My challenges/Description",
          "Nobody has come back from here. Those who did had forgotten why they went. Take a "
          "hammer, a friend and enough oil, and whatever you do, do not look into the "
          "furnace while it is looking at you. It remembers faces, and yours.");
    Screen().ShowGameModifierDisplay(), Screen().OnCloseGameModifierDialogClicked();
    Game.Frames(20);
    Game.TakePicture("Full");
    for (const Object* list : {&*Screen().ChallengeListContainer, &*Screen().ChallengeLevelsContainer})
    {
        const Rect seen = list->Parent()->Find<Rectangle>()->Area();
        const float middle = MenusApp::MiddleOf(list->Child(list->ChildCount() - 1)).Y;
        const float centre = MenusApp::MiddleOf(*list->Parent()).Y;
        EXPECT_LT(std::abs(middle - centre), seen.Height / 2) << list->Path();
    }
}

TEST_F(ChallengeEditorTest, ItsUpgradesAreSetByTheTree)
{
    const UpgradeManager& shop = *UpgradeManager::Instance();
    ASSERT_TRUE(Game.Choose("My challenges/Upgrades"));
    ExpectRoomForAllTexts(GameUIRoot::Instance()->UpgradeUI->Self(), "Upgrades");
    const auto click = [&](UpgradeType type, int level, int button = 0)
    {
        for (UpgradeUIIcon* icon : GameUIRoot::Instance()->UpgradeUI->GetIcons())
            if (&icon->GetDescription() == shop.GetUpgrade(type, level))
            {
                Game.Click(MenusApp::MiddleOf(icon->Self()), button), Game.Frames(3);
                return icon;
            }
        throw std::runtime_error("There is no such upgrade");
    };
    int version = Stored().SavedVersionNumber;
    const auto expect = [&](const Upgrades& given, const Upgrades& taken, const Upgrades& disabled)
    {
        EXPECT_EQ(Stored().AdditionalStartUpgrades, given);
        EXPECT_EQ(Stored().RemovedFromStartUpgrades, taken);
        EXPECT_EQ(Stored().DisabledUpgrades, disabled);
        EXPECT_EQ(Stored().SavedVersionNumber, ++version);
    };
    using enum UpgradeType;
    // An upgrade that everybody has is removed, returned, and removed again. The list contains it only once.
    EXPECT_FALSE(click(SwordUnlock, 1)->GetAlreadyUnlocked({}));
    expect({}, {{SwordUnlock, 1}}, {});
    EXPECT_TRUE(click(SwordUnlock, 1)->GetAlreadyUnlocked({}));
    expect({{SwordUnlock, 1}}, {{SwordUnlock, 1}}, {});
    click(SwordUnlock, 1);
    expect({}, {{SwordUnlock, 1}}, {});
    // A higher level of an upgrade is given to the player, and replaces the lower one.
    click(BlockSwords, 2);
    expect({{BlockSwords, 2}}, {{SwordUnlock, 1}}, {});
    click(Hammer, 3);
    version = Stored().SavedVersionNumber;
    EXPECT_TRUE(click(Hammer, 2)->GetAlreadyUnlocked({}));
    expect({{BlockSwords, 2}, {Hammer, 2}}, {{SwordUnlock, 1}}, {});
    // Counting must not change the upgrade's definition, or the game could not find the count again.
    const int most = shop.GetUpgrade(Clone, 1)->GetMaxRepetitions();
    for (int count = 1; count <= most; ++count)
        EXPECT_EQ(click(Clone, 1)->GetUpgradeMaxRepetitions({}), std::to_string(count) + "/" + std::to_string(most));
    EXPECT_EQ(Stored().AdditionalStartUpgrades.back(), (UpgradeTypeAndLevel{Clone, most}));
    GameUIRoot::Instance()->UpgradeUI->Show({.ChallengeUpgradeConfigMode = true});
    Game.Frames(20);
    click(Clone, 1);
    EXPECT_EQ(shop.GetUpgrade(Clone, 1)->Level, 1);
    version = Stored().SavedVersionNumber - 1;
    expect({{BlockSwords, 2}, {Hammer, 2}}, {{SwordUnlock, 1}}, {});
    // Disabling an upgrade also disables those that require it.
    const UpgradeUIIcon& needing = *click(FireHammer, 1, 1);
    version = Stored().SavedVersionNumber;
    click(FireHammer, 1, 1);
    EXPECT_FALSE(needing.GetIsDisabledForChallenge());
    version = Stored().SavedVersionNumber;
    click(Hammer, 1, 1);
    EXPECT_TRUE(needing.GetIsDisabledForChallenge());
    Game.TakePicture("UpgradesSet");
    version = Stored().SavedVersionNumber;
    click(Hammer, 1, 2);
    EXPECT_EQ(Stored().SavedVersionNumber, version) << "the middle button changes nothing";
    Game.Strike(Key::Escape);
    EXPECT_FALSE(GameUIRoot::Instance()->UpgradeUI->IsOpen());
    EXPECT_TRUE(Screen().IsOpen()) << "one step back";
}

TEST_F(ChallengeEditorTest, WhatIsBeatenCanBePublished)
{
    WorkshopOfTest& workshop = WorkshopOfTest::Open();
    WorkshopLevelManager::Instance()->WorkshopSiteAddress = "https://workshop.example";
    Write("My challenges/Title", "Trial");
    Write("My challenges/Description", "Short and deep.");
    Screen().AddLevelFileEntry({.PathUnderLevelsFolder = "Pit"});
    EXPECT_FALSE(Screen().PublishToWorkshopButton->IsActive());
    Edited().SetBeaten();
    Screen().SaveChallengeData();
    Game.Frames(3);
    ASSERT_TRUE(Game.Choose("My challenges/Publish"));
    EXPECT_EQ(workshop.Published.Title, "Trial");
    EXPECT_FALSE(Screen().PublishToWorkshopButton->IsActive());

    ASSERT_TRUE(Game.Choose("My challenges/New"));
    workshop.WhenPublished(4711);
    EXPECT_EQ(Stored(0).WorkshopUploadID, 4711u);
    EXPECT_EQ(Stored(1).WorkshopUploadID, 0u);
    Screen().PopulateWithChallenge(ChallengeEditorDataManager::Instance()->GetChallenges()[0]);
    Game.Frames(3);
    ASSERT_TRUE(Game.Choose("My challenges/Publish"));
    EXPECT_EQ(workshop.Published.WorkshopUploadID, 4711u);
    workshop.WhenPublished(4711);
    ExpectRoomForAllTexts(Screen().Self(), "Published");
    ASSERT_TRUE(Game.Choose("My challenges/Withdraw"));
    LevelEditorUI::Instance()->DeleteConfirmationDialog->OnYesDeleteClicked();
    EXPECT_EQ(workshop.Removed, 4711u);
    EXPECT_EQ(Stored(0).WorkshopUploadID, 0u);
}

TEST_F(ChallengeEditorTest, OnlyWhatCanBePlayedIsTriedOut)
{
    Screen().AddLevelFileEntry({"Pit"});
    Game.Frames(3);
    ASSERT_TRUE(Game.Choose("My challenges/Playtest"));
    EXPECT_EQ(Screen().ChallengeExportErrorText->Text, "Your challenge needs a title!");
    Game.TakePicture("Error");
    Write("My challenges/Title", "Trial");
    Write("My challenges/Description", "One of them");
    ASSERT_TRUE(Game.Choose("My challenges/Playtest"));
    ASSERT_TRUE(Game.RunUntil([] { return GameFlowManager::Instance() && GameModeManager::IsWorkshopChallenge(); }));
    EXPECT_EQ(ChallengeManager::Instance()->GetCurrentChallengeID(), "ChallengeEditorPlaytest");
}
} // namespace

} // namespace tarnwick
