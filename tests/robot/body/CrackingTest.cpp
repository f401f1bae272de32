/*
 * Checks how a body breaks into pieces and how a blow passes on to the body that holds it. The
 * first two tests call VoxelCrack directly: Grow fills Pieces, which are then compared with the
 * frame. The other two strike joined blocks with CrackVolumeAround and read from GetNumTimesCut
 * which of them were affected.
 */
#include "robot/body/VoxelCrack.h"
#include "tests/robot/body/BodyTest.h"

namespace tarnwick
{

TEST(Cracking, PiecesShareOutTheWholeBody)
{
    struct
    {
        CubelithPoint Size;
        int Asked;
        bool KeepsMore;
        // The number of pieces can differ from the number asked for: a rod of ten voxels asked for
        // two gives four, three voxels asked for five stay one piece, and asking for none still
        // gives one.
        size_t Pieces;
    } const cases[] = {{{10, 10, 10}, 1, false, 1}, {{10, 10, 10}, 5, false, 5}, {{10, 10, 10}, 5, true, 4},
                       {{10, 1, 1}, 2, false, 4},   {{3, 1, 1}, 5, false, 1},    {{10, 10, 10}, 0, false, 1}};
    for (const auto& c : cases)
    {
        BodyWorld app;
        const Frame& frame = *app.Block("Trunk", c.Size, {0, 0, 0}).GetCurrentFrame();
        VoxelCrack crack(frame);
        crack.Grow({0, 0, 0}, c.Asked, c.KeepsMore);
        // Counts how many pieces claim each voxel. All ones means that there is neither a gap nor
        // an overlap.
        std::vector<int> taken(frame.Voxels.size());
        for (const ExpandingVoxelGroup& piece : crack.Pieces)
            for (const CubelithPoint& point : piece.GetPositionsExpandedTo())
                ++taken[static_cast<size_t>(frame.GetArrayIndex(point))];
        EXPECT_EQ(taken, std::vector<int>(frame.Voxels.size(), 1)) << c.Asked;
        EXPECT_EQ(crack.Pieces.size(), c.Pieces) << c.Asked;
    }
}

TEST(Cracking, ATinyPieceBreaksUpTheLargest)
{
    BodyWorld app;
    // A rod with a thick end. The piece that grows into the rod stays small.
    MechBodyPart& part = app.Block("Club", {12, 5, 5}, {0, 0, 0});
    for (int x = 0; x < 4; ++x)
        for (int i = 0; i < 25; ++i)
            if (i != 12)
                part.GetCurrentFrame()->SetVoxelStateAtArrayPosition(x, i % 5, i / 5, VoxelState::Inactive);
    VoxelCrack crack(*part.GetCurrentFrame());
    crack.Grow({3, 2, 2}, 3, false);
    EXPECT_TRUE(crack.HadSmallPieces);
    EXPECT_EQ(crack.Pieces.size(), 5u); // three pieces, the largest of which broke into three more
}

TEST(Cracking, TheShockTravelsToTheParentOnce)
{
    for (const bool travels : {true, false})
    {
        BodyWorld app;
        MechBodyPart& base = app.Block("Base", {10, 4, 10}, {0, 0, 0});
        MechBodyPart& part = app.Block("Trunk", {10, 4, 10}, {0, 4, 0}, base.Self().Parent());
        app.Connect(part);
        part.DisableHammerPropagation = !travels;
        // The point is inside the upper block, which reaches from 0.4 to 0.8, and the blow goes
        // down towards the base.
        part.CrackVolumeAround({0.5f, 0.7f, 0.5f}, {0, -1, 0}, {9}, 3, nullptr);
        EXPECT_EQ(part.GetLastDamageByAttackID(), 9);
        // One and not two, so the shock does not come back from the base.
        EXPECT_EQ(part.GetNumTimesCut(), 1);
        EXPECT_EQ(base.GetNumTimesCut(), travels ? 1 : 0);
    }
}

TEST(Cracking, AStumpStaysOneWhenItsLimbIsClearedAway)
{
    BodyWorld app;
    MechBodyPart& torso = app.Block("Torso", {10, 4, 10}, {0, 0, 0});
    MechBodyPart& arm = app.Block("Arm", {10, 8, 10}, {0, 4, 0}, torso.Self().Parent());
    // Positions are relative to the parent's slot, so 8 puts the hand right on top of the arm.
    MechBodyPart& hand = app.Block("Hand", {10, 4, 10}, {0, 8, 0}, arm.Self().Parent());
    app.Connect(arm);
    app.Connect(hand);
    hand.SeverConnectionWithParent();
    // The hand is gone altogether, so the arm has to remember by itself that it lost something.
    hand.Self().DestroyNow();
    app.Frames();
    EXPECT_TRUE(arm.IsAnyParentOrChildDisconnected());
    EXPECT_FALSE(arm.AreAllChildConnectionsDestroyed()); // the stump's side is intact
    arm.CrackVolumeAround({0.5f, 0.8f, 0.5f}, {0, -1, 0}, {9}, 1, nullptr);
    EXPECT_EQ(arm.GetNumTimesCut(), 1);
    EXPECT_EQ(torso.GetNumTimesCut(), 0);
}

} // namespace tarnwick
