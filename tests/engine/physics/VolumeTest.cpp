#include "engine/app/TestApp.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Records what its volume touches.
class Diary : public Component
{
public:
    std::string Lines;
    std::function<void(Collider&)> AtEnter;
    void OnTriggerEnter(Collider& other) override
    {
        Lines += "+" + other.Name() + " ";
        if (AtEnter)
            AtEnter(other);
    }
    void OnTriggerStay(Collider& other) override { Lines += "=" + other.Name() + " "; }
    void OnTriggerExit(Collider& other) override { Lines += "-" + other.Name() + " "; }
    std::string Take() { return std::exchange(Lines, {}); }
};

class VolumeTest : public testing::Test
{
protected:
    BoxCollider& box(const char* name, const Vector3& at, bool trigger = false, Object* parent = nullptr)
    {
        Object& object = App.World.Create(name, parent);
        object.SetPosition(at);
        BoxCollider& box = object.Add<BoxCollider>();
        box.SetTrigger(trigger);
        return box;
    }
    TestApp App;
};
} // namespace

TEST_F(VolumeTest, EveryPairIsReportedInOrderOfCreation)
{
    Object& robot = App.World.Create("Robot");
    robot.Add<RigidBody>().SetKinematic(true);
    box("Arm", {0.2f, 0, 0}, true, &robot); // part of the same robot, so it does not count
    Diary& blade = box("Blade", {}, true, &robot).Self().Add<Diary>();
    box("Block", {0.4f, 0, 0}); // static
    Object& other = box("Shield", {0, -0.4f, 0}, true).Self();
    other.Add<RigidBody>().SetKinematic(true);
    Diary& shield = other.Add<Diary>();
    SphereCollider& ball = App.World.Create("Ball").Add<SphereCollider>();
    ball.Self().SetPosition({0.9f, 0.9f, 0}); // only its bounding box overlaps
    blade.AtEnter = [](Collider& met)
    {
        if (met.Name() == "Arm")
            throw std::runtime_error("a listener that fails");
    };
    App.Frames();
    EXPECT_EQ(blade.Take(), "+Arm +Block +Shield ");
    EXPECT_EQ(shield.Take(), "+Arm +Blade +Block ");
    EXPECT_EQ(App.Errors.size(), 1u);
    App.Errors.clear();
    App.Frames();
    EXPECT_EQ(blade.Take(), "=Arm =Block =Shield ");
    ball.SetRadius(1);
    other.SetPosition({0, 30, 0});
    App.Frames();
    EXPECT_EQ(blade.Take(), "-Shield +Ball =Arm =Block ");
    robot.SetPosition({0, 0, 50});
    App.Frames();
    EXPECT_EQ(blade.Take(), "-Block -Ball =Arm ");
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(VolumeTest, AListenerThatComesLateHearsWhatLiesThereAlready)
{
    box("Arm", {}, true);
    Object &zone = box("Zone", {}, true).Self(), &block = box("Block", {}).Self();
    App.Frames(2);
    Diary &ofZone = zone.Add<Diary>(), &ofBlock = block.Add<Diary>();
    App.Frames();
    EXPECT_EQ(ofZone.Take(), "+Arm +Block ");
    EXPECT_EQ(ofBlock.Take(), "+Arm +Zone ");
}

TEST_F(VolumeTest, ACastBetweenTwoStepsHidesNoMeeting)
{
    Diary& zone = box("Zone", {}, true).Self().Add<Diary>();
    Object& piece = box("Piece", {1.1f, 0, 0}).Self();
    App.Frames(2);
    EXPECT_EQ(zone.Take(), "");
    piece.SetPosition({0.9f, 0, 0});
    App.Get<Physics>().First(Cast::Between({5, 0, 0}, {-5, 0, 0})); // the cast updates everything that has moved
    App.Frames();
    EXPECT_EQ(zone.Take(), "+Piece ");
}

TEST_F(VolumeTest, AHeapDoesNotPairAllWithAllAndStillMeetsWhatFallsIntoIt)
{
    constexpr long heap = 600;
    for (int i = 1; i < heap; ++i)
        box("Heap", {}, true).Self().Add<Diary>();
    Diary& last = box("Last", {}, true).Self().Add<Diary>();
    App.Frames();
    EXPECT_LT(std::ranges::count(last.Take(), '+'), heap - 1);
    Object& falling = box("Falling", {}).Self();
    falling.Add<RigidBody>();
    Diary& fall = falling.Add<Diary>();
    App.Frames();
    EXPECT_EQ(std::ranges::count(fall.Take(), '+'), heap);
}

TEST_F(VolumeTest, SwitchingAndDestroying)
{
    BoxCollider& blade = box("Blade", {}, true);
    Diary& diary = blade.Self().Add<Diary>();
    BoxCollider& block = box("Block", {0.5f, 0, 0});
    BoxCollider& wall = box("Wall", {0, 0, 0.5f});
    blade.SetEnabled(false);
    App.Frames(2);
    EXPECT_EQ(diary.Take(), "");
    blade.SetEnabled(true);
    App.Frames();
    EXPECT_EQ(diary.Take(), "+Block +Wall ");
    blade.SetEnabled(false); // disabling reports no exit, so enabling reports the entry again
    blade.SetEnabled(true);
    App.Frames();
    EXPECT_EQ(diary.Take(), "+Block +Wall ");
    block.Self().Destroy();
    wall.Self().SetActive(false);
    App.Frames(2);
    EXPECT_EQ(diary.Take(), "=Block ");
    wall.Self().SetActive(true);
    diary.AtEnter = [](Collider& other) { other.Self().DestroyNow(); };
    box("Late", {0.1f, 0, 0});
    App.Frames();
    EXPECT_EQ(diary.Take(), "+Wall +Late ");
    App.Frames();
    EXPECT_EQ(diary.Take(), "");
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(VolumeTest, ARebuiltColliderStaysTheSame)
{
    Diary& zone = box("Zone", {}, true).Self().Add<Diary>();
    Object& robot = App.World.Create("Robot");
    Object& part = App.World.Create("Chunk", &App.World.Create("Part", &robot));
    MeshCollider& chunk = part.Add<MeshCollider>();
    App.Frames();
    EXPECT_EQ(zone.Take(), ""); // it has no shape yet
    std::vector<Vector3> cube;
    for (int i = 0; i < 8; ++i)
        cube.push_back(Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1) * 0.5f);
    chunk.SetHull(cube);
    EXPECT_LT(Distance(chunk.Box().Size(), Vector3::One()), 0.001f);
    App.Frames();
    EXPECT_EQ(zone.Take(), "+Chunk ");
    for (Vector3& corner : cube)
        corner.X = std::max(corner.X, 0.0f);
    chunk.SetHull(cube);
    robot.SetLocalScale({2, 1, 1});
    EXPECT_LT(Distance(chunk.Box().Size(), {1, 1, 1}), 0.001f);
    App.Frames();
    EXPECT_EQ(zone.Take(), "=Chunk ");
    robot.SetPosition({-1.6f, 0, 0}); // the half that was cut off would still touch the zone
    App.Frames();
    EXPECT_EQ(zone.Take(), "-Chunk ");
    robot.SetPosition({});
    App.Frames();
    zone.Take();
    chunk.SetHull({});
    App.Frames();
    EXPECT_EQ(zone.Take(), "");
    EXPECT_TRUE(chunk.Box().IsEmpty());
}

TEST_F(VolumeTest, LayersSayWhoMeets)
{
    App.Layers.SetMeet(8, 0, false);
    BoxCollider& zone = box("Zone", {}, true);
    Diary& diary = zone.Self().Add<Diary>();
    Object& ghost = box("Ghost", {}).Self();
    ghost.SetLayer(8);
    App.Frames();
    EXPECT_EQ(diary.Take(), "");
    ghost.SetLayer(0);
    App.Frames();
    EXPECT_EQ(diary.Take(), "+Ghost ");
}

} // namespace tarnwick
