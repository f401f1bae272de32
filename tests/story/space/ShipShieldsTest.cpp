#include "robot/body/MechBodyPart.h"
#include "story/space/SpaceRepairRobot.h"
#include "tests/story/space/SpaceTest.h"

namespace tarnwick
{

namespace
{
using ShipShieldsTest = SpaceTest;

TEST_F(ShipShieldsTest, TheyBreakHoldAMomentLongerAndComeBackWhenLeftAlone)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 300});
    BattleCruiserShields& shield = shieldOf(other);
    shield.ShieldRegenCooldown = 2, shield.ShieldRegenPerSec = 0.5f;
    other.DealShieldDamage(0.4f);
    EXPECT_NEAR(shield.GetShieldPower(), 0.6f, 0.001f);
    space.RunFor(1.5);
    EXPECT_NEAR(shield.GetShieldPower(), 0.6f, 0.001f);
    other.DealShieldDamage(0.7f);
    EXPECT_EQ(shield.GetShieldPower(), 0);
    EXPECT_TRUE(other.HasShields()); // it still protects for half a second
    space.RunFor(0.6);
    EXPECT_FALSE(other.HasShields());
    other.DealShieldDamage(1); // has no effect
    space.RunFor(2);
    EXPECT_TRUE(other.HasShields());
    space.RunFor(3);
    EXPECT_EQ(shield.GetShieldPower(), 1);
}

TEST_F(ShipShieldsTest, TwoRamsLeaveNothingWithoutBreakingThem)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 300});
    shieldOf(other).DealDamageFromRamming();
    shieldOf(other).DealDamageFromRamming();
    EXPECT_EQ(shieldOf(other).GetShieldPower(), 0);
    EXPECT_FALSE(other.HasShields());
}

TEST_F(ShipShieldsTest, TheFlagshipsSecondShieldTakesOver)
{
    BattleCruiserController& flagship = space.Spawn(EnemyType::BattlecruiserFlagship, {0, 0, 900});
    BattleCruiserShields& backup = *flagship.GetCharacterModel()->BackupShield;
    EXPECT_EQ(backup.GetShieldPower(), 0);
    backup.ShieldRegenPerSec = 1, backup.ShieldRegenCooldown = 0;
    space.RunFor(1.2);
    EXPECT_EQ(flagship.GetCharacterModel()->GetShields(), &shieldOf(flagship));
    strip(flagship);
    space.RunFor(0.6);
    EXPECT_EQ(flagship.GetCharacterModel()->GetShields(), &backup);
    EXPECT_TRUE(flagship.HasShields());
}

TEST_F(ShipShieldsTest, BehindShieldsARobotMendsTheHull)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 300});
    space.RunFor(0.5); // until it knows what needs repairing
    const auto wing = [&] { return other.GetBodyPart("WingR", MechBodyPartType::None); };
    const auto robot = [&] { return other.FindBelow<SpaceRepairRobot>(); };

    // Removes the whole wing.
    MechBodyPart& hull = *other.GetBodyPart(MechBodyPartType::ShipBody);
    const Frame& voxels = *hull.GetCurrentFrame();
    const int held = wing()->ParentConnection.PositionsInParent[0];
    const Vector3 joint = voxels.GetVoxelWorldPosition(voxels.GetVoxelArrayPosition(held));
    hull.TryStabVolume(joint + other.Right() * 10, joint, {1, &ship, DamageSourceType::BattleCruiserLaser}, 3,
                       FireType::None, true);
    ASSERT_FALSE(wing());
    EXPECT_TRUE(space.RunUntil([&] { return robot(); }, 1));

    // Any hit destroys the repair robot, and the next one takes a while to arrive.
    MechBodyPart& body = *robot()->RepairRobotBody;
    body.CrackVolumeAround(body.Position(), Vector3::Up(), {2, &ship, DamageSourceType::BattleCruiserLaser}, 2,
                           nullptr);
    EXPECT_FALSE(robot() && !robot()->IsDoomed());
    space.RunFor(other.WaitBeforeReplacingRepairRobot - 1);
    EXPECT_FALSE(robot());
    EXPECT_TRUE(space.RunUntil([&] { return robot(); }, 3));

    EXPECT_TRUE(space.RunUntil([&] { return wing() && holesIn(other) == 0; }, 60)) << holesIn(other);
    EXPECT_NEAR(Distance(wing()->GetVolumeWorldCenterPosition(), other.Position()), 9, 3);
    EXPECT_TRUE(space.RunUntil([&] { return !robot(); }, 20));
    space.RunFor(2);
    EXPECT_FALSE(robot()); // there is nothing left to repair
}
} // namespace

} // namespace tarnwick
