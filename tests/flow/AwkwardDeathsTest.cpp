#include "ai/CharacterTracker.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/ExportedChallenge.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/app/Engine.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tools/levels/Bake.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
GameFlowManager& theRound() { return *GameFlowManager::Instance(); }

/// Kills all enemies in the frame in which they appear, or one frame later.
class Reaper
{
public:
    explicit Reaper(bool isLater) : _isLater(isLater) {}

    void operator()()
    {
        if (!theRound().HasRoundStarted())
            return;
        for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->Self().IsActive() && !(_seen.insert(enemy).second && _isLater))
                enemy->Kill(CharacterTracker::Instance()->GetPlayer(), DamageSourceType::Sword, 1);
    }

private:
    bool _isLater;
    std::set<const Character*> _seen;
};
} // namespace

/// The number of a chapter's first arena, and whether its enemies get a frame to live.
class AwkwardDeaths : public testing::TestWithParam<std::tuple<int, bool>>
{
};

TEST_P(AwkwardDeaths, NoActOfTheStoryWaitsForEnemiesThatHaveDiedAtOnce)
{
    const auto [first, isLater] = GetParam();
    Gameplay game;
    std::vector<std::string> arenas;
    for (int i = first; i < first + 10; ++i)
        arenas.push_back(Format("Story{0}|Bronze|story/Story{0}||||LevelEditor||0", i));
    UseLevelList(arenas);
    EndlessModeManager::Instance()->TierDescriptions.front().NumRounds = -1;
    game.StartEndless();
    game.EachFrame = Reaper(isLater);
    for (size_t won = 0; won < arenas.size(); ++won) // in any order, but each of them once
    {
        game.RideUp();
        game.WaitFor("the end of " + LevelManager::Instance()->GetLastSpawnedLevelID(),
                     [] { return theRound().HasWonRound(); });
        game.RideDown();
    }
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Story, AwkwardDeaths, testing::Combine(testing::Values(1, 11), testing::Bool()));

/// A challenge that another player has made, with a spare body and the same level several times.
class AwkwardDeathsInAChallenge : public testing::Test
{
protected:
    Gameplay Game;

