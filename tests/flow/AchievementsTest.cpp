#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "combat/AutomatedLaserManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/WorldQueries.h"
#include "engine/base/Files.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelManager.h"
#include "flow/TimeAttackManager.h"
#include "flow/achievements/AchievementKinds.h"
#include "flow/records/GameDataManager.h"
#include "match/EmoteManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/SparringFloor.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/TimeAttackUI.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct AchievementsTest : testing::Test
{
    SparringFloor Floor;
    GameplayAchievementManager& Achievements = *GameplayAchievementManager::Instance();

    void kill(DamageSourceType weapon)
    {
        FirstPersonMover& enemy = Floor.Spawn(EnemyType::Swordsman1, {0, 0, 12});
        Floor.Frames(5);
        enemy.Kill(Floor.Player.Get(), weapon, ++_attack);
        Floor.Frames(5);
    }
    void TearDown() override { EXPECT_EQ(Floor.Errors, std::vector<std::string>()); }

private:
    int _attack = 1000;
};
} // namespace

TEST_F(AchievementsTest, CountWhatTheyAskForUntilTheyAreDone)
{
    GameplayAchievement& swords = *Achievements.GetAchievement("Swords100");
    kill(DamageSourceType::Hammer);
    EXPECT_EQ(Achievements.GetProgress("Swords100"), 0);
    kill(DamageSourceType::Sword);
    EXPECT_EQ(Achievements.GetProgress("Swords100"), 1);

    Achievements.SetAchievementProgress(swords, 99, true);
    EXPECT_FALSE(Achievements.HasUnlockedAchievement("Swords100"));
    kill(DamageSourceType::Sword);
    EXPECT_TRUE(swords.IsComplete());
    EXPECT_TRUE(Achievements.IsAchievementNew("Swords100"));
    kill(DamageSourceType::Sword);
    EXPECT_EQ(Achievements.GetProgress("Swords100"), 100);
    const std::string saved = Files::ReadText(Floor.Settings.Saves + "/GameplayAchievementsData.json");
    EXPECT_NE(saved.find(R"("Swords100":100)"), std::string::npos) << saved;
}

TEST_F(AchievementsTest, AnEnemyOnTheFloorIsNotHighInTheAir)
{
    const GameplayAchievement& lesson = *Achievements.GetAchievement("MidAir");
    const auto killFromAbove = [&](float height)
    {
        Floor.Player->TriggerJump({0, 18, 0});
        ASSERT_TRUE(Floor.RunUntil([&] { return Floor.Player->IsJumping(); }));
        FirstPersonMover& enemy = Floor.Spawn(EnemyType::Swordsman1, {0, 0, 12});
        Floor.Frames(5);
        Floor.Player->Self().SetPosition({0, 10, 0});
        // The feet of a robot on the floor are often a little too low.
        enemy.Self().SetPosition({0, height, 12});
        enemy.Kill(Floor.Player.Get(), DamageSourceType::Sword, 1);
        Floor.Frames(5);
    };
    killFromAbove(-0.02f);
    EXPECT_FALSE(lesson.IsComplete());
    Floor.RunFor(3);
    killFromAbove(10);
    EXPECT_TRUE(lesson.IsComplete());
}

TEST_F(AchievementsTest, UpgradesCountByTheBestRun)
{
    GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
    UpgradeManager& shop = *UpgradeManager::Instance();
    const GameplayAchievement& equipped = *Achievements.GetAchievement("EveryUpgrade");
    // In addition to the two that everybody starts with.
    const auto buy = [&](int number)
    {
        shop.ResetPlayerUpgrades(0);
        for (UpgradeDescription* one : shop.UpgradeDescriptions)
            if (number > 0 && !one->IsRepeatable && !shop.IsUnlocked(*one))
            {
                GameDataManager::Instance()->SetUpgradeLevel(one->UpgradeType, one->Level);
                --number;
            }
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::UpgradeCompleted, shop.GetUpgrade(UpgradeType::Dash, 1));
    };
    buy(equipped.TargetProgress - 3);
    buy(1);
    EXPECT_EQ(Achievements.GetProgress("EveryUpgrade"), equipped.TargetProgress - 1);
    buy(equipped.TargetProgress - 2);
    EXPECT_TRUE(equipped.IsComplete());
}

