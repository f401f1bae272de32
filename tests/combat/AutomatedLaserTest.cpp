#include "combat/AutomatedLaserBlast.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/AutomatedLaserManager.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
struct AutomatedLaserTest : RingTest
{
    AutomatedLaserManager& Lasers = *AutomatedLaserManager::Instance();
    AutomatedLaserBlastSource& Source = App.World.Create("Gun").Add<AutomatedLaserBlastSource>();

    AutomatedLaserTest() { Source.Self().SetPosition({0, 30, 0}); }
    size_t beams() { return App.World.All<AutomatedLaserBlast>().size(); }
};
} // namespace

TEST_F(AutomatedLaserTest, FollowsItsTargetAndBreaksItAfterAWhile)
{
    FirstPersonMover &robot = Spawn({}, {5, 0, 0}), &other = Spawn({}, {-5, 0, 0});
    Source.CreateLaserBlast(robot, false);
    const Ref<AutomatedLaserBlast> beam = App.World.All<AutomatedLaserBlast>().at(0);
    EXPECT_EQ(beam->GetLaserBlastServerID(), 1);
    EXPECT_TRUE(Lasers.IsTargetedByLaser(robot));
    EXPECT_FALSE(Lasers.IsTargetedByLaser(other));
    robot.Self().SetPosition({25, 0, 0});
    App.Frames(2);
    const Vector3 target = robot.GetPositionForAIToAimAt(true);
    EXPECT_LT(Distance(beam->Self().PointToWorld({0, 0, 1}), target), 0.1f);
    App.RunFor(Lasers.TimeToActivateLaser - 0.1);
    EXPECT_TRUE(robot.IsAlive());
    App.RunFor(0.3);
    EXPECT_FALSE(robot.IsAlive());
    EXPECT_EQ(robot.GetKilledByDamageSourceType(), DamageSourceType::AutoLaser);
    EXPECT_TRUE(other.IsAlive());
    App.RunFor(1);
    EXPECT_EQ(beams(), 0u);
}

TEST_F(AutomatedLaserTest, GivesUpOnWhoLeavesAllZonesAndOnWhoDiesBefore)
{
    FirstPersonMover &leaver = Spawn({}, {5, 0, 0}), &dead = Spawn({}, {-5, 0, 0});
    Source.CreateLaserBlast(leaver, true); // there are no zones here
    App.Frames();
    EXPECT_EQ(beams(), 0u);
    Lasers.TimeToActivateLaser = 60; // otherwise, its shot would also end the beam
    Source.CreateLaserBlast(dead, false);
    EXPECT_EQ(App.World.All<AutomatedLaserBlast>().at(0)->GetLaserBlastServerID(), 2);
    dead.Kill(nullptr, DamageSourceType::Lava, -1);
    App.RunFor(3.2);
    EXPECT_EQ(beams(), 0u);
}

} // namespace tarnwick
