#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/DrawnThings.h"
#include "core/util/PhysicsManager.h"
#include "engine/app/Engine.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "tests/robot/character/Stage.h"
#include "tests/runner/Apart.h"
#include "twitch/TwitchSpawnPlaces.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{

std::vector<std::string> arenas(const std::string& mode, const char* pattern)
{
    std::vector<std::string> names;
    for (const std::string& file : Files::ListTree((DataFolders().front() / "levels" / mode).string(), pattern))
        names.push_back(mode + "/" + std::filesystem::path(file).stem().string());
    return names;
}

/// An arena on a bare floor. Its enemies are removed, but their positions are recorded.
class ArenasTest : public testing::TestWithParam<std::string>
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;
    std::shared_ptr<LevelEditorLevelData> level;
    /// Positions of enemies by the sections they belong to, which are the acts of the fight.
    std::map<std::string, std::vector<Vector3>> acts;
    /// The places of archers and their acts, by tier.
    std::map<int, std::vector<std::pair<std::string, Vector3>>> archers;
    /// How near to the last archer's place somebody appears in a later act.
    float nearestToArcher = 1000;
    std::vector<int> enemiesOfTier;
    /// Where viewers' robots land, in every act.
    std::vector<Vector3> landings;

    void SetUp() override
    {
        level = LevelEditorLevelData::LoadBuiltIn(GetParam());
        ASSERT_TRUE(level);
        app.World.Instantiate(*app.Resources.Template("effects/Combat")); // saws must be able to cut
        enemiesOfTier.resize(level->DifficultyConfigurations.size());
        Object& root = app.World.Create("Level");
        LevelEditorDataManager::DeserializeInto(root, level).Advance();
        for (LevelEnemySpawner* spawner : root.AllBelow<LevelEnemySpawner>())
        {
            // A pen or an egg bursts before the enemy inside wakes up.
            for (LevelEditorDestructibleBlock* wall : root.AllBelow<LevelEditorDestructibleBlock>())
                if (!spawner->TriggerZones.empty() && Distance(wall->Position(), spawner->Position()) < 9)
                    wall->Burst();
            const std::string& act = spawner->Find<SectionMember>()->Sections;
            const int tier = spawner->DifficultyGroupIndex;
            std::vector<std::pair<std::string, Vector3>>& ofTier = archers[tier];
            const auto last =
                std::find_if(ofTier.rbegin(), ofTier.rend(), [&](const auto& archer) { return archer.first != act; });
            if (last != ofTier.rend())
                nearestToArcher = std::min(nearestToArcher, Distance(last->second, spawner->Position()));
            if (spawner->Self().Name.starts_with("Bowman"))
                ofTier.emplace_back(act, spawner->Position());
            std::vector<Vector3>& places = acts[act];
            if (std::ranges::none_of(places,
                                     [&](const Vector3& place) { return Distance(place, spawner->Position()) < 0.1f; }))
                places.push_back(spawner->Position());
            ++enemiesOfTier.at(static_cast<size_t>(tier));
            spawner->Self().DestroyNow();
        }
        for (LevelEditorDestructibleBlock* block : root.AllBelow<LevelEditorDestructibleBlock>())
            if (block->Self().Name == "ribbon") // it has been cut by the time the enemies wake up
                block->Burst();
        for (const TwitchSpawnPoint* point : root.AllBelow<TwitchSpawnPoint>())
            landings.push_back(point->Position());
        app.Frames(2);
        DispatchEvent(GlobalEvents::LevelSpawned);
    }
    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }

    /// Enemies without a section fight among the things that are there from the beginning.
    void showAct(const std::string& sections)
    {
        if (sections.empty())
            return app.Frames(2);
        LevelSectionManager::Instance()->SetAllShowing(false);
        for (const std::string& section : Split(sections, ','))
            LevelSectionManager::Instance()->SetShowing(section, true);
        app.RunFor(1.5); // until it has grown to its full size
    }

    /// Returns the height of the ground there, as a robot coming from above would meet it.
    float groundAt(const Vector3& place, float above = 5)
    {
        return app.Get<Physics>()
            .First(Cast::Along(place + Vector3(0, above, 0), -Vector3::Up()).Ball(Stage::Radius))
            .Point.Y;
    }

    void walkTo(const Vector3& player, const std::vector<Vector3>& places);
};

