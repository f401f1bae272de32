#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "level/hazards/ConveyorBelt.h"
#include "level/hazards/JumpPad.h"
#include "level/hazards/MovingPlatform.h"
#include "tests/robot/character/Stage.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class WalkingTest : public testing::Test
{
protected:
    SoloStage stage;
    TestApp& app = stage.Own;

    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }
};

TEST_F(WalkingTest, GoesAtFullSpeedFromTheFirstTickToTheLast)
{
    FirstPersonMover& robot = stage.Spawn();
    const Vector3 start = robot.Position();
    robot.SetUpKeyDown(true);
    app.Frames();
    EXPECT_NEAR(robot.Position().Z - start.Z, Stage::Speed * step, 0.001f);
    app.Frames(59);
    EXPECT_NEAR(robot.Position().Z - start.Z, Stage::Speed, 0.01f);
    EXPECT_NEAR(robot.Position().Y, start.Y, 0.001f);
    EXPECT_TRUE(robot.GetState()->IsMoving);
    robot.SetUpKeyDown(false);
    const Vector3 end = robot.Position();
    app.Frames(2);
    EXPECT_NEAR(Distance(robot.Position(), end), 0, 0.0001f);
    EXPECT_FALSE(robot.GetState()->IsMoving);
}

TEST_F(WalkingTest, GoesWhereItsKeysSay)
{
    struct
    {
        float Vertical, Horizontal;
        bool Partial;
        Vector3 Way; // the distance in a second, as a factor of the speed
    } cases[] = {
        {0.5f, 0, false, {}},
        {0.6f, 0, false, {0, 0, 1}},
        {0.6f, 0, true, {0, 0, 0.6f}},
        {-1, 0, false, {0, 0, -1}},
        {0, -0.8f, false, {-1, 0, 0}},
        {1, 1, false, {std::sqrt(0.5f), 0, std::sqrt(0.5f)}},
        // Values that a manipulated message could contain.
        {900, 0, true, {0, 0, 1}},
        {std::nanf(""), std::numeric_limits<float>::infinity(), true, {}},
    };
    FirstPersonMover& robot = stage.Spawn();
    for (const auto& one : cases)
    {
        robot.SupportPartialMoveSpeed = one.Partial;
        robot.SetVerticalMovement(one.Vertical);
        robot.SetHorizontalMovement(one.Horizontal);
        const Vector3 start = robot.Position();
        app.Frames(30);
        EXPECT_NEAR(Distance((robot.Position() - start) * 2 / Stage::Speed, one.Way), 0, 0.01f)
            << one.Vertical << " " << one.Horizontal;
    }
}

TEST_F(WalkingTest, JumpsAsHighAsItsSpeedSaysAndOnlyFromTheGround)
{
    FirstPersonMover& robot = stage.Spawn();
    const float ground = robot.Position().Y;
    robot.SetJumpKeyDown(true);
    float highest = 0;
    int ticks = 0;
    do
    {
        app.Frames();
        if (ticks == 10)
            robot.SetJumpKeyDown(true); // has no effect in the air
        highest = std::max(highest, robot.Position().Y - ground);
    } while (++ticks < 120 && robot.IsJumping());
    // The speed changes between ticks, so the height is the sum of all steps.
    float expected = 0;
    for (float speed = Stage::JumpSpeed; speed > 0; speed += Stage::Gravity * step)
        expected += speed * step;
    EXPECT_NEAR(highest, expected, 0.002f);
    EXPECT_NEAR(ticks, 2 * Stage::JumpSpeed / -Stage::Gravity * 60, 3);
    EXPECT_NEAR(robot.Position().Y, ground, 0.01f);
}

TEST_F(WalkingTest, JumpsAMomentAfterTheEdge)
{
    // A tenth of a second is six ticks. The robot notices the edge one tick late.
    for (int late : {1, 5, 6, 12})
    {
        Object& ledge = stage.Block({0, 7.5f, -10}, {10, 2.5f, 20});
        FirstPersonMover& robot = stage.Spawn({0, 8.75f, -0.75f});
        robot.SetUpKeyDown(true);
        EXPECT_TRUE(app.RunUntil([&] { return !robot.WasOnGroundLastMove(); }, 2));
        app.Frames(late - 1);
        robot.SetJumpKeyDown(true);
        app.Frames();
        EXPECT_EQ(robot.IsJumping(), late <= 5) << late;
        robot.Self().DestroyNow();
        ledge.DestroyNow();
    }
}