    void Play(const std::string& recipe, int levels, std::vector<GameplayModifierType> modifiers = {})
    {
        const auto item = std::make_shared<SteamWorkshopItem>();
        item->WorkshopItemID = 7;
        item->Folder = Game.Settings.Saves + "/Challenge/";
        Files::CreateFolder(item->Folder);
        ExportedChallengeData rules;
        rules.NumLevels = levels;
        rules.AdditionalStartUpgrades = {{UpgradeType::Clone, 1}};
        rules.GameplayModifiers = std::move(modifiers);
        rules.Write(item->Folder);
        ExportedChallengeLevel level;
        level.LevelData = BakeLevel(recipe, "Level", RecipeLibrary());
        level.LevelData.DifficultyConfigurations.at(0).EnemiesInLevel = {{EnemyType::Swordsman1, 1}};
        for (int i = 0; i < levels; ++i)
            level.Write(ExportedChallengeData::PathOfLevel(item->Folder, i));
        WorkshopChallengeManager::Instance()->StartChallengeFromWorkshop(item);
        Game.WaitForControl();
    }
    /// Where the spare body stands. Empty if there is none.
    std::vector<Vector3> SpareBody() const
    {
        std::vector<Vector3> places;
        for (const FirstPersonMover* robot : Game.World.All<FirstPersonMover>())
            if (robot->IsClone() && robot->IsAlive())
                places.push_back(robot->Position());
        return places;
    }
    /// Fights for a while. Then the player dies, and a second later the last enemy.
    void DieBeforeTheLastEnemy()
    {
        Game.RideUp();
        const Ref<Character> enemy = CharacterTracker::Instance()->GetEnemyCharacters().at(0);
        enemy->MakeImmuneToDamage();
        Game.Player().MakeImmuneToDamage();
        const std::vector<Vector3> before = SpareBody();
        Game.RunFor(10);
        EXPECT_EQ(SpareBody(), before);
        Game.KillPlayer();
        Game.RunFor(1);
        ASSERT_TRUE(enemy && enemy->IsAlive());
        enemy->Kill(nullptr, DamageSourceType::FireTrap, 1);
        Game.RunFor(0.5);
    }
    ~AwkwardDeathsInAChallenge() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(AwkwardDeathsInAChallenge, TheSpareBodyLastsUntilItIsNeededAndNobodyWinsWithoutOne)
{
    // Everything that the library calls a hazard, far enough from the lift. The lasers fire at whoever leaves the arena
    // or falls out of it, and the magnet reaches further than the arena.
    std::string recipe = "Swordsman1 at 0 -40\nLaserTurret at 50 40\nLaserFence size 130 4 130\n"
                         "LaserPit at 0 -9 0 size 130 4 130\nMagnet at 0 20 Range=120 AccelerationPerPulse=3\n";
    int place = 0;
    for (const std::string& file :
         Files::ListTree((DataFolders().front() / "LevelObjects/Hazards").string(), "*.template"))
        if (const std::string name = std::filesystem::path(file).stem(); recipe.find(name + " ") == std::string::npos)
        {
            recipe += Format("{0} at {1} {2}\n", name, place % 6 * 14 - 35, place / 6 * 14 - 10);
            ++place;
        }
    Play(recipe, 2);
    ASSERT_EQ(SpareBody().size(), 1u);
    DieBeforeTheLastEnemy();
    EXPECT_TRUE(theRound().HasWonRound());
    Game.WaitForControl();
    Game.WaitFor("the last level",
                 [] { return !theRound().HasWonRound() && CharacterTracker::Instance()->HasLivingEnemies(); });
    EXPECT_EQ(GameDataManager::Instance()->GetNumberOfLevelsWon(), 1);

    DieBeforeTheLastEnemy();
    EXPECT_TRUE(theRound().HasLostRound());
    EXPECT_FALSE(theRound().HasWonRound());
    EXPECT_FALSE(ChallengeManager::Instance()->HasCompletedCurrentChallenge());
}

TEST_F(AwkwardDeathsInAChallenge, NoLevelFollowsTheLastOneIfItIsWonAfterADeath)
{
    for (const bool isPlayerBack : {true, false}) // when the last enemy dies
    {
        Play("Swordsman1 at 0 -30\n", 1);
        Game.RideUp();
        const Ref<Character> enemy = CharacterTracker::Instance()->GetEnemyCharacters().at(0);
        Game.KillPlayer();
        isPlayerBack ? Game.WaitForControl() : Game.RunFor(1);
        enemy->Kill(nullptr, DamageSourceType::FireTrap, 1);
        Game.RunFor(4);
        EXPECT_TRUE(theRound().HasWonRound()) << "a team would fight on without enemies";
        Game.LeaveForTitleScreen();
    }
}

TEST_F(AwkwardDeathsInAChallenge, WhoBeginsInAnEnemysBodyGoesOnInHisSpareOne)
{
    Play("Swordsman1 at 0 -30\n", 2, {GameplayModifierType::TransferConsciousnessToKiller});
    ASSERT_EQ(SpareBody().size(), 1u);
    EXPECT_EQ(Game.Player().CharacterType, EnemyType::Swordsman1);
    Game.RideUp();
    Game.KillPlayer();
    Game.WaitForControl();
    EXPECT_EQ(Game.Player().CharacterType, EnemyType::None);
    EXPECT_EQ(GameDataManager::Instance()->GetTransferredToEnemyType(), EnemyType::None) << "he would wake in another";
    Game.RideUp();
}

TEST_F(AwkwardDeathsInAChallenge, EachActWaitsForItsOwnEnemies)
{
    const std::string zone = " size 120 24 120 IgnorePlayerEntering=yes OnTouchedEnemiesDead=yes\n";
    Play("Section EnabledOnLevelStart=yes off one\n    AITriggerArea as one" + zone +
             "    Swordsman1 at 0 -20\nSection EnabledOnLevelStart=no on one off two\n" + "    AITriggerArea as two" +
             zone + "    Swordsman1 at 0 20\n    Swordsman1 at 14 20\n" +
             "Section EnabledOnLevelStart=no on two\n    AITriggerArea as three" + zone +
             "Section EnabledOnLevelStart=no on two after 0.3\n    Swordsman1 at 9 20\n    Swordsman1 at -9 20\n" +
             "Section EnabledOnLevelStart=no on three\n    Swordsman1 at 0 30\n",
         1);
    Game.RideUp();
    const auto enemiesHere = []
    {
        std::vector<Character*> here = CharacterTracker::Instance()->GetEnemyCharacters();
        std::erase_if(here, [](const Character* enemy) { return !enemy->Self().IsActive(); });
        return here;
    };
    for (const int act : {1, 2, 3, 4})
    {
        Game.RunFor(0.5);
        EXPECT_EQ(enemiesHere().size(), act == 3 ? 2u : 1u); // those of the third act come later than its zone
        for (Character* enemy : enemiesHere())
            enemy->Kill(&Game.Player(), DamageSourceType::Sword, 1);
        if (act == 1 && !enemiesHere().empty()) // one of the two in the next act dies as it appears
            enemiesHere().front()->Kill(&Game.Player(), DamageSourceType::Sword, 1);
    }
    const SpeechAudioManager& commentators = *SpeechAudioManager::Instance();
    EXPECT_FALSE(commentators.IsAnyoneSpeaking());
    Game.WaitFor("the victory", [] { return theRound().HasWonRound(); });
    Game.WaitFor("the commentators' praise", [&] { return commentators.IsAnyoneSpeaking(); });
}

TEST_F(AwkwardDeathsInAChallenge, AFilmNeitherTakesThePlayerOutOfTheLiftNorKeepsHimFromIt)
{
    Play("Swordsman1 at 0 -30\nPlayerAnimator as hero\nPlayerAnimator as statue at 0 20\nPlayerAnimator as ally "
         "TargetNearestAlly=yes\nCinematicCamera as eye at 0 9 "
         "-20\nanimate\n 0.5 hero TakeControlOfPlayer\n 9 hero ReleasePlayer\n"
         "AITriggerArea as door at 0 -40 size 20 9 4\nanimate on door\n 0 eye TurnOn\n  statue,ally "
         "TakeControlOfPlayer\n",
         3);
    const std::vector<Vector3> spareBody = SpareBody();
    for (int level = 0; level < 2; ++level)
    {
        Game.RideUp();
        EXPECT_TRUE(ArenaLiftManager::Instance()->IsAnyoneInTheLift());
        Game.Player().Self().SetPosition({0, 0.1f, -40});
        Game.WaitFor("the film", [this] { return !Game.Player().IsPlayerInputEnabled(); });
        EXPECT_EQ(SpareBody(), spareBody);
        Game.Win();
        Game.RideDown();
    }
}

} // namespace tarnwick
