#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "flow/GameFlowManager.h"
#include "level/movers/LevelEditorElevator.h"
#include "level/movers/SlidingDoor.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class MovingPlatformTest : public testing::Test
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;

    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }

    template <class T>
    T& place(const std::string& name, const Vector3& position)
    {
        return *app.World.Instantiate(*app.Resources.Template("LevelObjects/Moving/" + name), position).Find<T>();
    }
    /// Creates a platform that moves from x = 0 to x = 20 in two seconds.
    MovingPlatform& shuttle(const std::function<void(MovingPlatform&)>& set = {})
    {
        auto& platform = place<MovingPlatform>("MovingPlatform", {});
        platform.TravelX = 20, platform.TravelZ = 0, platform.TimeToTravel = 2;
        if (set)
            set(platform);
        app.Frames();
        return platform;
    }
    Object& debris(const Vector3& position)
    {
        Object& piece = app.World.Create("Piece");
        piece.SetPosition(position);
        piece.SetLayer(app.Layers.Of("BodyPart"));
        piece.Add<GarbageTarget>();
        piece.Add<RigidBody>();
        for (float x : {-0.3f, 0.3f})
            piece.Add<BoxCollider>().SetCentre({x, 0, 0});
        return piece;
    }
};

TEST_F(MovingPlatformTest, GoesBackAndForthFromTheStartOfTheFight)
{
    MovingPlatform &even = shuttle(), &soft = shuttle([](auto&it) { it.EaseInOut = true; });
    MovingPlatform &idle = shuttle([](auto&it) { it.StartInactive = true; }),
                   &once = shuttle([](auto&it) { it.StopAtEnd = true; });
    app.RunFor(5);
    EXPECT_TRUE(even.IsAtStartPosition() && !even.IsMoving());
    DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    app.Frames(29);
    EXPECT_NEAR(even.Position().X, 5, 0.2f);
    EXPECT_NEAR(soft.Position().X, 2.5f, 0.2f);
    app.RunFor(2);
    EXPECT_NEAR(even.Position().X, 15, 0.2f);
    EXPECT_EQ(once.Position().X, 20);
    EXPECT_FALSE(once.IsMoving());
    EXPECT_EQ(idle.Position().X, 0);
}

TEST_F(MovingPlatformTest, TravelsToAnEndFromWhereverItIsWithoutAJump)
{
    const struct
    {
        bool ToEnd;
        double MovesFor, Takes;
    } cases[] = {{false, 0.5, 0.5}, {false, 2.5, 1.5}, {true, 0.5, 1.5}, {true, 2.5, 0.5}, {true, 0, 2}, {false, 0, 2}};
    for (const auto& [toEnd, movesFor, takes] : cases)
    {
        MovingPlatform& platform =
            shuttle([to = toEnd](auto& it) { it.GoToEndOnLevelOver = to, it.GoToStartOnLevelOver = !to; });
        if (movesFor > 0)
            platform.OverrideTimeAndStartMoving(2);
        else if (!toEnd)
            platform.ServerSnapToEnd();
        app.RunFor(movesFor > 0 ? movesFor : 7); // otherwise it has been at rest for a long time
        DispatchEvent(GlobalEvents::LevelDefeated);
        int frames = 0;
        for (; platform.IsMoving() && frames < 600; ++frames)
        {
            const float before = platform.Position().X;
            app.Frames();
            ASSERT_LT(std::abs(platform.Position().X - before), 0.51f) << toEnd << " " << movesFor;
        }
        EXPECT_NEAR(frames, takes * 60, 2.1) << toEnd << " " << movesFor;
        EXPECT_EQ(platform.Position().X, toEnd ? 20 : 0);
        platform.Self().DestroyNow();
        app.Frames();
        EXPECT_TRUE(TheSession().Entities().empty());
    }
}

TEST_F(MovingPlatformTest, ZonesStartItOnlyWhereAndWhenTheyMay)
{
    MovingPlatform& platform =
        shuttle([](auto& it) { it.StopAtStart = it.StopAtEnd = true, it.EnableTriggerAtEndPos = false; });
    auto starts = [&]
    {
        platform.ActivateFromTrigger("any");
        app.Frames(2);
        return platform.IsMoving();
    };
    EXPECT_TRUE(starts());
    app.RunFor(3);
    EXPECT_FALSE(starts());
    platform.EnableTriggerAtEndPos = true;
    GameFlowManager::Instance()->SetHasWonLevelFromNetworkUpdate(true);
    EXPECT_FALSE(starts());
    platform.EnableTriggerAfterLevelEnd = true;
    EXPECT_TRUE(starts());
    app.RunFor(3);
    EXPECT_TRUE(platform.IsAtStartPosition() && !platform.IsMoving());
}

