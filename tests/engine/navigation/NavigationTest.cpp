#include "engine/app/TestApp.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationTiles.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class NavigationTest : public testing::Test
{
protected:
    TestApp app;
    NavigationMesh& mesh = app.World.Create("Mesh").Add<NavigationMesh>();

    void SetUp() override
    {
        mesh.Layers = {"Default"};
        mesh.ForcedBounds = Bounds::Around({}, {80, 40, 80});
    }
    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    Object& at(const Vector3& position)
    {
        Object& object = app.World.Create("Thing");
        object.SetPosition(position);
        return object;
    }
    BoxCollider& box(const Vector3& centre, const Vector3& size)
    {
        BoxCollider& collider = at(centre).Add<BoxCollider>();
        collider.SetSize(size);
        return collider;
    }
    void floor() { box({0, -1, 0}, {70, 2, 70}); }
    void scan()
    {
        mesh.Start(mesh.Scan());
        ASSERT_TRUE(app.RunUntil([&] { return !mesh.IsScanning(); }));
    }
    /// Returns the length of the path, or a negative number if it does not reach its goal.
    float length(const Vector3& from, const Vector3& to) const
    {
        const std::vector<NavigationPath::Point> points = mesh.FindPath(from, to).Points;
        float sum = 0;
        for (size_t i = 1; i < points.size(); ++i)
            sum += Distance(points[i].Position, points[i - 1].Position);
        return !points.empty() && Distance(points.back().Position, to) < 1 ? sum : -1;
    }
};

TEST_F(NavigationTest, WaysGoRoundWhatIsFixedAndSolidAndThroughAllElse)
{
    floor();
    BoxCollider& wall = box({0, 3, 0}, {40, 6, 2});
    const Vector3 from(0, 0, -10), to(0, 0, 10);
    scan();
    EXPECT_NEAR(length(from, to), 2 * std::hypot(21, 8) + 4, 2.5f);
    for (const NavigationPath::Point& point : mesh.FindPath(from, to).Points)
        EXPECT_GT(Distance(wall.Box().ClosestPoint(point.Position), point.Position), 0.8f) << "room for a robot";

    wall.SetTrigger(true);
    scan();
    EXPECT_NEAR(length(from, to), 20, 0.5f);
    wall.SetTrigger(false);
    wall.Self().Add<RigidBody>();
    scan();
    EXPECT_NEAR(length(from, to), 20, 0.5f);
}

TEST_F(NavigationTest, OverOpenGroundAWayIsStraightButUnderARoofItIsNoWayUp)
{
    floor();
    scan();
    for (float x = -30; x <= 30; x += 7.5f)
        for (float z = -30; z <= 30; z += 7.5f)
            EXPECT_EQ(mesh.FindPath({-29, 0, -26}, {x, 0, z}).Points.size(), 2u) << x << ", " << z;
    box({0, 8, 0}, {20, 1, 20});
    scan();
    EXPECT_LT(length({-30, 0, 0}, {0, 8.5f, 0}), 0);
}

TEST_F(NavigationTest, AWayIsStraightWhereNothingStandsInItAndOnlyThere)
{
    floor();
    Random chance(3);
    for (int i = 0; i < 30; ++i)
    {
        BoxCollider& post = box(chance.Vector({-30, 3, -30}, {30, 3, 30}), {chance.Float(1, 6), 6, chance.Float(1, 3)});
        post.Self().SetRotation(Quaternion::FromEuler({0, chance.Float(0, 180), 0}));
    }
    scan();
    int straight = 0, bent = 0;
    for (int i = 0; i < 3000; ++i)
    {
        const Vector3 from = chance.Vector({-33, 0, -33}, {33, 0, 33}), to = chance.Vector({-33, 0, -33}, {33, 0, 33});
        const Vector3 hip(0, 3, 0);
        const auto isFree = [&](const Vector3& start, const Vector3& end, float room)
        { return !app.Get<Physics>().First(Cast::Between(start + hip, end + hip * 1.1f).Ball(room)); };
        const bool isOpen = isFree(from, to, 2), isBlocked = !isFree(from, to, 0.1f);
        if (isOpen == isBlocked || !isFree(from, from, 2) || !isFree(to, to, 2))
            continue;
        ++(isOpen ? straight : bent);
        EXPECT_EQ(mesh.FindPath(from, to).Points.size() == 2, isOpen) << i;
    }
    EXPECT_GT(std::min(straight, bent), 300);
}