TEST_F(WalkingTest, JumpsFromAnEdgeAsAGiantToo)
{
    FirstPersonMover& robot = stage.Spawn({0, 8.75f, 0});
    robot.Self().SetLocalScale(Vector3::One() * 1.5f);
    stage.Block({0, 7.5f, -10}, {10, 2.5f, 20});
    robot.Self().SetPosition({0, 8.75f, 0.8f});
    app.Frames(30);
    EXPECT_TRUE(robot.WasOnGroundLastMove());
    EXPECT_GT(robot.Position().Y, 8);
    robot.SetJumpKeyDown(true);
    app.Frames();
    EXPECT_TRUE(robot.IsJumping());
}

TEST_F(WalkingTest, WalksUpGentleSlopesAndSlidesDownSteepOnes)
{
    for (float degrees : {15.0f, 30.0f, 44.0f})
    {
        Object& ramp = stage.Ramp(degrees);
        FirstPersonMover& robot = stage.Spawn({0, 0, -3});
        robot.SetUpKeyDown(true);
        app.Frames(45);
        const Vector3 start = robot.Position();
        float shortest = 100, longest = 0;
        for (int i = 0; i < 60; ++i)
        {
            const Vector3 before = robot.Position();
            app.Frames();
            const float way = robot.Position().Z - before.Z;
            shortest = std::min(shortest, way), longest = std::max(longest, way);
            EXPECT_TRUE(robot.WasOnGroundLastMove()) << degrees << " tick " << i;
        }
        EXPECT_GT(robot.Position().Z - start.Z, 4.5f) << degrees;
        EXPECT_LT(longest - shortest, 0.01f) << degrees; // it moves smoothly
        // Walks down again, without leaving the ground.
        robot.SetUpKeyDown(false), robot.SetDownKeyDown(true);
        app.Frames(2);
        for (int i = 0; i < 30; ++i)
        {
            app.Frames();
            EXPECT_TRUE(robot.WasOnGroundLastMove()) << degrees << " down, tick " << i;
        }
        robot.SetDownKeyDown(false);
        const Vector3 rest = robot.Position();
        app.Frames(60);
        EXPECT_LT(Distance(robot.Position(), rest), 0.02f) << degrees; // it stands still
        robot.Self().DestroyNow();
        ramp.DestroyNow();
    }
    stage.Ramp(46);
    const float height = 15;
    FirstPersonMover& robot = stage.Spawn({0, height + 1.25f, height / std::tan(46 * DegreesToRadians)});
    robot.SetUpKeyDown(true);
    app.Frames(90);
    EXPECT_LT(robot.Position().Y, height / 2);
    app.Frames(240);
    EXPECT_LT(robot.Position().Y, 2.5f); // and never gets up again
}

TEST_F(WalkingTest, ClimbsStepsWithoutAHitch)
{
    for (int i = 0; i < 8; ++i)
        stage.Block({0, 0.25f + i * 0.25f, 25 + i * 1.25f}, {10, 0.5f + i * 0.5f, 50});
    FirstPersonMover& robot = stage.Spawn({0, 0, -4.5f});
    robot.SetUpKeyDown(true);
    Vector3 before = robot.Position();
    for (int i = 0; i < 90; ++i)
    {
        app.Frames();
        const Vector3 way = robot.Position() - before;
        before = robot.Position();
        EXPECT_GT(way.Y, -0.03f) << i;
        EXPECT_LT(way.Y, 0.75f) << i;
        EXPECT_GT(way.Z, Stage::Speed * step * 0.5f) << i;
        EXPECT_TRUE(robot.WasOnGroundLastMove()) << i;
    }
    EXPECT_NEAR(robot.Position().Y, 4, 0.05f);
    // Walks down again, and stays on its feet.
    robot.SetUpKeyDown(false), robot.SetDownKeyDown(true);
    app.Frames(2);
    for (int i = 0; i < 88; ++i)
    {
        app.Frames();
        EXPECT_TRUE(robot.WasOnGroundLastMove()) << i << " down";
    }
    EXPECT_NEAR(robot.Position().Y, 0, 0.05f);
}

