#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelManager.h"
#include "flow/TimeAttackManager.h"
#include "flow/achievements/GameplayAchievement.h"
#include "flow/records/GameDataManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/PlayChallenge.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeCompleteScreen.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/title/TitleScreenUI.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

ChallengeManager& challenges() { return *ChallengeManager::Instance(); }

struct ChallengeRunTest : testing::Test
{
    Gameplay Game;

    /// Creates "Trial", the only challenge, with two levels of its own and one of another challenge.
    void begin(ChallengeDefinition rules)
    {
        rules.ChallengeID = "Trial";
        challenges().Challenges = {rules};
        UseLevelList({"TrialOne|Bronze|Posts|Swordsman1|1", "TrialTwo|Bronze|Posts|Swordsman1|1",
                      "Other|Bronze|Posts|Swordsman1|1"});
        challenges().StartChallenge(rules, false);
        Game.WaitForControl();
    }
    static const ChallengeCompleteScreen& screen() { return *GameUIRoot::Instance()->ChallengeCompleteScreen; }
    static int levelsWon() { return LevelManager::Instance()->GetNumberOfLevelsWon(); }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(ChallengeRunTest, ItsLastLevelWinsAChallengeWithLevelsOfItsOwn)
{
    begin({});
    UpgradeManager::Instance()->GetUpgrade(UpgradeType::Dash, 1)->RequiredChallengeID = "Trial";
    EXPECT_EQ(challenges().GetCurrentChallengeNumLevelsToBeat(), 2);
    Game.PlayLevel();
    EXPECT_FALSE(screen().IsOpen());
    EXPECT_TRUE(challenges().IsOnLastLevelOfChallenge());
    Game.RideUp(), Game.Win();
    EXPECT_TRUE(screen().IsOpen() && screen().ButtonDisplayOnlyMainMenu->IsActive());
    EXPECT_TRUE(screen().RewardLabel->Self().IsActive());
    EXPECT_EQ(screen().RewardLabel->Text, "New upgrade: Dash");
    EXPECT_EQ(levelsWon(), 0) << "the next run begins anew";

    Game.LeaveForTitleScreen();
    EXPECT_FALSE(challenges().HasActiveChallenge());
    EXPECT_TRUE(challenges().HasCompletedChallenge("Trial"));
    EXPECT_FALSE(challenges().HasCompletedChallenge("Other"));
}

TEST_F(ChallengeRunTest, AnEndlessOneGoesOnBeyondItsGoalAndIsNotWonAgain)
{
    const ChallengeDefinition rules{.UseEndlessLevels = true, .VictoryOnWinningNumLevels = 1};
    begin(rules);
    Game.RideUp(), Game.Win();
    ASSERT_TRUE(screen().IsOpen());
    EXPECT_TRUE(screen().ButtonDisplayBoth->IsActive());
    GameUIRoot::Instance()->ChallengeCompleteScreen->OnContinuePlayingClicked();
    Game.RideDown(), Game.RideUp(), Game.Win();
    EXPECT_FALSE(screen().IsOpen());

    Game.LeaveForTitleScreen();
    begin(rules);
    EXPECT_EQ(levelsWon(), 2) << "a run that was left goes on";
    Game.RideUp(), Game.Win();
    EXPECT_FALSE(screen().IsOpen());
}

TEST_F(ChallengeRunTest, ItsRulesAreInForceFromTheFirstLevelOn)
{
    begin({.AdditionalStartUpgrades = {{UpgradeType::Hammer, 2}},
           .GameplayModifiers = {GameplayModifierType::EnemiesHaveArmor, GameplayModifierType::SwordIsGreatsword,
                                 GameplayModifierType::TimeAttack, GameplayModifierType::TransferConsciousnessToKiller},
           .NumMindTransfers = 3});
    EXPECT_EQ(UpgradeManager::Instance()->GetPlayerUpgradeLevel(UpgradeType::Hammer), 2);
    EXPECT_EQ(GameDataManager::Instance()->GetNumConsciousnessTransfersLeft(), 3);
    EXPECT_TRUE(GameModeManager::UsesMultiplayerSpeedMultiplier());
    ASSERT_TRUE(TimeAttackManager::Instance());
    Game.RideUp();
    const int left = TimeAttackManager::Instance()->GetTimeLeft();
    Game.RunFor(2);
    EXPECT_LT(TimeAttackManager::Instance()->GetTimeLeft(), left);
    EXPECT_TRUE(Game.Player().GetArmorPieces().empty());
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        EXPECT_FALSE(dynamic_cast<FirstPersonMover&>(*enemy).GetArmorPieces().empty());
}

TEST_F(ChallengeRunTest, ItsPrizeCanBeBoughtAtOnce)
{
    challenges().StartChallenge(*challenges().GetChallengeDefinition("SwordOnly"), false);
    Game.WaitForControl();
    UpgradeManager& shop = *UpgradeManager::Instance();
    const UpgradeDescription& prize = *Found(shop.GetUpgradeUnlockedByChallenge("SwordOnly"));
    GameDataManager::Instance()->SetUpgradeLevel(prize.Requirement->UpgradeType, prize.Requirement->Level);
    shop.SetAvailableSkillPoints(9);
    EXPECT_FALSE(shop.CanUpgrade(prize));
    challenges().MarkChallengeComplete();
    EXPECT_TRUE(shop.CanUpgrade(prize));
}

TEST(CoopChallenges, EachGivesThePlayerALookOfItsOwn)
{
    GameApp app;
    std::set<std::string> looks;
    for (const ChallengeDefinition& challenge : challenges().CoopChallenges)
    {
        const GameplayAchievement* achievement =
            GameplayAchievementManager::Instance()->GetCompleteChallengeAchievement(challenge.ChallengeID);
        ASSERT_TRUE(achievement) << challenge.ChallengeID;
        const CharacterModelCustomizationEntry* look =
            MultiplayerCharacterCustomizationManager::Instance()->GetCharacterModelUnlockedByAchievement(
                achievement->AchievementID);
        ASSERT_TRUE(look) << challenge.ChallengeID;
        EXPECT_TRUE(look->IsLockedByAchievement());
        looks.insert(look->Name);
    }
    EXPECT_EQ(looks.size(), challenges().CoopChallenges.size());
}

TEST_F(ChallengeRunTest, LeavingGivesNoTimeBack)
{
    const ChallengeDefinition rules{.GameplayModifiers = {GameplayModifierType::TimeAttack}};
    begin(rules);
    Game.RideUp();
    Game.RunFor(4);
    Game.Win(), Game.RideDown();
    const int left = TimeAttackManager::Instance()->GetTimeLeft();
    for (const int before : {0, 3}) // between two levels, and in the middle of one
    {
        if (before > 0)
            Game.RideUp(), Game.RunFor(before);
        Game.LeaveForTitleScreen();
        begin(rules);
        EXPECT_NEAR(TimeAttackManager::Instance()->GetTimeLeft(), left - before, 1);
    }
    const int now = TimeAttackManager::Instance()->GetTimeLeft();
    Game.RideUp();
    EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, {0, 0, 30}, {}); // so that one is left
    CharacterTracker::Instance()->GetEnemyCharacters().front()->Kill(nullptr, DamageSourceType::Sword, 1);
    Game.RunFor(0.5);
    EXPECT_FALSE(GameFlowManager::Instance()->HasWonRound());
    EXPECT_GT(TimeAttackManager::Instance()->GetTimeLeft(), now);
    Game.LeaveForTitleScreen();
    begin(rules);
    EXPECT_LE(TimeAttackManager::Instance()->GetTimeLeft(), now) << "the level begins again with all its enemies";
}

