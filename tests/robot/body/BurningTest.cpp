/*
 * Checks how fire spreads through a block, what happens to voxels that do not catch, and how fire
 * passes to a joined body. The tests light a block with a definition from the helper below, let
 * time run, and then count the live or dying voxels. Fire that was started takes effect over the
 * following frames, so what happens to the body in between matters.
 */
#include "combat/effects/AttackManager.h"
#include "tests/robot/body/BodyTest.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

namespace
{
// The drop-off lowers the chance as the fire spreads, and `least` is the floor under it. A start
// of -1 lights nothing. The two waits are fixed, and the running times in the tests are chosen to
// suit them.
FireSpreadDefinition fire(float start, float dropOff = 0, float least = 0)
{
    FireSpreadDefinition all;
    all.StartSpreadProbability = start;
    all.SpreadProbabilityDropOff = dropOff;
    all.MinSpreadProbability = least;
    all.WaitBetweenSpreads = 0.2f;
    all.WaitBeforeDestroy = 0.8f;
    return all;
}
} // namespace

TEST(Burning, FireEatsAsFarAsItsChancesReach)
{
    const FireSpreadDefinition all = fire(1, 0, 1), one = fire(1, 1), none = fire(-1);
    struct
    {
        const FireSpreadDefinition& Fire;
        float Multiplier;
        // Of 125 voxels, a multiplier of 0 loses only the one that was lit. A drop-off of 1 lets
        // that one light its six neighbours and ends there: 125 - 7 = 118.
        int Left;
    } const cases[] = {{all, 1, 0}, {all, 0, 124}, {one, 1, 118}, {none, 1, 125}};
    for (const auto& c : cases)
    {
        BodyWorld app;
        MechBodyPart& part = app.Block("Trunk", {5, 5, 5}, {0, 0, 0});
        part.SetFireSpreadMultiplier(c.Multiplier);
        part.TrySetOnFire(CubelithPoint(2, 2, 2), &c.Fire, DamageSourceType::Lava);
        // A corner is six steps from the middle. At 0.2 s a step and 0.8 s to be destroyed, the
        // fire needs about 2 s.
        app.RunFor(6);
        EXPECT_EQ(BodyWorld::Live(part), c.Left);
        EXPECT_EQ(app.Errors, std::vector<std::string>());
    }
}

TEST(Burning, WhatDoesNotCatchIsDarkened)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Trunk", {5, 5, 5}, {0, 0, 0});
    part.IgnoreColorBurnForGlowingVoxels = true;
    app.Attacks->FireBurnColorMultiplier = 0.5f;
    Frame& frame = *part.GetCurrentFrame();
    // The two voxels differ only in the last colour byte. With 0 there a voxel counts as glowing,
    // and the flag set above spares it.
    frame.SetVoxelAtArrayPosition(1, 2, 2, {VoxelState::Active, 128, {9, 100, 201, 0}}); // an eye
    frame.SetVoxelAtArrayPosition(3, 2, 2, {VoxelState::Active, 128, {9, 100, 201, 255}});
    const FireSpreadDefinition weak = fire(-1);
    part.TrySetOnFire(CubelithPoint(2, 2, 2), &weak, DamageSourceType::Lava);
    EXPECT_EQ(frame.GetVoxelAtArrayPosition(1, 2, 2)->Color, (Colour32{9, 100, 201, 0}));
    EXPECT_EQ(frame.GetVoxelAtArrayPosition(3, 2, 2)->Color, (Colour32{4, 50, 100, 255})); // rounds half to even
    EXPECT_EQ(frame.GetVoxelAtArrayPosition(3, 2, 2)->Value, 0);
}

TEST(Burning, WhatWasCutOffBeforeItCouldBurnIsNotLit)
{
    BodyWorld app;
    MechBodyPart& base = app.Block("Base", {6, 1, 6}, {0, 0, 0});
    MechBodyPart& part = app.Block("Trunk", {6, 8, 6}, {0, 1, 0}, base.Self().Parent());
    app.Connect(part);
    const FireSpreadDefinition strong = fire(1);
    // This lights a voxel above the coming cut. No frame runs before the blade takes that half
    // away, so the fire is still waiting to start.
    part.TrySetOnFire(CubelithPoint(3, 7, 3), &strong, DamageSourceType::Lava);
    BodyWorld::Cut(part, 4.5f);
    app.Frames(8);
    EXPECT_EQ(BodyWorld::Dying(part), 36); // only the cut
    EXPECT_EQ(part.GetCurrentFrame()->GetVoxelAtArrayPosition(3, 7, 3)->State, VoxelState::Hidden);
    EXPECT_FALSE(part.HasVoxelsToSetOnFire());
}

TEST(Burning, FireCrossesJointsUnlessArmorStopsIt)
{
    for (const bool isArmored : {false, true})
    {
        BodyWorld app;
        MechBodyPart& base = app.Block("Base", {4, 4, 4}, {0, 0, 0});
        MechBodyPart& part = app.Block("Trunk", {4, 4, 4}, {0, 4, 0}, base.Self().Parent());
        app.Connect(part);
        const Ref<ArmorPiece> armor = app.World.Create("Armour").Add<ArmorPiece>();
        if (isArmored)
            base.SetArmor(armor);
        const FireSpreadDefinition strong = fire(1);
        part.ConsumeByFire(&strong, DamageSourceType::Lava);
        // Shorter than the 0.8 s before burnt voxels are destroyed, so those lit in the base are
        // still there to be counted.
        app.RunFor(0.6);
        // The reference becomes empty when the armour is destroyed. Stopping the fire costs the
        // armour, while a piece that nobody wears remains.
        EXPECT_EQ(!armor, isArmored);
        EXPECT_EQ(BodyWorld::Dying(base) > 0, !isArmored);
        EXPECT_FALSE(base.IsProtectedByArmor());
    }
}

} // namespace tarnwick
