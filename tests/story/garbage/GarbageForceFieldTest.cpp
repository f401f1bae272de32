/*
 * Tests what a garbage force field does to robots and arrows, and how a pusher clears loose pieces
 * from a robot's path. The fixture counts throws through the achievement event of the field, so
 * its tests walk a robot in and compare the count. The arrow test shoots at a field on the range,
 * first without and then with reflection. The pusher test does the same walk twice and compares
 * how far the pieces and the robot got.
 */
#include "story/garbage/GarbageForceField.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "story/garbage/GarbagePusher.h"
#include "tests/combat/projectiles/Range.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class GarbageForceFieldTest : public testing::Test
{
protected:
    DuelGround app;
    int throws = 0;

    // The box is 4 high with its centre at y = 2, so it stands on the ground, and it throws
    // towards -z, where enter() starts the robots. Call this once per test: a second call would
    // add another listener to the same counter.
    GarbageForceField& field()
    {
        Object& object = app.World.Create("Field");
        object.SetPosition({0, 2, 0});
        BoxCollider& box = object.Add<BoxCollider>();
        box.SetSize({10, 4, 2});
        box.SetTrigger(true);
        GarbageForceField& field = object.Add<GarbageForceField>();
        field.RepulsionDirection = {0, 0, -1};
        field.RepulseMultiplier = 1;
        field.AchievementEvent = SimpleAchievementEvent::ForcefieldRepulsedClone;
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SimpleAchivementEvent,
                                                         Callback<SimpleAchievementEvent>([this](auto) { ++throws; }));
        return field;
    }
    FirstPersonMover& robot(float x)
    {
        FirstPersonMover& robot = app.Spawn({x, 0, -20}, 0, {});
        robot.IsPlayerTeam = true;
        return robot;
    }
    // The robot first spends two frames outside at z = -20. Without them, one that is still in the
    // box from an earlier call would not enter it anew.
    void enter(FirstPersonMover& robot)
    {
        robot.Self().SetPosition({0, 0, -20});
        app.Frames(2);
        robot.Self().SetPosition({0, 0, 0});
        app.Frames(2);
    }
    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }
};

TEST_F(GarbageForceFieldTest, ThrowsPlayersBackOnceASecond)
{
    GarbageForceField& gate = field();
    FirstPersonMover &first = robot(0), &second = robot(9);
    enter(first);
    EXPECT_EQ(throws, 1);
    EXPECT_TRUE(first.IsOnFloorFromKick());
    // Just a few frames have passed, so the first robot is not thrown again. The second is thrown
    // at once, which shows that the pause of a second belongs to the robot and not to the field.
    enter(first);
    EXPECT_EQ(throws, 1) << "too soon";
    enter(second);
    EXPECT_EQ(throws, 2);
    app.RunFor(1.1);
    enter(second);
    EXPECT_EQ(throws, 3);

    // The pause of the second robot has to run out first. Otherwise it, and not the three
    // conditions below, could be the reason why no throw follows.
    app.RunFor(1.1);
    gate.SetRepulsionEnabled(false);
    enter(second);
    gate.SetRepulsionEnabled(true);
    second.IsPlayerTeam = false;
    enter(second);
    second.IsPlayerTeam = gate.RepulseOnlyClones = true;
    enter(second);
    EXPECT_EQ(throws, 3) << "one that is off, an enemy, and no clone";
}

TEST_F(GarbageForceFieldTest, OfALevelThrowsNobodyOutOfTheWorld)
{
    // With such a factor an unlimited throw would carry the robot out of any level. Two seconds
    // later he must still be within 1000 of the origin.
    field().RepulseMultiplier = 1e30f;
    FirstPersonMover& one = robot(0);
    enter(one);
    app.RunFor(2);
    EXPECT_LT(one.Position().Length(), 1000);
}

using ArrowAtForceField = RangeTest;

TEST_F(ArrowAtForceField, FliesBackAtWhoeverShotIt)
{
    Object& object = Range.World.Create("Field");
    BoxCollider& box = object.Add<BoxCollider>();
    box.SetSize({10, 10, 2});
    box.SetTrigger(true);
    GarbageForceField& field = object.Add<GarbageForceField>();
    FirstPersonMover& archer = Range.Spawn({0, 0, -20}, 0, {{UpgradeType::BowUnlock}});
    // The arrow starts at z = -12 and flies towards +z. Without reflection it must not turn within
    // half a second; with it, its Z velocity becomes negative.
    for (const bool reflects : {false, true})
    {
        field.ReflectArrowsBack = reflects;
        const ArrowProjectile& arrow = Shoot({0, 2, -12}, {0, 2, 0}, &archer);
        EXPECT_EQ(Range.RunUntil([&] { return arrow.GetVelocity().Z < 0; }, 0.5), reflects);
    }
}

TEST(GarbagePusher, SweepsLoosePiecesAsideAndIsHeldUpByThem)
{
    DuelGround ground;
    FirstPersonMover& robot = ground.Spawn({}, 0, {});
    std::vector<Ref<Object>> pieces;
    // Sets 12 pieces in front of the robot, walks him forward for a second and returns the mean Z
    // of the pieces and the Z he reached.
    const auto walk = [&](bool pushes)
    {
        robot.Self().SetPosition({0, 0, 0});
        for (int i = 0; i < 12; ++i)
        {
            Object& piece = pieces.emplace_back(ground.World.Create("Piece")).operator*();
            piece.SetLayer(ground.Layers.Of("BodyPart"));
            // The columns lie at x = -0.9, -0.3, 0.3 and 0.9. The division i / 4 is one of
            // integers, so the rows lie at z = 3, 3.6 and 4.2.
            piece.SetPosition({(i % 4 - 1.5f) * 0.6f, 0.3f, 3 + i / 4 * 0.6f});
            piece.Add<RigidBody>().SetMass(5);
            piece.Add<BoxCollider>().SetSize({0.5f, 0.5f, 0.5f});
        }
        Object* pusher = nullptr;
        if (pushes)
        {
            pusher = &ground.World.Instantiate(*EnemyFactory::Instance()->GarbagePusher, Placement(robot.Self()));
            pusher->Find<GarbagePusher>()->Owner = robot;
        }
        ground.RunFor(0.5);
        robot.SetUpKeyDown(true);
        ground.RunFor(1);
        robot.SetUpKeyDown(false);
        float moved = 0;
        // The exchange leaves the list empty, so the second walk takes the mean of its own 12
        // pieces.
        for (Object* piece : std::exchange(pieces, {}))
        {
            moved += piece->Position().Z;
            piece->Destroy();
        }
        return std::pair(moved / 12, robot.Position().Z);
    };
    const auto [left, far] = walk(false);
    const auto [swept, less] = walk(true);
    // With the pusher the pieces end more than 1 farther on average, and their weight costs the
    // robot more than 0.5 of his way.
    EXPECT_GT(swept, left + 1);
    EXPECT_LT(less, far - 0.5f);
    EXPECT_EQ(ground.Errors, std::vector<std::string>());
}

} // namespace
} // namespace tarnwick