TEST_F(ChallengeRunTest, TheClockBeginsAnewWithTheNextTry)
{
    begin({.GameplayModifiers = {GameplayModifierType::TimeAttack}});
    const int start = TimeAttackManager::Instance()->GetTimeLeft();
    Game.RideUp();
    Game.RunFor(2);
    EXPECT_LT(TimeAttackManager::Instance()->GetTimeLeft(), start);
    Game.KillPlayer();
    Game.RunFor(3);
    GameUIRoot::Instance()->WinLoseDialog->OnRestartButtonClicked();
    Game.RunFor(1);
    Game.WaitForControl();
    EXPECT_EQ(TimeAttackManager::Instance()->GetTimeLeft(), start);
    Game.RideUp(), Game.Win();
}

TEST(ChallengeRules, WhoeverNeedsADisabledUpgradeIsDisabledToo)
{
    GameApp app;
    const auto isDisabled = [](UpgradeTypeAndLevel upgrade)
    { return challenges().IsUpgradeDisabledForChallenge(upgrade); };
    EXPECT_FALSE(isDisabled({UpgradeType::Hammer}));
    PlayChallenge({.DisabledUpgrades = {{UpgradeType::Hammer, 2}, {UpgradeType::KickUnlock}, {UpgradeType::Clone, 5}},
                   .RemovedFromStartUpgrades = {{UpgradeType::BlockSwords}},
                   .AdditionalStartUpgrades = {{UpgradeType::Clone, 3}, {UpgradeType::Dash}},
                   .RandomStartUpgrade = {{UpgradeType::Jetpack}, {UpgradeType::BowUnlock}}});
    EXPECT_FALSE(isDisabled({UpgradeType::Hammer}));
    EXPECT_TRUE(isDisabled({UpgradeType::Hammer, 3}) && isDisabled({UpgradeType::FireHammer}));
    EXPECT_TRUE(isDisabled({UpgradeType::ShieldBash})) << "by its second requirement";
    EXPECT_TRUE(isDisabled({UpgradeType::Clone})) << "one that can be repeated has but one level";
    EXPECT_EQ(challenges().GetChallengeStartClones(), 3);

    std::set<UpgradeType> drawn;
    for (int i = 0; i < 50; ++i)
    {
        const UpgradeLevels start = UpgradeManager::Instance()->CreateDefaultPlayerUpgrades();
        EXPECT_TRUE(start.contains(UpgradeType::SwordUnlock) && start.contains(UpgradeType::Dash));
        EXPECT_FALSE(start.contains(UpgradeType::BlockSwords));
        ASSERT_NE(start.contains(UpgradeType::Jetpack), start.contains(UpgradeType::BowUnlock));
        drawn.insert(start.contains(UpgradeType::Jetpack) ? UpgradeType::Jetpack : UpgradeType::BowUnlock);
    }
    EXPECT_EQ(drawn.size(), 2u);
}

