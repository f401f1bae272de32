#include "engine/app/TestApp.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class CastTest : public testing::Test
{
protected:
    template <class C = BoxCollider>
    C& make(const std::string& name, const Vector3& at)
    {
        Object& object = App.World.Create(name);
        object.SetPosition(at);
        return object.Add<C>();
    }
    std::string names(const Cast& cast, size_t room = 10)
    {
        std::vector<Hit> hits(room);
        std::string all;
        for (const Hit& hit : Rays.All(cast, hits))
            all += hit.What().Name + " ";
        return all;
    }
    TestApp App;
    Physics& Rays = App.Get<Physics>();
};
} // namespace

TEST_F(CastTest, RaysAndBallsMeetEveryShapeExactly)
{
    make<BoxCollider>("Box", {0, 0, 10});
    make<SphereCollider>("Ball", {10, 0, 10});
    make<CapsuleCollider>("Capsule", {20, 0, 10});
    std::vector<Vector3> cube;
    for (int i = 0; i < 8; ++i)
        cube.push_back(Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1) * 0.5f);
    make<MeshCollider>("Hull", {30, 0, 10}).SetHull(cube);
    Vector3 wall[] = {{-5, -5, 0}, {5, -5, 0}, {0, 5, 0}};
    uint32_t one[] = {0, 2, 1};
    make<MeshCollider>("Triangle", {40, 0, 9.5f}).SetTriangles(wall, one);
    for (float x : {0.0f, 10.0f, 20.0f, 30.0f, 40.0f})
        for (float length : {20.0f, Cast::Unlimited})
        {
            Hit ray = Rays.First(Cast::Along({x, 0.1f, 0}, {0, 0, 1}, length));
            ASSERT_TRUE(ray) << x;
            EXPECT_NEAR(ray.Distance, 9.5f, x == 10 ? 0.02f : 0.002f) << x;
            EXPECT_LT(ray.Normal.Z, -0.97f) << x;
            EXPECT_LT(Distance(ray.Point, {x, 0.1f, ray.Distance}), 0.001f) << x;
            Hit ball = Rays.First(Cast::Along({x, 0, 0}, {0, 0, 1}, length).Ball(0.4f));
            ASSERT_TRUE(ball) << x;
            EXPECT_NEAR(ball.Distance, 9.1f, 0.003f) << x;
            EXPECT_LT(Distance(ball.Point, {x, 0, 9.5f}), 0.005f) << x;
            EXPECT_FALSE(Rays.First(Cast::Along({x, 0, 0}, {0, 0, 1}, 9)));
            EXPECT_FALSE(Rays.First(Cast::Along({x, 0, 0}, {0, 0, 1}, 9).Ball(0.4f)));
            EXPECT_FALSE(Rays.First(Cast::Along({x, 0, 0}, {0, 0, -1}, length)));
        }
    // A ball that just touches the edge, and one that just misses it.
    EXPECT_TRUE(Rays.First(Cast::Along({0.85f, 0, 0}, {0, 0, 1}).Ball(0.4f)));
    EXPECT_FALSE(Rays.First(Cast::Along({0.95f, 0, 0}, {0, 0, 1}).Ball(0.4f)));
    // If it starts inside a collider, a ray hits nothing, but a ball hits everything around it.
    EXPECT_FALSE(Rays.First(Cast::Along({0, 0, 10}, {0, 0, 1}, 5)));
    Hit inside = Rays.First(Cast::Along({0, 0.2f, 10}, {0, 0, 1}, 5).Ball(0.3f));
    ASSERT_TRUE(inside);
    EXPECT_EQ(inside.Distance, 0);
}

TEST_F(CastTest, AllHitsInTheOrderAskedFor)
{
    for (int i = 0; i < 6; ++i)
        make(std::string(1, static_cast<char>('A' + i)), {0, 0, 10.0f - 2.0f * static_cast<float>(i / 2)})
            .SetTrigger(i == 2);
    Cast cast = Cast::Between({0, 0, 0}, {0, 0, 20});
    EXPECT_EQ(names(cast), "E F D A B "); // equally distant ones in the order of creation
    EXPECT_EQ(names(cast.WithTriggers()), "E F C D A B ");
    EXPECT_EQ(names(cast, 3), "E F C ");
    EXPECT_EQ(names(Cast(cast).FarthestFirst(), 5), "A C D E F ");
    EXPECT_EQ(Rays.First(cast).What().Name, "E");
    App.World.FindNamed("E")->SetLayer(5);
    EXPECT_EQ(names(cast.In(1u << 5)), "E ");
    App.World.FindNamed("E")->SetLayer(6);
    EXPECT_EQ(names(cast), "");
}