TEST_F(NavigationTest, RampsOfEveryKindLeadUpUnlessTheyAreTooSteep)
{
    floor();
    box({0, 4, 20}, {20, 8, 20});
    const Vector3 from(0, 0, -20), top(0, 8, 20);
    const auto wedge = [](float foot) -> std::vector<Vector3> {
        return {{-5, 0, foot}, {5, 0, foot}, {-5, 8, 10}, {5, 8, 10}, {-5, 0, 10}, {5, 0, 10}};
    };
    MeshCollider& ramp = at({}).Add<MeshCollider>();
    ramp.SetHull(wedge(-8));
    scan();
    EXPECT_NEAR(length(from, top), 41, 2);
    ramp.SetTriangles(wedge(-8), std::vector<uint32_t>{0, 1, 2, 2, 1, 3});
    scan();
    EXPECT_NEAR(length(from, top), 41, 2);
    ramp.SetHull(wedge(5));
    scan();
    EXPECT_LT(length(from, top), 0);
}

TEST_F(NavigationTest, ALinkJoinsTwoFloorsAndSaysWhereItEnds)
{
    box({-20, 5, 0}, {20, 2, 20});
    box({20, -1, 0}, {20, 2, 20});
    const Vector3 high(-25, 6, 0), low(25, 0, 0);
    NavigationLink& link = at({-12, 6, 5}).Add<NavigationLink>();
    link.End = at({12, 0, 5});
    const auto linkEnds = [&](const Vector3& from, const Vector3& to)
    {
        std::vector<Object*> ends;
        for (const NavigationPath::Point& point : mesh.FindPath(from, to).Points)
            if (point.LinkEnd)
                ends.push_back(point.LinkEnd);
        return ends;
    };
    scan();
    EXPECT_EQ(linkEnds(high, low), std::vector{link.End.Get()});
    EXPECT_EQ(linkEnds(low, high), std::vector{&link.Self()});

    link.OneWay = true;
    scan();
    EXPECT_GT(length(high, low), 0);
    EXPECT_LT(length(low, high), 0);
}

TEST_F(NavigationTest, TheOldGroundHoldsUntilAScanOrAnUpdateIsThrough)
{
    const Vector3 from(0, 0, -10), to(0, 0, 10);
    floor();
    const auto early = mesh.StartPath(from, to);
    EXPECT_FALSE(early->IsDone);
    app.Frames();
    EXPECT_TRUE(early->IsDone && early->Points.empty());

    scan();
    BoxCollider& wall = box({0, 3, 0}, {40, 6, 2});
    Running stopped = mesh.Start(mesh.Scan());
    app.Frames(12);
    ASSERT_TRUE(mesh.IsScanning());
    stopped.Stop();
    app.Frames();
    EXPECT_FALSE(mesh.IsScanning());
    EXPECT_NEAR(length(from, to), 20, 0.5f);

    mesh.UpdateRegion(wall.Box());
    app.RunFor(1);
    EXPECT_GT(length(from, to), 40);
}

TEST_F(NavigationTest, SenselessRegionsAndPlacesGiveNoWay)
{
    floor();
    const float nothing = std::numeric_limits<float>::quiet_NaN();
    for (const Bounds& region : {Bounds(), Bounds::Around({}, {nothing, 1, 1}), Bounds::Around({}, {1e9f, 1e9f, 1e9f})})
    {
        mesh.ForcedBounds = region;
        scan();
        EXPECT_LT(length({}, {nothing, 0, 0}), 0);
        EXPECT_LT(length({}, {1e30f, 0, 0}), 0);
    }
    EXPECT_NEAR(length({}, {10, 0, 0}), 10, 0.5f) << "the middle of a huge region is scanned";
}
} // namespace

TEST_F(NavigationTest, NoWayLeadsThroughWhatIsToBeAvoided)
{
    floor();
    app.Frames();
    const Bounds region = Bounds::Around({}, {80, 40, 80}), lake = Bounds::Around({}, {40, 2, 10});
    NavigationTiles tiles(NavigationWalker(), app.Layers.Mask({"Default"}), region);
    tiles.Avoid(lake);
    for (Routine building = tiles.Build(region); building.Advance();)
        ;
    const std::vector<NavigationPath::Point> way = tiles.FindWay({0, 0, -15}, {0, 0, 15});
    ASSERT_GT(way.size(), 2u);
    for (const NavigationPath::Point& point : way)
        EXPECT_FALSE(lake.Contains(point.Position));
    EXPECT_LT(Distance(way.back().Position, {0, 0, 15}), 1);
}

} // namespace tarnwick
