#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct KnockdownTest : RingTest
{
    void knockDown(FirstPersonMover& robot, float stayDown = 1, Character* kicker = nullptr)
    {
        robot.SendFalling({0, 0, -1}, 0.5f, stayDown, 0.5f, kicker);
        App.Frames(2);
    }
};

TEST_F(KnockdownTest, AnEnemysLandingAndItsFallRightAfterAStepAreHeard)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}});
    const auto heard = [&] { return Sounds.Heard("FootstepRobot"); };
    robot.TriggerJump({0, 9, 0});
    App.RunFor(1);
    EXPECT_EQ(heard(), 2) << "both feet";

    robot.SetVerticalMovement(1);
    ASSERT_TRUE(App.RunUntil([&] { return heard() == 4; }, 2));
    robot.SendFalling({0, 0, -1}, 0.1f, 1, 0.5f, nullptr);
    App.Frames(8);
    EXPECT_EQ(Legs(robot), "Fallen");
    EXPECT_EQ(heard(), 6);
}

TEST_F(KnockdownTest, LiesUntilAKeySaysWhereToRoll)
{
    const struct
    {
        Vector2 Stick;
        bool Attacks;
        const char* Roll;
        Vector3 Way;
        double Seconds;
    } cases[] = {{{0, 1}, false, "Fallen_RollUp", {0, 0, 2}, 1},
                 {{1, 0}, true, "Fallen_RollUp", {0, 0, 2}, 1},
                 {{0, -1}, false, "Fallen_RollBack", {0, 0, -10}, 1},
                 {{-1, -1}, false, "Fallen_RollLeft", {-10, 0, 0}, 0.8},
                 {{1, 0}, false, "Fallen_RollRight", {10, 0, 0}, 0.8}};
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}}, {}, 70);
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Roll);
        knockDown(robot, 0.25f);
        EXPECT_TRUE(robot.IsFalling());
        EXPECT_NEAR(robot.Forward().Z, 1, 0.001f); // facing the blow
        App.RunFor(1.3);
        EXPECT_TRUE(robot.IsOnFloorFromKick() && !robot.IsFalling());
        EXPECT_EQ(Legs(robot) + Upper(robot), "FallenFallen");
        const Vector3 start = robot.Position();
        robot.SetHorizontalMovement(one.Stick.X), robot.SetVerticalMovement(one.Stick.Y);
        robot.SetAttackKeyDown(one.Attacks);
        App.Frames(2);
        robot.ResetInputKeys();
        EXPECT_EQ(Legs(robot), one.Roll);
        App.RunFor(one.Seconds - 0.1);
        EXPECT_TRUE(robot.HasFallenDown());
        App.RunFor(0.15);
        EXPECT_FALSE(robot.HasFallenDown() || robot.GetState()->IsOnFloorFromKick);
        EXPECT_LT(Distance(robot.Position() - start, one.Way), 0.45f);
        App.RunFor(0.3);
        EXPECT_EQ(Legs(robot) + Upper(robot), "IdleIdle_Sword");
    }
    EXPECT_EQ(robot.GetAttackCount(), 0);
}

TEST_F(KnockdownTest, StaysDownForItsTimeAndWhileItIsStunned)
{
    auto secondsDown = [&](Upgrades upgrades, float multiplier, float stun)
    {
        FirstPersonMover& robot = Spawn(std::move(upgrades));
        const double start = App.Time.Now;
        robot.SetVerticalMovement(1);
        knockDown(robot, multiplier);
        if (stun > 0)
            robot.SetStunned(stun);
        App.Frames(2);
        EXPECT_NE(Legs(robot), "Stunned_Upright");
        App.RunUntil([&] { return robot.IsGettingUpFromKick(); });
        robot.Self().Destroy();
        return App.Time.Now - start;
    };
    EXPECT_NEAR(secondsDown({}, 1, 0), 1.6, 0.1);
    EXPECT_NEAR(secondsDown({}, 0.5f, 0), 0.8, 0.1);
    EXPECT_NEAR(secondsDown({}, 0.5f, 2), 2, 0.1);
    EXPECT_LT(secondsDown({{U::GetUp}}, 1, 0), 1.3);
}

TEST_F(KnockdownTest, ItsPoseIsRightAfterAFallThatOutlastsItsRoll)
{
    for (const bool isThrownAgain : {false, true})
    {
        SCOPED_TRACE(isThrownAgain);
        FirstPersonMover& robot = Spawn({{U::SwordUnlock}}, {isThrownAgain ? 30.0f : 0, 90, 0});
        knockDown(robot, 0.1f);
        robot.SetVerticalMovement(1);
        ASSERT_TRUE(App.RunUntil([&] { return !robot.IsOnFloorFromKick(); }));
        robot.ResetInputKeys();
        ASSERT_TRUE(robot.IsFalling());
        if (isThrownAgain)
            knockDown(robot);
        else
            robot.PlayImpactReactAnimation({0, 0, 1}, "");
        ASSERT_TRUE(App.RunUntil([&] { return !robot.IsFalling(); }));
        App.RunFor(0.8);
        EXPECT_EQ(robot.HasFallenDown(), isThrownAgain);
        EXPECT_EQ(Legs(robot) + Upper(robot), isThrownAgain ? "FallenFallen" : "IdleIdle_Sword");
    }
}