TEST_F(CastTest, SeesWhatWasWrittenJustBefore)
{
    BoxCollider& box = make("Box", {0, 0, 10});
    Object& parent = App.World.Create("Parent");
    box.Self().SetParent(&parent);
    Cast cast = Cast::Along({0, 0, 0}, {0, 0, 1});
    EXPECT_NEAR(Rays.First(cast).Distance, 9.5f, 0.001f);
    parent.SetLocalScale({1, 1, 2});
    EXPECT_NEAR(Rays.First(cast).Distance, 19, 0.001f);
    EXPECT_NEAR(box.Box().Size().Z, 2, 0.001f);
    parent.SetLocalEuler({0, 90, 0});
    EXPECT_FALSE(Rays.First(cast));
    EXPECT_NEAR(Rays.First(Cast::Along({}, {1, 0, 0})).Distance, 19, 0.001f);
    parent.SetLocalScale({-1, 1, 1}); // mirrored, like left arms
    parent.SetLocalEuler({});
    box.SetCentre({3, 0, 0});
    EXPECT_NEAR(Rays.First(Cast::Along({-3, 0, 0}, {0, 0, 1})).Distance, 9.5f, 0.001f);
    Object& copy = App.World.Instantiate(parent, Vector3(0, 100, 0));
    EXPECT_LT(Distance(copy.Child(0).Find<Collider>()->Box().Centre(), {-3, 100, 10}), 0.001f);
    float distance = -1;
    Bounds at = box.Box();
    EXPECT_TRUE(box.RayMeetsBox({{-3, 0, 0}, {0, 0, 1}}, distance));
    EXPECT_NEAR(distance, 9.5f, 0.001f);
    EXPECT_FALSE(box.RayMeetsBox({at.Centre(), {0, 0, 1}}, distance));
    EXPECT_EQ(distance, 0);
}

TEST_F(CastTest, APoseThatIsNoNumberHidesNobodyElse)
{
    for (int i = 0; i < 8; ++i)
        make("Box", {static_cast<float>(i) * 2, 0, 10});
    Object& lost = make("Lost", {0, 0, 5}).Self();
    App.Frames();
    lost.SetPosition(Vector3::One() * std::nanf(""));
    App.Frames();
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(names(Cast::Along({static_cast<float>(i) * 2, 0, 0}, {0, 0, 1})), "Box ") << i;
    lost.SetPosition({0, 0, 5});
    EXPECT_EQ(names(Cast::Along({}, {0, 0, 1})), "Lost Box ");
}

TEST_F(CastTest, TheSlopeOfAWedgeIsSolidWhateverItsMeasures)
{
    // The slope passes through the middle of the wedge's bounding box.
    for (int i = 0; i < 40; ++i)
    {
        const Vector3 size(3 + static_cast<float>(i % 7) * 1.3f, 2.4f + static_cast<float>(i % 5) * 0.9f,
                           6.4f + static_cast<float>(i) * 0.31f);
        const float x = static_cast<float>(i) * 20;
        make<MeshCollider>("Wedge", {x, 0, 0})
            .SetHull(std::vector<Vector3>{
                {0, 0, 0}, {size.X, 0, 0}, {0, 0, size.Z}, {size.X, 0, size.Z}, {0, size.Y, size.Z}, size});
        const Hit hit = Rays.First(Cast::Along({x + size.X / 3, 20, size.Z / 4}, {0, -1, 0}, 30));
        ASSERT_TRUE(hit) << size.X << " " << size.Y << " " << size.Z;
        EXPECT_NEAR(hit.Point.Y, size.Y / 4, 0.02f) << size.X << " " << size.Y << " " << size.Z;
    }
}

} // namespace tarnwick
