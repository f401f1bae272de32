#include "engine/physics/CharacterCapsule.h"
#include "engine/app/TestApp.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Feeler : public Component, public HearsCapsule
{
public:
    std::vector<std::string> Names;
    Vector3 Normal;
    std::function<void(const CapsuleTouch&)> AtTouch;
    void OnCapsuleTouch(const CapsuleTouch& touch) override
    {
        Names.push_back(touch.Other.Name());
        if (touch.Normal.Y < 0.7f)
            Normal = touch.Normal;
        if (AtTouch)
            AtTouch(touch);
    }
};

/// A capsule whose feet are at its object's position. It walks at 6 units a second, with gravity.
class CharacterCapsuleTest : public testing::Test
{
protected:
    CharacterCapsuleTest()
    {
        Walker.Add<RigidBody>().SetKinematic(true);
        Capsule.SetCentre({0, 1, 0});
        Capsule.SetRadius(0.5f);
        Capsule.SetHeight(2);
        Capsule.StepHeight = 0.3f;
        Capsule.SkinWidth = 0.04f;
        Walker.SetPosition({0, 0, 0});
    }
    Object& block(const Vector3& least, const Vector3& most, float pitch = 0, const char* name = "Block")
    {
        Object& block = App.World.Create(name);
        block.SetPosition((least + most) / 2);
        block.SetEuler({pitch, 0, 0});
        block.Add<BoxCollider>().SetSize(most - least);
        return block;
    }
    /// Walks in a direction, in steps of 1/60 s. Records the largest change of height and the slowest progress.
    CharacterCapsule::Touched walk(const Vector3& direction, int steps, float speed = 6)
    {
        CharacterCapsule::Touched touched;
        Slowest = 1e9f, MostRise = 0, MostFall = 0;
        for (int i = 0; i < steps; ++i)
        {
            Vector3 before = Walker.Position();
            _fall = Grounded ? 1 : std::min(_fall + 20.0f / 60, 30.0f);
            touched = Capsule.Move(direction * (speed / 60) - Vector3(0, _fall / 60, 0));
            Grounded = touched.Below;
            Vector3 way = Walker.Position() - before;
            Slowest = std::min(Slowest, Dot(way, direction));
            MostRise = std::max(MostRise, way.Y);
            MostFall = std::max(MostFall, -way.Y);
        }
        return touched;
    }

    TestApp App;
    Object& Walker = App.World.Create("Walker");
    CharacterCapsule& Capsule = Walker.Add<CharacterCapsule>();
    bool Grounded = true;
    float Slowest = 0, MostRise = 0, MostFall = 0;

private:
    float _fall = 0;
};
} // namespace

TEST_F(CharacterCapsuleTest, WalksOverSeamsWithoutAHitch)
{
    for (int x = -2; x < 3; ++x)
        for (int z = -2; z < 30; ++z)
            block({x - 0.5f, -1, z - 0.5f}, {x + 0.5f, 0, z + 0.5f});
    // The same floor, made of triangles, farther on.
    std::vector<Vector3> points;
    std::vector<uint32_t> triangles;
    for (uint32_t z = 0; z < 30; ++z)
        for (int x = -2; x < 3; ++x)
        {
            uint32_t first = static_cast<uint32_t>(points.size());
            for (Vector3 corner : {Vector3(0, 0, 0), Vector3(1, 0, 0), Vector3(1, 0, 1), Vector3(0, 0, 1)})
                points.push_back(corner + Vector3(x - 0.5f, 0, z + 29.5f));
            for (uint32_t i : {0u, 2u, 1u, 0u, 3u, 2u})
                triangles.push_back(first + i);
        }
    App.World.Create("Ground").Add<MeshCollider>().SetTriangles(points, triangles);
    walk({0, 0, 1}, 10);
    CharacterCapsule::Touched touched = walk(Vector3(0.02f, 0, 1).Unit(), 500);
    EXPECT_TRUE(touched.Below);
    EXPECT_FALSE(touched.Sides);
    EXPECT_NEAR(Slowest, 0.1f, 0.0005f);
    EXPECT_LT(MostRise + MostFall, 0.001f);
    EXPECT_NEAR(Walker.Position().Y, 0, 0.002f);
    walk({}, 60);
    EXPECT_LT(MostRise + MostFall, 0.0001f); // it stands perfectly still
}