TEST_F(KnockdownTest, LegsDoNotStandInMidAirAfterAKick)
{
    FirstPersonMover& robot = Spawn({{U::KickUnlock}});
    robot.SetJumpKeyDown(true), robot.SetSecondAttackKeyDown(true);
    App.RunFor(0.7);
    ASSERT_TRUE(robot.IsJumping());
    EXPECT_EQ(Legs(robot), "InAir");
}

TEST_F(KnockdownTest, AStunStopsEverythingForItsTime)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::Jetpack}, {U::EnergyCapacity, 3}});
    robot.SetJetPackKeyHeld(true);
    App.Frames(3);
    robot.SetStunned(0.5f);
    App.Frames(2);
    const Vector3 there = robot.Position();
    const int children = robot.Self().ChildCount();
    robot.SetVerticalMovement(1), robot.SetAttackKeyDown(true);
    App.RunFor(0.4);
    EXPECT_EQ(robot.Position(), there);
    EXPECT_FALSE(robot.IsJetpackEngaged());
    EXPECT_EQ(robot.GetAttackCount(), 0);
    EXPECT_EQ(Upper(robot), "Stunned_Upright");
    EXPECT_TRUE(robot.Self().Child(children - 1).IsActive()); // the sparks
    const Object& sparks = robot.Self().Child(children - 1);
    App.RunFor(0.3);
    EXPECT_FALSE(robot.GetState()->IsStunned || sparks.IsActive());
    EXPECT_GT(robot.Position().Z, there.Z + 1);
}

