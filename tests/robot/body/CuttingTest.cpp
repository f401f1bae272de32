/*
 * Checks which voxels a blade or a point takes from a block and what becomes of the rest. A blade
 * is described by four corners: both ends of its edge before the movement, then both ends after
 * it. Voxels that were hit stay for a while as dying ones, which is why the tests count dying and
 * live voxels separately. What loses its connection to the base leaves at once as a severed piece
 * with a body of its own.
 */
#include "combat/effects/AttackManager.h"
#include "engine/physics/RigidBody.h"
#include "tests/robot/body/BodyTest.h"
#include <ctime>

namespace tarnwick
{

TEST(Cutting, ABladeTakesExactlyTheVoxelsItPassed)
{
    BodyWorld app;
    MechBodyPart& base = app.Block("Base", {10, 1, 10}, {0, 0, 0});
    MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 1, 0}, base.Self().Parent());
    app.Connect(part);
    // All 10 x 10 voxels of the lowest layer hold on to the base. This connection decides which
    // half stays after the cut.
    ASSERT_EQ(part.ParentConnection.PositionsInChild.size(), 100u);
    app.Frames(10);

    // A height of 5.5 is the middle of row 5, so exactly that layer of 100 dies. The five rows
    // below stay, and the four above fly off with 400 voxels.
    EXPECT_TRUE(BodyWorld::Cut(part, 5.5f));
    EXPECT_FALSE(BodyWorld::Cut(part, 5.5f)); // a blade passes through dying voxels
    EXPECT_EQ(BodyWorld::Dying(part), 100);
    EXPECT_EQ(BodyWorld::Live(part), 500);
    ASSERT_EQ(app.Pieces().size(), 1u);
    const MechBodyPart& piece = *app.Pieces()[0]->RootBodyPart;
    EXPECT_EQ(BodyWorld::Live(piece), 400);
    for (int y = 0; y < 10; ++y)
        EXPECT_EQ(piece.GetCurrentFrame()->GetVoxelAtArrayPosition(3, y, 4)->Active(), y > 5) << y;
    // The part counts both the 100 cut voxels and the 400 that left with the piece.
    EXPECT_EQ(part.GetNumDestroyedVoxels(), 500);
    EXPECT_EQ(part.GetNumTimesCut(), 1);
    EXPECT_EQ(piece.GetNumTimesCut(), 1);
    EXPECT_GT(app.Pieces()[0]->Find<RigidBody>()->Velocity().Y, 6);

    // The wound is visible at once, without a second copy of the piece that flies away.
    EXPECT_TRUE(part.GetCurrentFrame()->ChunksToUpdate().empty());

    app.RunFor(0.5); // until it stops glowing
    EXPECT_EQ(BodyWorld::Dying(part), 0);
    EXPECT_EQ(BodyWorld::Live(part), 500);
    EXPECT_FALSE(part.IsAnyVoxelWaitingtoBeDestroyed());
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(Cutting, AHugeBladeCutsLikeAnyOtherAndIsNoSlower)
{
    BodyWorld app;
    const struct
    {
        float X, Z;
        // The blade covers 800 units from X and Z onwards. The first two cases cover the whole
        // layer. In the last one Z starts at 0.15, inside row 1, so only row 0 is missed and 90
        // are cut.
        int Cut;
    } cases[] = {{-300, -200, 100}, {-0.2f, -600, 100}, {-700, 0.15f, 90}};
    // The blade is thousands of voxels long, so work that grew with its length instead of the
    // block's size would show up in the time.
    const clock_t start = std::clock();
    for (const auto& [x, z, cut] : cases)
        for (const bool isTurned : {false, true})
        {
            MechBodyPart& part = app.Block("Block", {10, 10, 10}, {0, 0, 0});
            const Object& frame = part.GetCurrentFrame()->Self();
            const auto at = [&](float x, float z) { return frame.PointToWorld({x, 0.55f, z}); };
            const float far = 800;
            // Turning swaps the direction of the edge with that of its movement. The area is the
            // same, so the count must be too.
            const SweptEdge edge = isTurned ? SweptEdge{at(x, z), at(x, z + far), at(x + far, z), at(x + far, z + far)}
                                            : SweptEdge{at(x, z), at(x + far, z), at(x, z + far), at(x + far, z + far)};
            EXPECT_TRUE(part.TryCutVolume(edge, {1}, true, nullptr, true));
            EXPECT_EQ(BodyWorld::Dying(part), cut);
            part.Self().Destroy();
        }
    EXPECT_LT(std::clock() - start, 2 * CLOCKS_PER_SEC);
}