void ArenasTest::walkTo(const Vector3& player, const std::vector<Vector3>& places)
{
    std::vector<Ref<FirstPersonMover>> walkers;
    for (const Vector3& place : places)
        walkers.emplace_back(stage.Spawn(place));
    auto haveAllArrived = [&]
    {
        for (FirstPersonMover* walker : walkers)
        {
            const Vector3 way = (player - walker->Position()).Flat();
            walker->SetHorizontalCursorMovement(DeltaAngle(YawOf(walker->Forward()), YawOf(way)));
            walker->SetUpKeyDown(true);
            if (way.Length() < 6)
                walker->Self().DestroyNow();
        }
        std::erase(walkers, nullptr);
        return walkers.empty();
    };
    app.RunUntil(haveAllArrived, 35);
    for (FirstPersonMover* stuck : walkers)
    {
        ADD_FAILURE() << "stuck at " << stuck->Position().X << " " << stuck->Position().Z << " on the way to "
                      << player.X << " " << player.Z;
        stuck->Self().DestroyNow();
    }
}

TEST_P(ArenasTest, EveryTierHasEnemiesOnItsGroundAndAllOfThemReachThePlayerByWalkingStraight)
{
    ASSERT_GE(enemiesOfTier.size(), 3u);
    EXPECT_TRUE(enemiesOfTier[0] > 0 && std::ranges::is_sorted(enemiesOfTier));
    // Archers keep their place. Whoever has beaten one stands there when the next act begins.
    EXPECT_GT(nearestToArcher, 15);
    DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    for (const auto& [sections, places] : acts)
    {
        showAct(sections);
        for (const Vector3& place : places)
            EXPECT_NEAR(groundAt(place), place.Y, 0.15f) << place.X << " " << place.Z;
        for (float x = -8; x <= 8; x += 2)
            for (float z = -60; z <= -44; z += 2)
                EXPECT_NEAR(groundAt({x, 0, z}), 0, 0.01f) << "something stands by the lift";
        DrawnThings drawn;
        drawn.Gather(Bounds::Around({0, 0, -52}, {12, 10, 12}), ~0u);
        for (float x = -6; x <= 6; ++x)
            for (float z = -58; z <= -46; ++z)
                EXPECT_FALSE(drawn.First({x, 4, z}, {x, 0.01f, z}).Who) << "this would hang over the open shaft";
        // A robot that the scrap gate throws back must not land on its belt again.
        for (float x = -62; x <= -54; x += 2)
            for (float z = -6; z <= 6; z += 2)
                EXPECT_LT(
                    PhysicsManager::FindWallOrFloor(Cast::Along({x, 5, z}, -Vector3::Up()).Ball(Stage::Radius)).Point.Y,
                    1)
                    << "something stands in front of the scrap gate, at " << x << " " << z;
        for (const Vector3& player : {Vector3(0.5f, 0, -48), Vector3(55, 0, 7), Vector3(-41, 0, 33)})
            walkTo(player, places);
    }
}

/// Arenas that streamers play.
class StreamedArenasTest : public ArenasTest
{
};

TEST_P(StreamedArenasTest, RobotsOfViewersLandUnderAnOpenSkyAndReachThePlayerByWalkingStraight)
{
    EXPECT_GE(landings.size(), 4u);
    DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    for (const auto& [sections, places] : acts)
    {
        showAct(sections);
        for (const Vector3& place : landings)
            EXPECT_NEAR(groundAt(place, 11), place.Y, 0.15f) << place.X << " " << place.Z;
        for (const Vector3& player : {Vector3(0.5f, 0, -48), Vector3(55, 0, 7)})
            walkTo(player, landings);
    }
}