TEST_F(AchievementsTest, UnlockEmotes)
{
    const EmoteDefinition& flex = *EmoteManager::Instance()->GetEmoteByID("Flex");
    EXPECT_TRUE(flex.IsLocked());
    Achievements.SetAchievementProgress(*Achievements.GetAchievement("Tier_Gold"), 1, false);
    EXPECT_FALSE(flex.IsLocked());
    EXPECT_NE(Achievements.GetAchievement("Tier_Gold")->GetRewardText(), "");
}

// Each achievement names the level in progress when the story gets that far: the last one of the chapter before.
TEST_F(AchievementsTest, OfTheStoryCanBeReached)
{
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    GameDataManager& run = *GameDataManager::Instance();
    LevelManager& levels = *LevelManager::Instance();
    int count = 0;
    for (const auto* one : App::Current().World.All<BeatStoryChaperOnDifficultyAchievement>(Look::Everywhere))
    {
        ++count;
        run.SetCurrentLevelID(one->LevelIDForLastMeasurement);
        ASSERT_TRUE(levels.GetCurrentLevelDescription()) << one->AchievementID;
        levels.PickNextLevel();
        if (run.GetCurrentLevelID() != one->LevelIDForLastMeasurement) // unless it is the last level
            EXPECT_EQ(levels.GetCurrentLevelDescription()->FirstLevelIfProgressReached, one->TriggerForMetagameProgress)
                << one->AchievementID;
        else
            EXPECT_EQ(one->TriggerForMetagameProgress, MetagameProgress::P12_DefeatedStoryMode);
    }
    EXPECT_GT(count, 0);
}

TEST(TimeAttackTest, TheClockRunsFromTheArrivalAndEnemiesGiveTime)
{
    MenusApp game;
    game.BeginRun();
    TimeAttackManager& clock =
        *TheSession().Instantiate(EntityTemplateTable::TimeAttackManager).Find<TimeAttackManager>();
    clock.TimeAddedPerEnemyKillSingleplayer = 20;
    const int start = static_cast<int>(clock.StartTime);
    game.RunFor(2);
    EXPECT_EQ(clock.GetTimeLeft(), start); // the clock has not started yet
    EXPECT_TRUE(game.Root().TimeAttackUI->Self().IsActive());
    FirstPersonMover& player = *Found(CharacterTracker::Instance()->GetPlayerRobot());
    const auto spawn = [&](float aside)
    {
        const Vector3 beside = player.Position() + Vector3(aside, 0, 0);
        const Found<Object> enemy(EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, beside, {}));
        return enemy->Find<FirstPersonMover>();
    };
    FirstPersonMover& first = *spawn(-4);
    spawn(4)->MakeImmuneToDamage();
    player.MakeImmuneToDamage();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::ArenaLiftArrivedAtArena);
    GameFlowManager::Instance()->StartCombat();
    int deaths = 0; // the level's own enemies could run into its hazards
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CharacterKilled,
                                                     Callback<Character*>([&](Character*) { ++deaths; }));
    game.RunFor(10.5);
    EXPECT_EQ(clock.GetTimeLeft(), start - 10 + 20 * deaths);
    first.Kill(&player, DamageSourceType::Sword, 1);
    game.Frames();
    EXPECT_GT(deaths, 0);
    EXPECT_EQ(clock.GetTimeLeft(), start - 10 + 20 * deaths);
    EXPECT_FALSE(clock.AutoLaserTrigger->IsActive());
    ASSERT_TRUE(GameFlowManager::Instance()->HasRoundStarted());
    ASSERT_FALSE(GameFlowManager::Instance()->HasWonRound());
    EXPECT_TRUE(game.RunUntil([&] { return clock.GetTimeLeft() == 0; }, 120));
    game.Frames();
    EXPECT_TRUE(clock.AutoLaserTrigger->IsActive());
    player.Self().SetPosition({0, 1, -40}); // the lift of this test has not moved, and nobody is shot in the room below
    EXPECT_TRUE(game.RunUntil([&] { return AutomatedLaserManager::Instance()->IsTargetedByLaser(player); }));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