TEST_F(MovingPlatformTest, ATimeThatIsNoneBecomesTheLeast)
{
    for (const float time : {0.0f, -3.0f, NAN, INFINITY})
    {
        MovingPlatform& platform = shuttle([&](auto& it) { it.TimeToTravel = time; });
        EXPECT_EQ(platform.GetTimeToTravel(), 0.1f);
    }
}

TEST_F(MovingPlatformTest, PushesARobotAheadAndCarriesDebris)
{
    MovingPlatform& platform = shuttle();
    FirstPersonMover& robot = stage.Spawn({10, 0, 3});
    Object &carried = debris({3, 7, 3}), &sorted = debris({3, 7, 5});
    sorted.Find<GarbageTarget>()->State = GarbageState::BeingSorted;
    Object& wreck = debris({3, 7, 1}); // not debris yet when the platform picks it up
    wreck.Find<GarbageTarget>()->DestroyNow();
    app.RunFor(0.5);
    wreck.Add<GarbageTarget>();
    platform.OverrideTimeAndMoveStartToEndAndStop(4);
    for (int i = 0; i < 250; ++i)
    {
        app.Frames();
        ASSERT_GT(robot.Position().X, platform.Position().X + 6.4f + 0.6f) << i;
    }
    EXPECT_NEAR(carried.Position().X, 23, 0.1f);
    EXPECT_NEAR(wreck.Position().X, 23, 0.1f);
    EXPECT_LT(sorted.Position().X, 10);
}

TEST_F(MovingPlatformTest, EachOfItsVolumesPushes)
{
    MovingPlatform& platform = shuttle();
    auto& ball = platform.Self().FindNamed("Pusher")->Add<SphereCollider>();
    ball.SetTrigger(true);
    ball.SetCentre({-6, 1, 3});
    ball.SetRadius(1);
    FirstPersonMover& robot = stage.Spawn({-4, 0, 3}); // between the two pushers
    app.RunFor(0.5);
    platform.OverrideTimeAndMoveStartToEndAndStop(4);
    app.RunFor(4.5);
    EXPECT_GT(robot.Position().X, 14);
}

TEST_F(MovingPlatformTest, WhoWalksAgainstOneThatPassesByComesThroughOnceItHasPassed)
{
    MovingPlatform& platform = shuttle();
    FirstPersonMover& robot = stage.Spawn({5, 0, -3});
    app.RunFor(0.3);
    platform.OverrideTimeAndMoveStartToEndAndStop(4);
    robot.SetUpKeyDown(true);
    app.RunFor(1);
    EXPECT_LT(robot.Position().Z, 0);
    EXPECT_NEAR(robot.Position().X, 5, 0.5f);
    app.RunFor(1);
    EXPECT_GT(robot.Position().Z, 4);
}

