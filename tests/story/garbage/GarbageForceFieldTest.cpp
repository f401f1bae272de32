#include "story/garbage/GarbageForceField.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "tests/support/game/DuelGround.h"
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
    enter(first);
    EXPECT_EQ(throws, 1) << "too soon";
    enter(second);
    EXPECT_EQ(throws, 2);
    app.RunFor(1.1);
    enter(second);
    EXPECT_EQ(throws, 3);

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

} // namespace
} // namespace tarnwick