TEST_F(WalkingTest, GetsOutOfWhatItIsWedgedIn)
{
    // Two steep slopes that meet below it, or two edges slightly too close together to fall through.
    stage.Block({-5, 7.5f, 0}, {15, 2.5f, 100}, {0, 0, -60});
    stage.Block({5, 7.5f, 0}, {15, 2.5f, 100}, {0, 0, 60});
    stage.Block({50 - 5.81f, 5, 0}, {10, 10, 100});
    stage.Block({50 + 5.81f, 5, 0}, {10, 10, 100});
    for (float x : {0, 50})
    {
        FirstPersonMover& robot = stage.Spawn({x, 12.5f, 0});
        app.Frames(120);
        const Vector3 rest = robot.Position();
        EXPECT_GT(rest.Y, 0.75f) << x;
        EXPECT_LT(robot.GetVelocity().Length(), 1) << x;
        robot.SetUpKeyDown(true);
        app.Frames(30);
        EXPECT_GT(robot.Position().Z, 4.5f) << x;
        robot.SetJumpKeyDown(true);
        app.Frames(15);
        EXPECT_GT(robot.Position().Y, rest.Y + 2.25f) << x;
    }
}

TEST_F(WalkingTest, KeepsItsDistanceFromOthers)
{
    FirstPersonMover& other = stage.Spawn({0, 0, 7.5f});
    FirstPersonMover& robot = stage.Spawn();
    robot.SetUpKeyDown(true);
    app.Frames(60);
    EXPECT_NEAR(Distance(robot.Position(), other.Position()), 2.2f, 0.01f); // the sum of both radii
}

/// From now on, the object moves at that speed from its current position.
void setOff(Object& object, const Vector3& speed)
{
    auto& platform = object.Add<MovingPlatform>();
    platform.TravelX = speed.X * 100, platform.TravelY = speed.Y * 100, platform.TravelZ = speed.Z * 100;
    platform.CreateStateIfNetworkRunning();
    platform.OverrideTimeAndStartMoving(100);
}

TEST_F(WalkingTest, RidesOnPlatforms)
{
    for (const Vector3& speed : {Vector3(7.5f, 0, 0), Vector3(0, 5, 0), Vector3(0, -10, 0), Vector3(0, -14, 5)})
    {
        Object& platform = app.World.Create("Platform");
        platform.SetPosition({0, 50, 0});
        Object& floor = stage.Block({0, 49, 0}, {15, 2, 15});
        floor.SetParent(&platform);
        FirstPersonMover& robot = stage.Spawn({0, 50, 0});
        setOff(platform, speed);
        app.Frames(10);
        const Vector3 offset = robot.Position() - platform.Position();
        app.Frames(60);
        EXPECT_LT(Distance(robot.Position() - platform.Position(), offset), 0.05f) << speed.X << " " << speed.Y;
        // The platform's speed is added to the jump's.
        robot.SetJumpKeyDown(true);
        app.Frames();
        EXPECT_NEAR(robot.GetVelocity().Y, Stage::JumpSpeed + Stage::Gravity * step + speed.Y, 0.1f);
        EXPECT_NEAR(robot.GetVelocity().X, speed.X, 0.1f);
        robot.Self().DestroyNow();
        platform.DestroyNow();
    }
}