TEST_F(MovingPlatformTest, AnElevatorTakesRobotAndDebrisUpOnceAllAreInside)
{
    for (const float travel : {19.2f, -19.2f})
    {
        const Vector3 start(0, 30, 0);
        Object& landing = stage.Block(start + Vector3(0, -1, -10.5f), {10, 2, 10});
        Object& arrival = stage.Block(start + Vector3(0, travel - 1, 15.5f), {10, 2, 20});
        auto& elevator = place<LevelEditorElevator>("Elevator", start);
        elevator.TravelY = travel, elevator.TimeToTravel = 2;
        FirstPersonMover &robot = stage.Spawn(start + Vector3(0, 0, -8)), &ally = stage.Spawn(start + Vector3(3, 0, 0));
        Object& piece = debris(start + Vector3(-3, 0.6f, 2));
        app.RunFor(1);
        EXPECT_TRUE(elevator.AreDoorsOpen() && !elevator.IsMoving());

        robot.SetUpKeyDown(true); // inside, and against the far door all the way
        ASSERT_TRUE(app.RunUntil([&] { return elevator.IsMoving(); }));
        while (elevator.IsMoving())
        {
            ASSERT_FALSE(elevator.AreDoorsOpen() && !elevator.IsAtEndPosition());
            app.Frames();
            ASSERT_NEAR(robot.Position().Y, elevator.Position().Y, 0.05f) << travel;
            ASSERT_NEAR(piece.Position().Y, elevator.Position().Y + 0.5f, 0.1f) << travel;
            ASSERT_LT(robot.Position().Z, 4.3f);
        }
        EXPECT_TRUE(elevator.AreDoorsOpen());
        ASSERT_TRUE(app.RunUntil([&] { return robot.Position().Z > 10; }, 2));
        robot.SetUpKeyDown(false);
        ally.Self().DestroyNow();
        app.RunFor(1.9);
        EXPECT_TRUE(elevator.AreDoorsOpen());
        app.RunFor(0.3);
        EXPECT_FALSE(elevator.AreDoorsOpen());
        EXPECT_TRUE(elevator.IsAtEndPosition());

        elevator.ActivateFromTrigger("somebody has stayed behind");
        EXPECT_TRUE(app.RunUntil([&] { return elevator.IsAtStartPosition() && !elevator.IsMoving(); }, 3));
        app.Frames(2);
        EXPECT_TRUE(elevator.AreDoorsOpen() && elevator.IsAtStartPosition());
        for (Object* object : {&landing, &arrival, &elevator.Self(), &robot.Self(), &piece})
            object->DestroyNow();
    }
}

TEST_F(MovingPlatformTest, ATurnedElevatorWaitsForWhoStandsInItsDoorway)
{
    auto& elevator = place<LevelEditorElevator>("Elevator", {});
    elevator.Self().SetEuler({0, 45, 0});
    stage.Spawn(elevator.Forward() * 5);
    app.RunFor(0.5);
    EXPECT_FALSE(elevator.IsMoving());
}

TEST_F(MovingPlatformTest, AnElevatorBeginsAtItsEndWhenTheSectionOfItsStartIsHidden)
{
    for (const bool isStartShown : {true, false})
    {
        LevelSectionManager::Instance()->SetShowing("top", true);
        LevelSectionManager::Instance()->SetShowing("bottom", isStartShown);
        auto& elevator = place<LevelEditorElevator>("Elevator", {});
        elevator.GoToEndIfStartSectionDisabled = true;
        elevator.OpenDoorsTrigger = elevator.MoveTriggerZones = "bell";
        elevator.Self().Add<SectionMember>().Sections = "top,bottom";
        app.Frames(3);
        EXPECT_EQ(elevator.IsAtStartPosition(), isStartShown);
        EXPECT_EQ(elevator.AreDoorsOpen(), isStartShown);
        elevator.ActivateFromTrigger("bell");
        EXPECT_TRUE(elevator.AreDoorsOpen() && !elevator.IsMoving());
        elevator.Self().DestroyNow();
    }
}

TEST_F(MovingPlatformTest, OneThatComesDownShovesAsideWhatIsBelowIt)
{
    for (const float seconds : {1.5f, 5.0f})
    {
        auto& elevator = place<LevelEditorElevator>("Elevator", {0, 20, 0});
        elevator.TravelY = -20;
        Object& wall = stage.Block({6.2f, 5, 0}, {1, 10, 30}); // the nearest way out is blocked
        FirstPersonMover& robot = stage.Spawn({1, 0, 0.5f});
        Object& piece = debris({-2, 0.5f, -1});
        app.RunFor(0.5);
        elevator.OverrideTimeAndStartMoving(seconds);
        auto isClear = [&](const Vector3& at, float reach, float top)
        { return elevator.Position().Y - 1 >= top || std::max(std::abs(at.X), std::abs(at.Z)) >= 5.5f + reach; };
        while (elevator.IsMoving())
        {
            app.Frames();
            ASSERT_TRUE(isClear(robot.Position(), 0.8f, 4.3f)) << seconds << " " << elevator.Position().Y;
            ASSERT_TRUE(isClear(piece.Position(), 0.4f, 1)) << seconds << " " << elevator.Position().Y;
        }
        EXPECT_NEAR(robot.Position().Y, 0, 0.05f);
        EXPECT_NEAR(piece.Position().Y, 0.5f, 0.1f);
        for (Object* object : {&wall, &elevator.Self(), &robot.Self(), &piece})
            object->DestroyNow();
    }
}

