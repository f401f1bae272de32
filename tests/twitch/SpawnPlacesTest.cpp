#include "ai/EnemyFactory.h"
#include "engine/physics/BoxCollider.h"
#include "flow/EndlessModeManager.h"
#include "robot/character/Character.h"
#include "tests/support/game/GameApp.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchSpawnPlaces.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(SpawnPlaces, PointsTakeTurnsTheImportantOnesFirst)
{
    GameApp app;
    const auto add = [&](int priority) -> TwitchSpawnPoint&
    {
        auto& point = app.World.Create("Point").Add<TwitchSpawnPoint>();
        point.SpawnPriority = priority;
        return point;
    };
    TwitchSpawnPoint &low = add(1), &high = add(5), &once = add(9), &archers = add(20);
    once.SpawnOnlyOnce = true;
    archers.SwordBots = false;
    for (const TwitchSpawnPoint* expected : {&once, &high, &low, &high, &low})
    {
        TwitchSpawnPoint* next = TwitchSpawnPoint::Next(EnemyCategory::SwordBots);
        ASSERT_EQ(next, expected);
        next->MarkAsSpawned();
    }
    EXPECT_EQ(TwitchSpawnPoint::Next(EnemyCategory::MovingArchers), &archers);
    EXPECT_EQ(TwitchSpawnPoint::Next(EnemyCategory::None), nullptr);
}

TEST(SpawnPlaces, AreasDropNothingWhereItIsForbidden)
{
    GameApp app;
    const auto box = [&](const Vector3& centre, const Vector3& size, bool isTrigger) -> Object&
    {
        Object& object = app.World.Create("Box");
        object.SetPosition(centre);
        auto& collider = object.Add<BoxCollider>();
        collider.SetSize(size);
        collider.SetTrigger(isTrigger);
        return object;
    };
    EXPECT_FALSE(TwitchSpawnArea::RandomPlace(nullptr, -1));
    box({0, -1, 0}, {100, 2, 100}, false);
    const Collider& fallback = *box({0, 50, 0}, {80, 4, 80}, true).Find<Collider>();
    box({20, 2, 0}, {40, 4, 80}, true).Add<TwitchNoSpawnArea>();
    for (int i = 0; i < 30; ++i)
    {
        const std::optional<Vector3> anywhere = TwitchSpawnArea::RandomPlace(&fallback, -1);
        ASSERT_TRUE(anywhere && anywhere->X < 0.01f && anywhere->X > -40.01f);
        EXPECT_NEAR(anywhere->Y, 0, 0.01f);
        const std::optional<Vector3> near =
            TwitchSpawnArea::RandomPlace(&fallback, 6); // there is no player, so it uses the middle
        ASSERT_TRUE(near && std::abs(near->X) < 6.01f && std::abs(near->Z) < 6.01f);
    }
    box({-20, 2, 0}, {40.1f, 4, 80}, true).Add<TwitchNoSpawnArea>();
    EXPECT_FALSE(TwitchSpawnArea::RandomPlace(&fallback, -1));
}

TEST(SpawnPlaces, EveryTierHasRobotsOfItsOwnAndAPlaceForEachKind)
{
    GameApp app;
    const EnemyFactory& factory = *EnemyFactory::Instance();
    for (const EndlessTierDescription& tier : EndlessModeManager::Instance()->TierDescriptions)
    {
        EXPECT_TRUE(factory.GetRandomEnemyTemplateForTier(tier.Tier)) << tier.TierDescription;
        EXPECT_EQ(
            std::ranges::count(TwitchEnemySpawnManager::Instance()->TierConfigs, tier.Tier, &TwitchTierConfig::Tier), 1)
            << tier.TierDescription;
    }
    const TwitchSpawnPoint& point = app.World.Create("Point").Add<TwitchSpawnPoint>();
    for (const Character* robot : factory.GetTwitchSpawnableEnemies())
        EXPECT_TRUE(point.IsCompatible(robot->CharacterCategory)) << robot->SpawnID;
}

} // namespace tarnwick
