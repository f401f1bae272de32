#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(PhysicsManager, LayersWallsAndBoxes)
{
    TestApp app;
    auto& manager = app.World.Create("Physics").Add<PhysicsManager>();
    EXPECT_FALSE(PhysicsManager::IsEnvironment(app.Layers.Of("BodyPart")));
    EXPECT_TRUE(PhysicsManager::IsEnvironment(app.Layers.Of("UnderArea")));
    EXPECT_EQ(PhysicsManager::GetBodyPartsLayerMask(), 1 << app.Layers.Of("BodyPart"));
    EXPECT_TRUE(Tags::IsEnvironment("EnvironmentNoPathfinding"));
    EXPECT_FALSE(Tags::IsEnvironment("environment"));

    EXPECT_LT(Distance(PhysicsManager::GetVectorAlongVerticalWall({1, 0, 0}, false), {0, -1, 0}), 1e-5f);
    EXPECT_LT(Distance(PhysicsManager::GetVectorAlongVerticalWall({0, 0.6f, 0.8f}, true), {0, 0.8f, -0.6f}), 1e-5f);

    Object& box = app.World.Create("Box");
    box.SetPosition({10, 0, 0});
    box.SetLocalScale({2, 2, 2});
    auto& collider = box.Add<BoxCollider>();
    EXPECT_FALSE(PhysicsManager::IsPointInsideBoxcollider(collider, {11, 0, 0})); // exactly on its surface
    EXPECT_TRUE(PhysicsManager::IsPointInsideBoxcollider(collider, {10.99f, 0, 0}));

    for (int i = 0; i < 12; ++i)
    {
        Object& part = app.World.Create("Part");
        part.SetLayer(app.Layers.Of("BodyPart"));
        part.SetPosition({0, 0, i * 2.0f});
        part.Add<BoxCollider>().SetTrigger(i % 2 == 0);
    }
    EXPECT_EQ(manager.RaycastAgainstBodyPartsNonAlloc({0, 0, -1}, {0, 0, 5}), 3);
    EXPECT_EQ(manager.RaycastAgainstBodyPartsNonAlloc({0, 0, -1}, {0, 0, 50}), 10);
}

TEST(PhysicsManager, OnlyTheLevelIsAWallOrFloor)
{
    TestApp app;
    float z = 2;
    for (const char* layer : {"Character", "BodyPart", "UnderArea", "Environment"})
    {
        Object& box = app.World.Create(layer);
        box.SetLayer(app.Layers.Of(layer));
        box.SetPosition({0, 0, z += 2});
        box.Add<BoxCollider>();
    }
    const Cast way = Cast::Along({}, Vector3::Forward(), 20).In(1u << app.Layers.Of("BodyPart"));
    EXPECT_EQ(PhysicsManager::FindWallOrFloor(way).What().Name, "UnderArea");
    EXPECT_FALSE(PhysicsManager::FindWallOrFloor(Cast::Along({1, 0, 0}, Vector3::Forward(), 20)));
    EXPECT_TRUE(PhysicsManager::FindWallOrFloor(Cast::Along({1, 0, 0}, Vector3::Forward(), 20).Ball(0.6f)));
    std::array<Hit, 8> hits;
    EXPECT_EQ(PhysicsManager::FindWallsAndFloors(way, hits).size(), 2);
}

TEST(PhysicsManager, AGravityOfTheLevelEndsWithTheScene)
{
    TestApp app;
    Vector3& gravity = app.Get<Physics>().Gravity;
    auto& manager = app.World.Create("Physics").Add<PhysicsManager>();
    manager.OverrideRigidbodyGravity({});
    manager.OverrideRigidbodyGravity({0, 5, 0});
    EXPECT_EQ(gravity, Vector3(0, 5, 0));
    manager.RestoreRigidBodyGravity();
    EXPECT_EQ(gravity, Physics::UsualGravity);
    manager.OverrideRigidbodyGravity({});
    manager.Self().DestroyNow();
    EXPECT_EQ(gravity, Physics::UsualGravity);
}

} // namespace tarnwick
