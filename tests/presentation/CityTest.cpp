#include "presentation/city/SpeedingBuildings.h"
#include "presentation/city/TravelingObjectPool.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(CityTest, BuildingsGoByForEverAndEaseToAStand)
{
    GameApp app;
    Object& kind = app.World.CreateTemplate("House");
    auto& house = kind.Add<SpeedingBuilding>();
    house.MinZTransform = app.World.Create("Front", &kind), house.MaxZTransform = app.World.Create("Back", &kind);
    house.MaxZTransform->SetLocalPosition({0, 0, 20});
    std::vector<PooledTemplate> pools(1);
    pools[0].Template = kind;
    pools[0].AddPoolReference = true;

    auto& row = app.World.Create("Row").Add<SpeedingBuildingContainer>();
    row.BuildingTravelSpeed = -10, row.PaddingBetweenBuildings = 5, row.StopScrollingDuration = 2;
    row.BuildingMinZ = app.World.Create("From"), row.BuildingMaxZ = app.World.Create("To");
    row.BuildingMaxZ->SetPosition({0, 0, 100});
    row.Initialize(pools);
    ASSERT_EQ(row.Buildings().size(), 4u);
    EXPECT_EQ(row.Buildings()[3]->Position().Z, 75);
    app.RunFor(1);
    EXPECT_EQ(row.Buildings()[3]->Position().Z, 75); // the buildings do not move until they are told to

    row.StartScrolling();
    for (int second = 0; second < 30; ++second)
    {
        app.RunFor(1);
        const auto& all = row.Buildings();
        EXPECT_LE(all.front()->MinZTransform->Position().Z, 5.2f);
        EXPECT_GE(all.back()->MaxZTransform->Position().Z, 99.8f);
        for (size_t i = 1; i < all.size(); ++i)
            EXPECT_NEAR(all[i]->Position().Z - all[i - 1]->Position().Z, 25, 0.01f);
    }
    EXPECT_LE(pools[0].GetAllInstantiatedObjects().size(), 6u);

    const Ref<SpeedingBuilding> last = row.Buildings().back();
    const float before = last->Position().Z;
    row.StopScrolling();
    app.RunFor(3);
    EXPECT_NEAR(last->Position().Z, before - 10, 0.5f);
}

TEST(CityTest, AStreamOfThingsKeepsItsGapsAndMakesNoNewOnes)
{
    GameApp app;
    auto& stream = app.World.Create("Stream").Add<TravelingObjectPool>();
    stream.EndPosition = app.World.Create("End"), stream.EndPosition->SetPosition({100, 0, 0});
    stream.TravelTime = 10, stream.NumPoolObjects = 5;
    stream.SpawnObjectTemplate = app.World.CreateTemplate("Car");
    app.RunFor(30);
    const auto& cars = stream.ObjectsInTransit();
    ASSERT_GE(cars.size(), 4u);
    for (size_t i = 1; i < cars.size(); ++i)
        EXPECT_NEAR(cars[i - 1]->Position().X - cars[i]->Position().X, 20, 0.3f);
    EXPECT_EQ(stream.Self().Children().size(), 5u);
    stream.DebugMode = true, stream.NumPoolObjects = 0;
    app.RunFor(12);
    EXPECT_TRUE(stream.Self().Children().empty());
}

} // namespace tarnwick