TEST(Cutting, ABladeThatPassesThroughLeavesNoBridgeAtAnyAngle)
{
    BodyWorld app;
    // The fixed seed gives the same 200 cuts in each run.
    Random chance(7);
    int whole = 0;
    for (int i = 0; i < 200; ++i)
    {
        MechBodyPart& part = app.Block("Trunk", {8, 8, 8}, {0, 0, 0});
        const Quaternion turn = Quaternion::FromEuler(chance.Vector({}, Vector3::One() * 360));
        const Vector3 middle = Vector3::One() * 0.4f + chance.InUnitSphere() * 0.1f;
        // The edge and its way reach at least 1 from the middle to each side. A corner of the
        // block is at most about 0.8 from that point, so the blade always comes out on all sides.
        const Vector3 along = turn * Vector3::Right() * chance.Float(1, 2),
                      way = turn * Vector3::Forward() * chance.Float(1, 2);
        part.TryCutVolume({middle - way - along, middle - way + along, middle + way - along, middle + way + along}, {i},
                          true, nullptr, true);
        // Destroyed voxels that are not dying left with a piece. Fewer than 20 of them out of 512
        // means that nothing came off and some bridge still held the halves together.
        whole += part.GetNumDestroyedVoxels() - BodyWorld::Dying(part) < 20;
        part.Self().Parent()->Destroy();
        // The pieces are not below the block's slot, so they have to be removed separately before
        // the next round.
        for (SeveredBodyPart* piece : app.Pieces())
            piece->Remove();
        app.Frames();
    }
    EXPECT_EQ(whole, 0);
}

TEST(Cutting, WhatMissesOrMayNotCutsNothing)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 0, 0});
    const Vector3 inside(0.55f, 0.55f, 0.55f), outside(0.55f, 2, 0.55f), along(0.3f, 0, 0);
    // This edge is inside the block but ends where it began, and without movement it covers no
    // area.
    EXPECT_FALSE(part.TryCutVolume({inside, inside + along, inside, inside + along}, {}, true, nullptr, true));
    EXPECT_FALSE(part.TryCutVolume({outside, outside + along, outside + along, outside}, {}, true, nullptr, true));
    EXPECT_FALSE(part.WouldCutVolume({outside, outside + along, outside + along, outside}));
    part.CanBeDamaged = false;
    EXPECT_FALSE(BodyWorld::Cut(part, 5.5f));
    EXPECT_EQ(BodyWorld::Live(part), 1000);
    part.CanBeDamaged = true;
    // Both ends coincide, so only a line is covered. From 0.55 to 0.85 it passes through voxels 5
    // to 8, which makes four.
    const SweptEdge point{inside, inside, inside + along, inside + along}; // a point instead of a blade
    EXPECT_TRUE(part.WouldCutVolume(point));
    EXPECT_TRUE(part.TryCutVolume(point, {}, true, nullptr, true));
    EXPECT_EQ(BodyWorld::Dying(part), 4);
}

TEST(Cutting, DyingVoxelsCanGoTogether)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 0, 0});
    part.AverageVoxelDestroyTime = true;
    app.Attacks->VoxelCutDuration = 1;
    const Vector3 low(0.05f, 0.05f, 0.05f), high(0.05f, 0.95f, 0.05f), along(0.9f, 0, 0);
    part.TryCutVolume({low, low, low + along, low + along}, {1}, true, nullptr, true);
    app.RunFor(0.6);
    // On their own, the first ten voxels would go at 1.0 s and these ten at 1.6 s. Together they
    // go at one moment in between, so all 20 are there at 1.1 s and none at 1.5 s.
    part.TryCutVolume({high, high, high + along, high + along}, {2}, true, nullptr, true);
    app.RunFor(0.5);
    EXPECT_EQ(BodyWorld::Dying(part), 20); // the first ones would be gone by now
    app.RunFor(0.4);
    EXPECT_EQ(BodyWorld::Dying(part), 0);
}

TEST(Stabbing, APointTakesACubeAroundTheFirstThingItMeets)
{
    struct
    {
        const char* What;
        int Radius;
        Vector3 From, To;
        bool Hits;
        // The cube has a side of 2 * Radius + 1 around the voxel that was met. At the surface one
        // layer of it is outside the block, so 3 x 3 x 2 = 18 go instead of 27. A negative radius
        // takes nothing but still reports a hit.
        int Gone;
    } const cases[] = {{"one", 0, {0.55f, 0.55f, -1}, {0.55f, 0.55f, 1}, true, 1},
                       {"at the surface", 1, {0.55f, 0.55f, -1}, {0.55f, 0.55f, 1}, true, 18},
                       {"in the middle, without moving", 1, {0.55f, 0.55f, 0.55f}, {0.55f, 0.55f, 0.55f}, true, 27},
                       {"nothing, but it was struck", -1, {0.55f, 0.55f, -1}, {0.55f, 0.55f, 1}, true, 0},
                       {"short of it", 2, {0.55f, 0.55f, -1}, {0.55f, 0.55f, -0.5f}, false, 0}};
    for (const auto& c : cases)
    {
        BodyWorld app;
        MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 0, 0});
        EXPECT_EQ(part.TryStabVolume(c.From, c.To, {1}, c.Radius, FireType::None, false), c.Hits) << c.What;
        EXPECT_EQ(BodyWorld::Dying(part), c.Gone) << c.What;
        // A stab does not count as a cut, however many voxels it takes.
        EXPECT_EQ(part.GetNumTimesCut(), 0);
    }
}

} // namespace tarnwick