std::string nameOfLevel(const testing::TestParamInfo<std::string>& level)
{
    return level.param.substr(level.param.find('/') + 1);
}

INSTANTIATE_TEST_SUITE_P(Endless, ArenasTest, testing::ValuesIn(arenas("endless", "*.level")), nameOfLevel);
INSTANTIATE_TEST_SUITE_P(Story, ArenasTest, testing::ValuesIn(arenas("story", "Story*.level")), nameOfLevel);
INSTANTIATE_TEST_SUITE_P(Endless, StreamedArenasTest, testing::ValuesIn(arenas("endless", "*.level")), nameOfLevel);

class LastBotPlacesTest : public ArenasTest
{
};

/// The levels of last bot standing, and the room where players wait for a co-op run.
class MatchPlacesTest : public ArenasTest
{
};

TEST_P(LastBotPlacesTest, PrizesHaveRoomAndPlayersLandOnTheGround)
{
    constexpr float toItsPosts = 3.9f;
    const auto prizes = app.World.All<UpgradeDropRobotStationSpawner>();
    EXPECT_GT(prizes.size(), 6u);
    for (const UpgradeDropRobotStationSpawner* prize : prizes)
        for (const float x : {-toItsPosts, 0.0f, toItsPosts})
            for (const float z : {-toItsPosts, 0.0f, toItsPosts})
                EXPECT_NEAR(groundAt(prize->Position() + Vector3(x, 0, z), 20), prize->Position().Y, 0.15f)
                    << prize->Position().X << " " << prize->Position().Z << ", " << x << " " << z << " beside it";
    const auto players = app.World.All<BattleRoyaleSpawnTarget>();
    EXPECT_EQ(players.size(), 16u);
    for (const BattleRoyaleSpawnTarget* player : players)
        EXPECT_NEAR(groundAt(player->Position(), 20), player->Position().Y, 0.5f)
            << player->Position().X << " " << player->Position().Z;
}

TEST_P(MatchPlacesTest, NobodyFitsIntoTheScenery)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, {200, 100, 200}), ~0u);
    for (float x = -95; x <= 95; ++x)
        for (float z = -95; z <= 95; ++z)
        {
            const Vector3 chest(x, 2.5f, z);
            if (app.Get<Physics>().First(Cast::Between({x, 1, z}, chest).Ball(Stage::Radius)))
                continue; // no robot can stand there
            // Inside a thing, one sees the backs of its surfaces all around.
            DrawnThings::Hit hit;
            const auto isBack = [&](const Vector3& way)
            { return (hit = drawn.First(chest, chest + way * 7, true)).IsFromBehind; };
            EXPECT_FALSE(isBack({1, 0, 0.1f}) && isBack({-1, 0, 0.1f}) && isBack({0.1f, 0, 1}) && isBack({0.1f, 0, -1}))
                << hit.Who->Self().Path() << " at " << x << " " << z;
        }
}

TEST_P(LastBotPlacesTest, TheWallAroundTheFieldDoesNotLookLikeItsGround)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, {200, 100, 200}), ~0u);
    for (const Vector3& way : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, 1), Vector3(0, 0, -1)})
    {
        const DrawnThings::Hit wall = drawn.First(way * 89 + Vector3(0, 3, 0), way * 92 + Vector3(0, 3, 0));
        ASSERT_TRUE(wall.Who);
        EXPECT_TRUE(wall.Who->Material->Texture()) << "in one even colour, its foot cannot be seen";
    }
}

INSTANTIATE_TEST_SUITE_P(All, LastBotPlacesTest,
                         testing::Values("lastbot/Breakers", "lastbot/Lanterns", "lastbot/Caldera"), nameOfLevel);
INSTANTIATE_TEST_SUITE_P(All, MatchPlacesTest,
                         testing::Values("coop/WaitingRoom", "lastbot/Breakers", "lastbot/Lanterns", "lastbot/Caldera"),
                         nameOfLevel);

} // namespace

} // namespace tarnwick
