#include "engine/render/Mesh.h"
#include "flow/GameFlowManager.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/audience/AudienceMatrixTransformers.h"
#include "presentation/audience/AudienceRoot2019.h"
#include "presentation/audience/AudienceSpawnEnemyAnimator.h"
#include "tests/ai/SparringTest.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Two rows of seats in a game of their own.
class AudienceTest : public testing::Test
{
protected:
    AudienceTest()
    {
        app.Frames(2);
        row({-10, 5, 40}, {10, 5, 40}, 0).IsLower = true;
        row({10, 20, -40}, {-10, 20, -40}, 180).IsTop = true;
        root.Add<AudienceRoot2019>();
        crowd().SpaceBetweenRobots = 4;
        crowd().AudienceVariantsToSpawn = 3;
    }

    AudiencePlacementLine& row(const Vector3& from, const Vector3& to, float turn)
    {
        Object& line = app.World.Create("Row", &root);
        line.SetEuler({0, turn, 0});
        auto& seats = line.Add<AudiencePlacementLine>();
        seats.StartPos = app.World.Create("Start", &line), seats.EndPos = app.World.Create("End", &line);
        seats.StartPos->SetPosition(from), seats.EndPos->SetPosition(to);
        return seats;
    }
    static AudienceManager& crowd() { return *AudienceManager::Instance(); }
    static size_t count()
    {
        size_t sum = 0;
        for (const AudienceBotMatrixList& list : crowd().MatrixLists())
            sum += list.StartMatricies().size();
        return sum;
    }

    GameApp app;
    Object& root = app.World.Create("Stands");
    LevelEditorArenaSettings& look = app.World.Create("Look").Add<LevelEditorArenaSettings>();
};

Vector3 frontOf(const Matrix& robot) { return -robot.X.Unit(); }

using AudienceOfFightTest = SparringTest;
} // namespace

TEST_F(AudienceTest, SitsWhereTheLevelLetsItAndFacesTheArena)
{
    crowd().InitializeAudienceDataForLevel(look);
    EXPECT_EQ(crowd().MatrixLists().size(), 3u);
    EXPECT_EQ(count(), 12u); // two rows of six
    for (const AudienceBotMatrixList& list : crowd().MatrixLists())
        for (const Matrix& robot : list.StartMatricies())
            EXPECT_GT(Dot(frontOf(robot), -robot.Origin.Flat().Unit()), 0.9f);
    const auto drawn = [] { return crowd().GetDrawnMatricies(crowd().MatrixLists().front()).size(); };
    EXPECT_EQ(drawn(), 4u);
    GameFlowManager::Instance()->SetGameMode(GameMode::LevelEditor);
    EXPECT_EQ(drawn(), 0u);
    GameFlowManager::Instance()->SetGameMode(GameMode::Endless);

    look.HideUpperAudience = true;
    crowd().InitializeAudienceDataForLevel(look);
    EXPECT_EQ(count(), 6u);
    look.HideLowerAudience = true;
    crowd().InitializeAudienceDataForLevel(look);
    EXPECT_EQ(count(), 0u);
    EXPECT_FALSE(crowd().GetRandomAudienceMatrix());
    app.Frames(3);
    EXPECT_TRUE(app.Errors.empty()) << app.Errors[0];
}

TEST_F(AudienceTest, GaspsBeforeItCheersAndNeverTheSameWayTwiceInARow)
{
    crowd().InitializeAudienceDataForLevel(look);
    const auto moods = [&] { return app.World.All<AudienceMatrixTransformer>().size(); };
    const size_t calm = moods();
    crowd().PlayAudienceReaction(AudienceReactionType::VictoryCheer);
    app.Frames();
    const AudienceMatrixTransformer* gasp = app.World.First<AudienceMatrixTransformer>();
    app.RunFor(0.5);
    EXPECT_EQ(app.World.First<AudienceMatrixTransformer>(), gasp);
    app.RunFor(1);
    EXPECT_NE(app.World.First<AudienceMatrixTransformer>(), gasp);
    crowd().PlayAudienceReaction(AudienceReactionType::Idle);
    app.Frames(2);
    EXPECT_LE(moods(), calm + 4); // the previous moods have ended

    AudienceReactionConfiguration configuration;
    configuration.Variants.resize(3);
    const AudienceMatrixTransformerList* last = nullptr;
    for (int i = 0; i < 30; ++i)
        EXPECT_NE(std::exchange(last, configuration.GetRandomReactionTransformList()), last);
}

TEST_F(AudienceTest, MovesInItsSeatsAsItsMoodSays)
{
    AudienceBotMatrixList list;
    list.SetSeats({{{-3, 0, 0}, {}}, {{0, 0, 0}, {}}, {{3, 0, 0}, {}}});
    auto& wave = app.World.Create("Wave").Add<WaveAudienceMatrixTransformer>();
    wave.WaveStartPositionX = -10, wave.WaveEndPositionX = 10, wave.WaveMaxWidth = 4, wave.WaveMaxHeight = 1;
    wave.WaveTravelSpeed = 5;
    list.SetMatrixTransformer(wave);
    app.RunFor(1);
    EXPECT_NEAR(list.GetCurrentMatricies()[0].Origin.Y, 1, 0.05f);
    EXPECT_EQ(list.GetCurrentMatricies()[1].Origin.Y, 0);
    EXPECT_EQ(list.GetMatriciesAwayFrom({-8, 0, 0}).size(), 2u);
    EXPECT_EQ(list.GetMatriciesAwayFrom({-20, 0, 0}).size(), 3u);

    // Two moods share three robots. A carried spectator is at the position of their carrier.
    auto& still = app.World.Create("Still").Add<AudienceMatrixTransformer>();
    list.SetMatrixTransformers({wave, still});
    auto& carrier = app.World.Create("Carrier").Add<AudienceSpawnEnemyAnimator>();
    carrier.Self().SetPosition({0, 50, 0});
    for (int i = 0; i < 3; ++i)
    {
        EXPECT_TRUE(list.HasTwitchSpawnsAvailable());
        list.ClaimRandomIndexForTwitchSpawn(carrier);
    }
    EXPECT_FALSE(list.HasTwitchSpawnsAvailable());
    list.ReleaseTwitchSpawnIndex(1);
    EXPECT_EQ(list.GetCurrentMatricies()[0].Origin.Y, 50);
    EXPECT_EQ(list.GetCurrentMatricies()[1].Origin.Y, 0);
}

TEST_F(AudienceOfFightTest, WatchesNoEnemyThatWaitsUnseenForALaterAct)
{
    FirstPersonMover& enemy = ring.Spawn(EnemyType::Swordsman1, {0, 0, 20});
    enemy.Self().SetActive(false);
    auto& mood = ring.World.Create("Mood").Add<LookAtRandomRobotAudienceMatrixTransformer>();
    const auto isWatching = [&]
    {
        ring.Frames(2);
        return mood.GetRotationOffset(0, {{-10, 5, 40}, {}}).W < 1;
    };
    EXPECT_FALSE(isWatching());
    enemy.Self().SetActive(true);
    EXPECT_TRUE(isWatching());
}

} // namespace tarnwick
