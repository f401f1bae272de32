/*
 * Checks the decisions that keep damage affordable: how long a burning body waits between mesh
 * updates, whether a destroyed voxel leaves a falling piece, and whether what was cut off burns.
 * The setup gives the manager round limits and builds a small scene with a camera, two robots and
 * a block that belongs to the enemy. Decisions that may depend on chance are asked 200 times and
 * the yes answers counted, so 200 means yes each time, and counts in between are compared with a
 * tolerance.
 */
#include "robot/body/AdaptivePerformanceManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "engine/render/Camera.h"
#include "robot/character/PlayerCameraManager.h"
#include "tests/robot/body/BodyTest.h"

namespace tarnwick
{

namespace
{
struct BudgetTest : testing::Test
{
    BodyWorld App;
    AdaptivePerformanceManager* Budget = nullptr;
    ExperimentalBranchManager* Branch = nullptr;
    TestRobot* Enemy = nullptr;
    TestRobot* Player = nullptr;
    MechBodyPart* Part = nullptr;

    void SetUp() override
    {
        Object& managers = App.World.Create("Managers");
        Branch = &managers.Add<ExperimentalBranchManager>();
        Budget = AdaptivePerformanceManager::Instance();
        // Each pair is a size and the wait that applies from that size on.
        Budget->MinWaitBetweenChunkUpdatesForSizes = {{1000, 0.1f}, {8000, 0.25f}};
        Budget->MinWaitForChunkUpdatesFoGarbageOnFire = 0.5f;
        Budget->AlwaysGenerateGarbageInDistanceFromCameraFocus = 10;
        Budget->GenerateMinorGarbageInDistanceFromCameraFocus = 20;
        Object& camera = App.World.Create("Camera");
        camera.Tag = "MainCamera";
        camera.Add<Camera>();
        Enemy = &App.World.Create("Enemy").Add<TestRobot>();
        Player = &App.World.Create("Player").Add<TestRobot>();
        CharacterTracker::Instance()->SetPlayer(Player);
        Part = &App.Block("Part", {2, 2, 2}, {}, &Enemy->Self());
    }
    /// Returns the pieces from 200 hits on something at this distance from the camera.
    int pieces(float distance, DamageSourceType source, Character* attacker)
    {
        Part->Self().SetPosition({0, 0, distance});
        int count = 0;
        for (int i = 0; i < 200; ++i)
            count += Budget->ShouldCreateGarbageFromVoxelDestruction(Part, attacker, source);
        return count;
    }
};
} // namespace

TEST_F(BudgetTest, BigFiresGetNewMeshesLessOften)
{
    struct Case
    {
        int Size;
        Character* Owner;
        float Wait;
    };
    TestRobot& dead = App.World.Create("Dead").Add<TestRobot>();
    dead.Kill(nullptr, DamageSourceType::None, -1);
    // With a living owner only the size counts: 500 is below the first step and gives -1, 1000
    // just reaches 0.1, and 20000 stays on the last step. Without an owner, or with a dead one,
    // 0.5 replaces the -1 below the first step, but 8000 still gives 0.25.
    for (const Case& c : {Case{500, Enemy, -1}, Case{1000, Enemy, 0.1f}, Case{20000, Enemy, 0.25f},
                          Case{500, nullptr, 0.5f}, Case{999, &dead, 0.5f}, Case{8000, nullptr, 0.25f}})
        EXPECT_EQ(Budget->GetMinWaitBetweenChunkUpdatesWhileOnFire(c.Size, c.Owner), c.Wait) << c.Size;
}

TEST_F(BudgetTest, FarAwayInACrowdLessFalls)
{
    using enum DamageSourceType;
    // Enemy and Player are the first two, so this loop brings the crowd to six and the next robot
    // makes seven.
    for (int alive = 2; alive < 6; ++alive)
        App.World.Create("Bystander").Add<TestRobot>();
    TestRobot& seventh = App.World.Create("Seventh").Add<TestRobot>();
    App.Frames(40);
    EXPECT_EQ(pieces(100, Sword, Enemy), 200); // then the distance does not matter
    EXPECT_EQ(Budget->GetRecentFPS(), 0);
    // Without this flag the frame rate stays at 0, even after 40 frames. The frames that follow
    // are needed to measure one before distance can matter.
    Branch->IsExperimentalBranch = true;
    App.Frames(40);
    EXPECT_GT(Budget->GetRecentFPS(), 0);
    EXPECT_FLOAT_EQ(Budget->GetDistanceToCameraFocus({}), 3);

    EXPECT_EQ(pieces(12, Hammer, Enemy), 200);
    // The focus is 3 in front of the camera, so 20 is about 17 from it, between the two limits of
    // 10 and 20, where chance decides. At 24 it is about 21, beyond both.
    EXPECT_NEAR(pieces(20, Sword, Enemy), 150, 25);
    EXPECT_EQ(pieces(24, Sword, Enemy), 0);
    EXPECT_EQ(pieces(24, Sword, Player), 200);
    // With six robots left the crowd is small enough, and the same distance gives every piece
    // again.
    CharacterTracker::Instance()->StopTrackingCharacter(seventh);
    EXPECT_EQ(pieces(24, Sword, Enemy), 200);
    CharacterTracker::Instance()->TrackLivingCharacter(seventh);
    App.SetMode(GameMode::BattleRoyale);
    // In this mode the weapon matters even close by: the sword keeps all its pieces, the hammer
    // about half.
    EXPECT_EQ(pieces(12, Sword, Enemy), 200);
    EXPECT_NEAR(pieces(12, Hammer, Enemy), 100, 30);
}

TEST_F(BudgetTest, SoundsCountTheirDistanceFromWhereThePlayerLooks)
{
    // The focus moves with the camera, so the camera's own position is again 3 away from it.
    Camera::Main()->Self().SetPosition({900, 0, 0});
    App.Frames(2);
    EXPECT_FLOAT_EQ(PlayerCameraManager::Instance()->GetDistanceToCameraFocus({900, 0, 0}), 3);
}

TEST_F(BudgetTest, WhatThePlayerCutsOffBurns)
{
    auto burning = [&](Character* attacker, DamageSourceType source)
    {
        int count = 0;
        for (int i = 0; i < 200; ++i)
            count += Budget->ShouldSetFireToGarbageFromWeaponImpact(Part, attacker, source);
        return count;
    };
    EXPECT_EQ(burning(Player, DamageSourceType::Sword), 200);
    EXPECT_NEAR(burning(Player, DamageSourceType::Laser), 50, 25);
    EXPECT_EQ(burning(Enemy, DamageSourceType::Sword), 0);
    // The lambda reads Part at each call, so from here on the enemy strikes a block of the
    // player's.
    Part = &App.Block("Own", {2, 2, 2}, {}, &Player->Self());
    EXPECT_EQ(burning(Enemy, DamageSourceType::Hammer), 200);
}

} // namespace tarnwick