TEST_F(KnockdownTest, KicksWhereTheStickPoints)
{
    float x = 0;
    for (const Vector2 stick : {Vector2(0, 0), {0, -1}, {-1, 0}, {1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
    {
        SCOPED_TRACE(testing::Message() << stick.X << " " << stick.Y);
        const Vector3 here(x += 25, 0, 0),
            way = stick.Length() > 0 ? Vector3(stick.X, 0, stick.Y).Unit() : Vector3(0, 0, 1);
        FirstPersonMover &kicker = Spawn({{U::KickUnlock}}, here),
                         &victim = Spawn({{U::SwordUnlock}}, here + way * 3.4f, 200);
        const int impacts = Sounds.Heard("KickImpact");
        kicker.SetHorizontalMovement(stick.X), kicker.SetVerticalMovement(stick.Y), kicker.SetSecondAttackKeyDown(true);
        App.Frames();
        kicker.ResetInputKeys();
        EXPECT_TRUE(kicker.IsKicking());
        EXPECT_TRUE(App.RunUntil([&] { return victim.IsFalling(); }, 0.4));
        EXPECT_GT(Dot(victim.GetVelocity().Flat().Unit(), way), 0.99f);
        EXPECT_EQ(victim.GetCharacterWhoKickedUsServer(), &kicker);
        App.RunFor(0.55);
        EXPECT_EQ(Sounds.Heard("KickImpact"), impacts + 1);
        EXPECT_FALSE(kicker.IsKicking() || kicker.GetCharacterModel()->IsKickProbeActive());
        kicker.Self().Destroy(), victim.Self().Destroy();
    }
}

TEST_F(KnockdownTest, AGiantKicksAtLeastAsFarAsOthersInEveryDirection)
{
    float x = 0;
    for (const Vector2 stick : {Vector2(0, 0), {0, -1}, {-1, 0}, {1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
    {
        SCOPED_TRACE(testing::Message() << stick.X << " " << stick.Y);
        const Vector3 way = stick.Length() > 0 ? Vector3(stick.X, 0, stick.Y).Unit() : Vector3(0, 0, 1);
        const auto hits = [&](Upgrades upgrades, float distance)
        {
            const Vector3 here(x += 25, 0, 0);
            FirstPersonMover &kicker = Spawn(std::move(upgrades), here),
                             &victim = Spawn({{U::SwordUnlock}}, here + way * distance, 200);
            kicker.SetHorizontalMovement(stick.X), kicker.SetVerticalMovement(stick.Y);
            kicker.SetSecondAttackKeyDown(true);
            App.Frames();
            kicker.ResetInputKeys();
            const bool isHit = App.RunUntil([&] { return victim.IsFalling(); }, 0.6);
            kicker.Self().Destroy(), victim.Self().Destroy();
            return isHit;
        };
        float farthest = 3;
        while (farthest < 8 && hits({{U::KickUnlock}}, farthest + 0.25f))
            farthest += 0.25f;
        EXPECT_GE(farthest, 3.25f);
        for (float distance = 3.5f; distance <= farthest; distance += 0.5f)
            EXPECT_TRUE(hits({{U::KickUnlock}, {U::Size}}, distance)) << distance;
        EXPECT_TRUE(hits({{U::KickUnlock}, {U::Size}}, farthest)) << farthest;
    }
}

TEST_F(KnockdownTest, OnlyAPowerKickTakesOthersAlongAndAllCountForTheKicker)
{
    for (const bool isPowerful : {false, true})
    {
        const float x = isPowerful ? 50 : 0;
        FirstPersonMover& kicker = Spawn({{U::KickUnlock}, {isPowerful ? U::KickPower : U::SwordUnlock}}, {x, 0, 0});
        FirstPersonMover &second = Spawn({}, {x, 0, 3.4f}), &third = Spawn({}, {x, 0, 11});
        kicker.SetSecondAttackKeyDown(true);
        App.RunFor(1.2);
        EXPECT_TRUE(second.HasFallenDown());
        EXPECT_EQ(third.HasFallenDown(), isPowerful);
        third.Kill(nullptr, DamageSourceType::Lava, -1);
        EXPECT_EQ(third.GetKiller(), isPowerful ? &kicker : nullptr);
    }
}

TEST_F(KnockdownTest, KicksOnlyThePiecesThatLieReady)
{
    FirstPersonMover& kicker = Spawn({{U::KickUnlock}});
    Object& piece = App.World.Create("Piece");
    Collider& collider = piece.Add<BoxCollider>();
    const RigidBody& body = piece.Add<RigidBody>();
    GarbageTarget& garbage = piece.Add<GarbageTarget>();
    constexpr bool awayFromProbe = false, disableKickingGarbage = true;
    kicker.OnKickProbeCollidedWith(collider, awayFromProbe, !disableKickingGarbage);
    garbage.MarkReadyToCollect();
    kicker.OnKickProbeCollidedWith(collider, awayFromProbe, disableKickingGarbage);
    EXPECT_EQ(body.Velocity(), Vector3());
    kicker.OnKickProbeCollidedWith(collider, awayFromProbe, !disableKickingGarbage);
    EXPECT_LT(Distance(body.Velocity(), Vector3(0, 0.75f, 1) * 26), 0.01f);
}

TEST_F(KnockdownTest, AShieldBashesInPlaceOfAKick)
{
    FirstPersonMover& plain = SpawnPlayer({{U::SpearUnlock}, {U::ShieldSize}, {U::KickUnlock}}, {30, 0, 0});
    const int& hints = Count(GlobalEvents::PlayerTriedKickingWithShield);
    FirstPersonMover& basher = Spawn({{U::SpearUnlock}, {U::ShieldSize}, {U::KickUnlock}, {U::ShieldBash}});
    FirstPersonMover& victim = Spawn({}, {0, 0, 7}, 180);
    plain.SetSecondAttackKeyDown(true), basher.SetSecondAttackKeyDown(true);
    App.Frames(2);
    EXPECT_EQ(hints, 1);
    EXPECT_FALSE(plain.IsKicking());
    EXPECT_TRUE(basher.IsKicking());
    EXPECT_TRUE(App.RunUntil([&] { return victim.IsFalling(); }, 0.5));
}

TEST_F(KnockdownTest, IsPushedByWoundsAtMostOnceInTwoSecondsAndThrownToWhereItIsMended)
{
    FirstPersonMover& robot = Spawn({});
    for (int i = 0; i < 3; ++i)
    {
        robot.KnockBackCharacter({12, 30, 0}, 2);
        App.RunFor(1.1);
    }
    EXPECT_LT(Distance(robot.Position(), {4, 0, 0}), 0.45f);
    robot.RepairSendFlyingTowards({-20, 0, 10});
    App.RunFor(1.9);
    EXPECT_TRUE(robot.IsOnFloorFromKick());
    EXPECT_LT(Distance(robot.Position(), {-20, 0, 10}), 0.3f);
}

TEST_F(KnockdownTest, KnowsWhenItFallsOutOfTheWorld)
{
    FirstPersonMover &high = Spawn({}, {0, 90, 0}), &outside = Spawn({}, {300, 0, 0});
    App.RunFor(1.1);
    EXPECT_FALSE(high.IsFreeFallingWithNoGroundInSight());
    EXPECT_TRUE(outside.IsFreeFallingWithNoGroundInSight());
}
} // namespace

} // namespace tarnwick