TEST_F(CharacterCapsuleTest, SlidesAlongWallsAndStopsInCorners)
{
    block({-50, -1, -50}, {50, 0, 50});
    for (int z = -10; z < 40; ++z)
        block({2, 0, z - 0.5f}, {3, 5, z + 0.5f}, 0, "Wall");
    block({-50, 0, 20}, {50, 5, 21}, 0, "End");
    Feeler& feeler = Walker.Add<Feeler>();
    walk({1, 0, 0}, 40);
    EXPECT_NEAR(Walker.Position().X, 1.5f, 0.003f);
    EXPECT_LT(feeler.Normal.X, -0.999f);
    feeler.Names.clear();
    EXPECT_TRUE(walk(Vector3(1, 0, 1).Unit(), 60).Sides);
    EXPECT_NEAR(Slowest, 0.05f, 0.002f); // half of the distance is along the wall: cos² 45°
    EXPECT_NEAR(Walker.Position().X, 1.5f, 0.003f);
    EXPECT_EQ(std::count(feeler.Names.begin(), feeler.Names.end(), "Block"), 60);
    walk(Vector3(1, 0, 1).Unit(), 300);
    Vector3 corner = Walker.Position();
    EXPECT_LT(Distance(corner, {1.5f, 0, 19.5f}), 0.01f);
    walk(Vector3(0.7f, 0, 1).Unit(), 30);
    EXPECT_LT(Distance(corner, Walker.Position()), 0.002f);
    walk({-1, 0, 0}, 30);
    EXPECT_NEAR(Walker.Position().X, -1.5f, 0.01f); // it is not stuck
}

TEST_F(CharacterCapsuleTest, ClimbsStepsAndSlopesButNotWalls)
{
    block({-50, -1, -50}, {50, 0, 50});
    for (int i = 0; i < 8; ++i)
        block({-2, 0, 2 + i * 0.8f}, {2, 0.25f * (i + 1), 10});
    walk({0, 0, 1}, 90);
    EXPECT_NEAR(Walker.Position().Z, 9, 0.1f);
    EXPECT_NEAR(Walker.Position().Y, 2, 0.01f);
    EXPECT_GT(Slowest, 0.08f); // it never slows down
    EXPECT_LT(MostRise, 0.2f);
    walk({0, 0, 1}, 60);
    EXPECT_NEAR(Walker.Position().Y, 0, 0.01f); // it has walked off the edge at the end
    // This step is too high.
    Walker.SetPosition({0, 0, -2});
    block({-2, 0, -5}, {2, 0.4f, -4});
    EXPECT_TRUE(walk({0, 0, -1}, 60).Sides);
    EXPECT_NEAR(Walker.Position().Z, -3.5f, 0.01f);
    EXPECT_NEAR(Walker.Position().Y, 0, 0.002f);
    // It climbs a slope of 30 degrees at full speed, and does not slide when it stands there.
    Walker.SetPosition({20, 0, 0});
    block({18, 4, 0}, {22, 9, 40}, -30, "Slope");
    walk({0, 0, 1}, 240);
    EXPECT_GT(Walker.Position().Y, 3);
    EXPECT_GT(Slowest, 0.098f);
    EXPECT_LT(MostFall, 0.01f);
    Vector3 resting = Walker.Position();
    EXPECT_TRUE(walk({}, 60).Below);
    EXPECT_LT(Distance(resting, Walker.Position()), 0.001f);
    // A slope of 60 degrees acts as a wall, and the capsule slides down.
    Walker.SetPosition({-20, 0, 0});
    block({-22, -10, -20}, {-18, -3, 40}, -60, "Steep");
    walk({0, 0, 1}, 240);
    float foot = Walker.Position().Y;
    EXPECT_LT(foot, 0.5f);
    Walker.SetPosition(Walker.Position() + Vector3(0, 4, 3));
    Grounded = false;
    walk({}, 180);
    EXPECT_NEAR(Walker.Position().Y, 0, 0.05f);
}