TEST_F(WalkingTest, IsNotPressedThroughTheFloorByALiftInAShaft)
{
    app.World.Instantiate(*app.Resources.Template("effects/Combat"));
    for (const Vector3& wall : {Vector3(5.5f, 5, 0), Vector3(-5.5f, 5, 0), Vector3(0, 5, 5.5f), Vector3(0, 5, -5.5f)})
        stage.Block(wall, {wall.X != 0 ? 1.0f : 10.0f, 10, wall.Z != 0 ? 1.0f : 10.0f});
    Object& lift = app.World.Create("Lift");
    stage.Block({0, 7.5f, 0}, {10, 1.25f, 10}).SetParent(&lift);
    setOff(lift, {0, -3.75f, 0});
    const Ref<FirstPersonMover> robot = stage.Spawn();
    for (int i = 0; i < 110 && robot; ++i)
    {
        ASSERT_GT(robot->Position().Y, -0.05f) << i;
        app.Frames();
    }
    EXPECT_FALSE(robot && robot->IsAlive()); // otherwise it is crushed
}

TEST_F(WalkingTest, IsThrownByPadsAndDraggedByBelts)
{
    app.World.Instantiate(*app.Resources.Template("effects/Combat"));
    JumpPad& pad = stage.Block({0, 0, 0}, {8, 1, 8}).Add<JumpPad>();
    pad.VelocityMagnitude = 1.5f;
    pad.Self().Add<JumpPadReference>().JumpPad = pad;
    const FirstPersonMover& thrown = stage.Spawn({0, 0.5f, 0});
    int launches = 0;
    bool wasRising = false;
    for (int i = 0; i < 40; ++i) // such a jump lasts four ticks, so it lands on the pad again and again
    {
        const bool isRising = thrown.GetVelocity().Y > 0;
        launches += isRising && !wasRising;
        wasRising = isRising;
        app.Frames();
    }
    EXPECT_EQ(launches, 2);

    ConveyorBelt& belt = stage.Block({30, 0, 0}, {8, 1, 20}, {0, 90, 0}).Add<ConveyorBelt>();
    belt.MoveArea = belt.Self().Add<ConveyorMoveArea>();
    belt.MoveArea->MoveSpeed = 2;
    FirstPersonMover& dragged = stage.Spawn({25, 0.5f, 0});
    const float start = dragged.Position().X;
    app.Frames(60);
    EXPECT_NEAR(dragged.Position().X - start, 2, 0.1f);
}

TEST_F(WalkingTest, JumpsToAPlaceOrStays)
{
    FirstPersonMover& robot = stage.Spawn();
    for (const Vector3& unreachable : {Vector3(3, 3, 0), Vector3(1, 50, 0)})
    {
        robot.TriggerJumpTargetPoint(unreachable); // at 45 degrees it would fly below them forever
        EXPECT_EQ(robot.GetVelocity(), Vector3());
    }
    robot.TriggerJumpTargetPoint({15, 0, 20});
    app.Frames(3);
    EXPECT_TRUE(app.RunUntil([&] { return !robot.IsJumping(); }, 3));
    EXPECT_NEAR(Distance(robot.Position(), {15, 0, 20}), 0, 2);
}

TEST_F(WalkingTest, IsPutOnTheGround)
{
    FirstPersonMover& robot = stage.Spawn();
    stage.Block({0, 2.5f, 0}, {10, 2.5f, 10}); // higher than its knees
    robot.PushUpIfUnderGround();
    EXPECT_NEAR(robot.Position().Y, 3.85f, 0.001f);
    robot.PushUpIfUnderGround();
    EXPECT_NEAR(robot.Position().Y, 3.85f, 0.001f);
}

TEST_F(WalkingTest, WaitsForItsLevel)
{
    UseLevelList({"Level|Bronze|Empty"});
    Routine spawn = LevelManager::Instance()->SpawnCurrentLevel(true);
    spawn.Advance();
    FirstPersonMover& robot = stage.Spawn();
    robot.SetUpKeyDown(true);
    robot.SetHorizontalCursorMovement(40);
    app.Frames(10);
    EXPECT_NEAR(robot.Position().Z, 0, 0.001f);
    EXPECT_EQ(robot.Self().LocalEuler().Y, 0);
    while (spawn.Advance())
        ;
    app.Frames(10);
    EXPECT_GT(robot.Position().Z, 1.5f);
}
} // namespace

} // namespace tarnwick
