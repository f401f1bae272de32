#include "combat/CharacterOverLavaChecker.h"
#include "engine/physics/BoxCollider.h"
#include "level/hazards/LavaFloor.h"
#include "robot/body/MechBodyPart.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
struct LavaCheckTest : RingTest
{
    /// The object has no effect of its own.
    Object& lavaBelow(const FirstPersonMover& robot, const char* name)
    {
        Object& lava = App.World.Create(name);
        lava.SetLayer(App.Layers.Of("Environment"));
        lava.SetPosition(robot.Position() + Vector3(0, 0.4f, 0));
        auto& volume = lava.Add<BoxCollider>();
        volume.SetSize({2, 0.05f, 2});
        volume.SetTrigger(true);
        lava.Add<LavaFloor>().SetEnabled(false);
        return lava;
    }
    FirstPersonMover& testedRobot()
    {
        FirstPersonMover& robot = Spawn({});
        auto& checker = robot.Self().Add<CharacterOverLavaChecker>();
        checker.BodyPartToSetOnFireOrder = {MechBodyPartType::Tail, MechBodyPartType::RightLeg};
        return robot;
    }
};
} // namespace

TEST_F(LavaCheckTest, WhoStandsOverLavaBurnsFromTheFirstPartThatHeHas)
{
    FirstPersonMover& robot = testedRobot();
    Object& puddle = lavaBelow(robot, "Puddle"); // only objects named "Lava" burn
    App.RunFor(0.5);
    EXPECT_FALSE(robot.IsAnyVoxelWaitingToBeDestroyed());
    puddle.Name = "Lava";
    robot.SetJumpKeyDown(true);
    App.Frames(3);
    EXPECT_FALSE(robot.IsAnyVoxelWaitingToBeDestroyed()); // not while jumping
    EXPECT_TRUE(App.RunUntil([&] { return robot.IsAnyVoxelWaitingToBeDestroyed(); }, 2));
    EXPECT_GT(robot.GetBodyPart(MechBodyPartType::RightLeg)->GetNumVoxelsWaitingToBeDestroyed(), 0);
}

TEST_F(LavaCheckTest, RobotsFeelTheLavaOfLevelsBelowThem)
{
    FirstPersonMover& robot = testedRobot();
    Object& lava = App.World.Instantiate(*App.Resources.Template("LevelObjects/Hazards/Lava"));
    lava.Find<LavaFloor>()->SetEnabled(false); // the robot's soles may rest on it without touching it
    lava.SetPosition(robot.Position() - Vector3(6.4f, 1.28f, 6.4f));
    EXPECT_TRUE(App.RunUntil([&] { return robot.IsAnyVoxelWaitingToBeDestroyed(); }, 2));
}

} // namespace tarnwick