TEST_F(CharacterCapsuleTest, WalksAlongASlopeWhereABridgeLeavesNoRoomFartherUp)
{
    block({-50, -1, -50}, {50, 0, 50});
    block({-50, 4, 0}, {50, 9, 40}, -30, "Slope");
    block({-4, 3, 0}, {4, 3.5f, 20}, 0, "Bridge");
    Walker.SetPosition({-3, 0, 2});
    walk(Vector3(1, 0, 1).Unit(), 200);
    EXPECT_GT(Walker.Position().Y, 3); // beside the bridge, it can climb on
}

TEST_F(CharacterCapsuleTest, PassesBelowALowBeamOnASlopeAlsoAlongAWall)
{
    Capsule.SetCentre({0, 2, 0});
    Capsule.SetRadius(0.85f);
    Capsule.SetHeight(4);
    Capsule.StepHeight = 1;
    Capsule.SkinWidth = 0.1f;
    block({-50, 2, 0}, {50, 7, 40}, -20, "Slope");
    block({-2, -10, -50}, {-1, 30, 50}, 0, "Wall");
    Walker.SetPosition({-0.148f, 6, 10});
    Capsule.Move({0, -5, 0});
    const Vector3 start = Walker.Position();
    // The wall lifts it like a step, so that it touches the beam.
    block(start + Vector3(-9, 4.03f, -0.35f), start + Vector3(9, 5, 0.15f), 0, "Beam");
    Capsule.Move({-0.065f, -1, 0.146f});
    EXPECT_GT(Walker.Position().Z, start.Z + 0.1f);
}