TEST_F(MovingPlatformTest, InAClosedShaftItCrushesWhatItReachesAndNothingElse)
{
    app.World.Instantiate(*app.Resources.Template("effects/Combat"));
    for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f})
        stage.Block(Quaternion::FromEuler({0, yaw, 0}) * Vector3(0, 15, 6.2f), {14, 30, 1}, {0, yaw, 0});
    const struct
    {
        float Travel, Seconds;
        bool Crushes;
    } cases[] = {{-20, 1.5f, true}, {-20, 4, true}, {-14.5f, 1.5f, false}};
    for (const auto& [travel, seconds, crushes] : cases)
    {
        auto& elevator = place<LevelEditorElevator>("Elevator", {0, 20, 0});
        elevator.TravelY = travel;
        const Ref<FirstPersonMover> below = stage.Spawn({1, 0, 0.5f}), rider = stage.Spawn({4, 20, 0});
        const Ref<Object> piece = debris({-2, 0.5f, -1}), load = debris({-2, 20.5f, -1});
        app.RunFor(0.5);
        elevator.OverrideTimeAndStartMoving(seconds);
        while (elevator.IsMoving())
        {
            app.Frames();
            const float underside = elevator.Position().Y - 1;
            ASSERT_TRUE(!below || !below->IsAlive() || underside > 3.9f) << seconds << " " << underside;
            ASSERT_TRUE(!piece || underside > 1) << seconds << " " << underside;
        }
        EXPECT_TRUE(elevator.IsAtEndPosition() && rider->IsAlive() && load);
        EXPECT_EQ(below && below->IsAlive(), !crushes);
        EXPECT_EQ(!piece, crushes);
        for (Object* object :
             {&elevator.Self(), below ? &below->Self() : nullptr, &rider->Self(), piece.Get(), load.Get()})
            if (object)
                object->DestroyNow();
    }
}

TEST_F(MovingPlatformTest, WhoRunsAgainstOneThatSinksIsNotCrushed)
{
    auto& elevator = place<LevelEditorElevator>("Elevator", {0, 7, 0});
    elevator.TravelY = -4;
    FirstPersonMover& robot = stage.Spawn({0, 0, -9});
    app.RunFor(0.2);
    elevator.OverrideTimeAndStartMoving(4);
    robot.SetUpKeyDown(true);
    app.RunUntil([&] { return robot.Position().Z > -5; }, 1);
    robot.SetUpKeyDown(false);
    ASSERT_TRUE(app.RunUntil([&] { return robot.Position().Z < -6.3f; }, 3));
    robot.SetUpKeyDown(true);
    app.RunFor(3);
    EXPECT_TRUE(robot.IsAlive());
    EXPECT_LT(robot.Position().Z, -6);
}

TEST_F(MovingPlatformTest, ASlidingDoorLetsPassOnlyWhileItIsOpen)
{
    auto& door = place<SlidingDoor>("SlidingDoor", {0, 0, 4});
    Ears& ears = app.AddManager<Ears>();
    const Object& leaf = *door.Self().ChildNamed("Leaves/A");
    FirstPersonMover& robot = stage.Spawn();
    robot.SetUpKeyDown(true);
    app.RunFor(1);
    EXPECT_LT(robot.Position().Z, 4);
    for (int i = 0; i < 2; ++i)
    {
        door.ActivateFromTrigger("any");
        app.RunFor(0.5);
    }
    EXPECT_GT(robot.Position().Z, 8);
    EXPECT_GT(leaf.Position().X, 2.5f);
    EXPECT_EQ(ears.Heard("DoorOpen"), 1);
    door.Find<SlidingDoorCloser>()->ActivateFromTrigger("any");
    robot.SetUpKeyDown(false), robot.SetDownKeyDown(true);
    app.RunFor(2);
    EXPECT_GT(robot.Position().Z, 4);
    EXPECT_NEAR(leaf.Position().X, 0, 0.01f);
    door.Find<SlidingDoorQuickOpener>()->OpenQuickly();
    app.RunFor(0.2);
    EXPECT_GT(leaf.Position().X, 2.5f);
}

} // namespace

} // namespace tarnwick