TEST(ChallengeRules, NoGoalIsNoVictory)
{
    GameApp app;
    app.SetMode(GameMode::Challenge);
    PlayChallenge({.UseEndlessLevels = true});
    EndlessModeManager::Instance()->TierDescriptions.clear(); // so the run has no tier
    EXPECT_FALSE(challenges().HasJustCompletedChallenge());
    app.Errors.clear();
}

/// Tests the menu with each input device.
struct ChallengeMenuTest : testing::TestWithParam<Hand>
{
};

TEST_P(ChallengeMenuTest, EachCardStartsItsChallenge)
{
    MenusApp game(GetParam());
    ASSERT_TRUE(game.Choose("Front/Play"));
    ASSERT_TRUE(game.Choose("Singleplayer/Challenges"));
    ASSERT_TRUE(game.Choose("ChallengeSelectionUI/Back"));
    EXPECT_TRUE(game.Shows("Singleplayer/Box"));
    ASSERT_TRUE(game.Choose("Singleplayer/Challenges"));
    const auto& cards = MenusApp::Root().TitleScreenUI->ChallengeSeclectionUI->DisplayHolder->Children();
    ASSERT_EQ(cards.size(), challenges().Challenges.size());
    cards.back()->Name = "Last";
    ASSERT_TRUE(game.Choose("ChallengeSelectionUI/Last"));
    EXPECT_EQ(challenges().GetCurrentChallengeIDOrEmpty(), challenges().Challenges.back().ChallengeID);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(ChallengeMenu, ArrowKeysFindTheFirstCard)
{
    MenusApp game;
    ASSERT_TRUE(game.Choose("Front/Play") && game.Choose("Singleplayer/Challenges"));
    game.Strike(Key::Right), game.Strike(Key::Return);
    EXPECT_EQ(challenges().GetCurrentChallengeIDOrEmpty(), challenges().Challenges[1].ChallengeID);
}

INSTANTIATE_TEST_SUITE_P(Hands, ChallengeMenuTest, testing::Values(Hand::Finger, Hand::Mouse, Hand::Pad));
} // namespace

} // namespace tarnwick