TEST_F(CharacterCapsuleTest, JumpsHitCeilingsAndLiftsCarryIt)
{
    block({-50, -1, -50}, {50, 0, 50});
    block({-5, 2.5f, -5}, {5, 3, 5}, 0, "Ceiling");
    CharacterCapsule::Touched touched = Capsule.Move({0, 1, 0});
    EXPECT_TRUE(touched.Above);
    EXPECT_FALSE(touched.Below);
    EXPECT_NEAR(Walker.Position().Y, 0.5f, 0.003f);
    Walker.SetPosition({20, 0, 0});
    Object& lift = block({18, -1, -2}, {22, 0, 2}, 0, "Lift");
    for (int i = 0; i < 100; ++i)
    {
        lift.SetPosition(lift.Position() + Vector3(0, 0.03f, 0));
        EXPECT_TRUE(Capsule.Move({0, -0.02f, 0}).Below);
        ASSERT_NEAR(Walker.Position().Y, lift.Position().Y + 0.5f, 0.002f);
    }
    // Only colliders in `StoppedBy` stop it. The listener is called at once, and may destroy everything.
    Object& ghost = block({20, 0, 1}, {21, 9, 2}, 0, "Ghost");
    ghost.SetLayer(7);
    Capsule.StoppedBy = ~(1u << 7);
    Feeler& feeler = Walker.Add<Feeler>();
    feeler.AtTouch = [&](const CapsuleTouch& touch)
    { touch.Other.Self().DestroyNow(), Walker.Destroy(), Capsule.SetEnabled(false); };
    Capsule.Move({0, -0.1f, 1});
    EXPECT_EQ(feeler.Names, std::vector<std::string>{"Lift"});
    EXPECT_FALSE(Capsule.Move({0, -1, 0}).Below); // since it is disabled
    App.Frames(2);
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(CharacterCapsuleTest, ADashThatIsTurnedAsideStopsAtTheNextWall)
{
    block({-50, -1, -50}, {50, 0, 50});
    block({-10, 0, 1}, {10, 5, 1.2f}).SetEuler({0, -45, 0}); // deflects it to the right
    block({1.5f, 0, -10}, {1.7f, 5, 10});
    Capsule.Move({0, -0.01f, 6});
    EXPECT_NEAR(Walker.Position().X, 1, 0.01f);
}

TEST_F(CharacterCapsuleTest, WhateverIsOnTopOfALargeOnePushesItThroughNoFloor)
{
    block({-20, -0.3f, -20}, {20, 0, 20});
    Capsule.SetRadius(2);
    Capsule.SetHeight(4);
    Capsule.SetCentre({0, 2, 0});
    Object& weight = block({-1, 5, -1}, {1, 9, 1});
    weight.SetPosition({0, 3.6f, 0});
    walk({}, 60);
    EXPECT_NEAR(Walker.Position().Y, 0, 0.1f);
}

/// Moves among boxes, hulls and triangles. It must neither sink into anything nor leave the room.
TEST_F(CharacterCapsuleTest, NeverGoesThroughAnything)
{
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f})
        {
            Vector3 least(-10, -10, -10), most(10, 10, 10);
            (side < 0 ? most : least)[axis] = side * 9;
            block(least, most);
        }
    auto point = [&](float reach) {
        return Vector3(App.Chance.Float(-reach, reach), App.Chance.Float(-reach, reach),
                       App.Chance.Float(-reach, reach));
    };
    std::vector<Object*> all;
    for (int i = 0; i < 60; ++i)
    {
        Object& thing = App.World.Create("Thing");
        Vector3 at = point(9);
        if (at.Length() < 4)
            at = at.Unit() * 4; // leaves space to start in
        thing.SetPose(at, Quaternion::FromEuler(point(180)));
        if (i % 3 == 0)
            thing.Add<BoxCollider>().SetSize({1, 2, 3});
        else
        {
            std::vector<Vector3> points;
            for (int k = 0; k < 20; ++k)
                points.push_back(point(1).Unit() * 1.5f);
            MeshCollider& mesh = thing.Add<MeshCollider>();
            if (i % 3 == 1)
                mesh.SetHull(points);
            else
                mesh.SetTriangles(std::vector<Vector3>{points[0], points[1], points[2]},
                                  std::vector<uint32_t>{0, 1, 2});
        }
    }
    Walker.SetPosition({0, -1, 0});
    Walker.SetLayer(7); // so that casts can ignore it
    int stuck = 0;
    for (int i = 0; i < 6000; ++i)
    {
        Vector3 before = Walker.Position();
        Vector3 way = Vector3(std::sin(i / 40 * 2.4f), 0, std::cos(i / 40 * 2.4f)) * 0.15f;
        way.Y = i % 200 < 30 ? 0.3f : -0.2f;
        Capsule.Move(way);
        ASSERT_LT(Distance(before, Walker.Position()), 1.2f) << i;
        Bounds box = Capsule.Box();
        ASSERT_TRUE(box.Min.X > -9.1f && box.Min.Y > -9.1f && box.Min.Z > -9.1f && box.Max.X < 9.1f &&
                    box.Max.Y < 9.1f && box.Max.Z < 9.1f)
            << i;
        const Vector3 hips = Walker.Position() + Vector3(0, 0.5f, 0);
        ASSERT_FALSE(App.Get<Physics>().First(Cast::Along(hips, Vector3::Up(), 1).Ball(0.4f).In(~(1u << 7)))) << i;
        stuck += Distance(before, Walker.Position()) < 0.0001f;
    }
    EXPECT_LT(stuck, 3000);
}

} // namespace tarnwick
