/*
 * Checks how damaged and lost parts are restored from snapshots. The repairer on the robot's root
 * records the parts while they are whole, so the tests let 0.4 s pass before they cut anything.
 * Then they ask it for the next snapshot to restore and hand that to the part, which brings back a
 * few voxels per call. When it returns null, nothing is left to repair.
 */
#include "robot/body/CharacterModelRepairer.h"
#include "tests/robot/body/BodyWorld.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A trunk on a foot, with an arm on top.
struct RepairTest : testing::Test
{
    BodyWorld App;
    // The members below use the ones above them as they are initialised, so their order must be
    // kept.
    Object& Root = App.World.Create("Robot");
    TestRobot& Robot = Root.Add<TestRobot>();
    MechBodyPart& Foot = App.Block("Foot", {4, 1, 4}, {0, 0, 0}, &Root);
    MechBodyPart& Trunk = App.Block("Trunk", {4, 6, 4}, {0, 1, 0}, Foot.Self().Parent());
    MechBodyPart& Arm = App.Block("Arm", {4, 2, 4}, {0, 6, 0}, Trunk.Self().Parent(), MechBodyPartType::LeftArm);
    CharacterModelRepairer& Repairer = Root.Add<CharacterModelRepairer>();
    const Colour Weld{0, 1, 0};
    std::vector<std::string> Finished;

    RepairTest()
    {
        App.Connect(Trunk);
        App.Connect(Arm);
        Robot.BodyPartFullyRepaired.Add([this](MechBodyPart& part) { Finished.push_back(part.GetBodyPartID().Name); });
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(RepairTest, DyingVoxelsComeBackForGoodOneMoreThanAskedFor)
{
    App.RunFor(0.25);
    EXPECT_FALSE(Repairer.GetSnapshot(Arm.GetBodyPartID()));
    // The first snapshot is taken between 0.25 s and 0.4 s. It is not offered yet, because nothing
    // is damaged.
    App.RunFor(0.15);
    EXPECT_FALSE(Repairer.GetNextSnapshotToRestore(nullptr));

    ASSERT_TRUE(BodyWorld::Cut(Arm, 1.5f));
    // Row 1 is the arm's top layer of 4 x 4, so nothing lies above it that could fall off.
    ASSERT_EQ(BodyWorld::Dying(Arm), 16);
    const MechBodyPartSnapshot& whole = *Found(Repairer.GetNextSnapshotToRestore(nullptr));
    const Frame& frame = *Arm.GetCurrentFrame();
    EXPECT_EQ(Arm.GetWorldPositionOfNextRepairVoxels(whole, 1), frame.GetVoxelWorldPosition(0, 1, 0)) << "0.5 is 0";
    Arm.RepairBodyPart(whole, 10, Weld, 0.5f);
    EXPECT_EQ(BodyWorld::Live(Arm), 16 + 11);
    EXPECT_EQ(frame.GetVoxelAtArrayPosition(0, 1, 0)->Color, Weld.Bytes());
    EXPECT_TRUE(Finished.empty());

    // Eleven of the 16 are back, so this call restores the last five and reports the part as
    // finished.
    Arm.RepairBodyPart(whole, 10, Weld, 0.5f);
    EXPECT_EQ(Finished, std::vector<std::string>{"Arm"});
    // Long enough for dying voxels to disappear, so a full count shows that the restored ones are
    // really alive again.
    App.RunFor(2);
    EXPECT_EQ(BodyWorld::Live(Arm), 32);
    EXPECT_EQ(frame.GetVoxelAtArrayPosition(0, 1, 0)->Color, Colour::White().Bytes()) << "its grey, brightened";
}

TEST_F(RepairTest, ALostPartIsBuiltAnewAfterTheOneThatHeldIt)
{
    App.RunFor(0.4);
    const MechBodyPartID armID = Arm.GetBodyPartID();
    // Row 3 dies, and the two rows above it leave together with the arm.
    ASSERT_TRUE(BodyWorld::Cut(Trunk, 3.5f));
    App.RunFor(1);
    Robot.OnNewBodyPartCreated();
    ASSERT_FALSE(Robot.GetBodyPart(armID));

    const MechBodyPartSnapshot* next = nullptr;
    // The trunk lacks 48 voxels and the arm 32. At eight a call that takes about ten steps, so 50
    // only keeps a failure from looping forever.
    for (int steps = 0; steps < 50 && (next = Repairer.GetNextSnapshotToRestore(next)); ++steps)
    {
        MechBodyPart* part = Robot.GetBodyPart(next->ID);
        if (!part)
        {
            // The single voxel is a placeholder. The snapshot's settings replace it with an empty
            // frame, and repairing then fills in all 32.
            part = &App.Block(next->ID.Name, {1, 1, 1}, {0, 6, 0}, Trunk.Self().Parent());
            part->SetEverythingButVoxelsFromSnapshot(*next);
            Robot.OnNewBodyPartCreated();
            EXPECT_EQ(BodyWorld::Live(*part), 0);
        }
        part->RepairBodyPart(*next, 7, Weld, 0.1f);
    }
    // The trunk has to be complete first, since the arm is joined to its upper end.
    EXPECT_EQ(Finished, (std::vector<std::string>{"Trunk", "Arm"}));
    MechBodyPart& arm = *Found(Robot.GetBodyPart(armID));
    EXPECT_EQ(BodyWorld::Live(Trunk) + BodyWorld::Live(arm), 96 + 32);
    EXPECT_TRUE(arm.IsConnectedToRootParent(&Foot) && Trunk.HasConnectionToChildBodyPart(arm));
    EXPECT_TRUE(BodyWorld::Cut(arm, 0.5f, 2)) << "and can be lost again";
}

} // namespace tarnwick
