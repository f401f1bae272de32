#include "engine/physics/RigidBody.h"
#include "robot/body/SeveredBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct DuelTest : RingTest
{
    /// Faces the other robot, approaches, and strikes when it can, from above or from a side.
    void fight(FirstPersonMover& robot, const Character& other)
    {
        const Vector3 way = other.Position() - robot.Position();
        const float reach = robot.GetEquippedWeaponType() == WeaponType::Spear ? 6 : 4.4f;
        const bool strikes = way.Length() < reach && !robot.IsSwingingMeleeWeapon() && _chance.Int(0, 12) == 0;
        robot.SetHorizontalCursorMovement(DeltaAngle(YawOf(robot.Forward()), YawOf(way)) * 0.3f);
        robot.SetVerticalMovement(way.Length() > reach - 0.8f || robot.HasFallenDown());
        robot.SetHorizontalMovement(strikes ? static_cast<float>(_chance.Int(-1, 2)) : 0);
        robot.SetAttackKeyDown(strikes);
    }

private:
    Random _chance{7};
};

TEST_F(DuelTest, EachPairOfWeaponsFightsUntilOneFalls)
{
    const std::pair<const char*, Upgrades> styles[] = {
        {"sword", {{U::SwordUnlock}, {U::BlockSwords}}},
        {"hammer", {{U::Hammer}}},
        {"spear", {{U::SpearUnlock}}},
        {"spear and shield", {{U::SpearUnlock}, {U::ShieldSize}, {U::BlockSwords}}},
        {"sword and hammer", {{U::DualWieldingSwordHammer}}},
    };
    for (size_t i = 0; i < std::size(styles); ++i)
        for (size_t j = i; j < std::size(styles); ++j)
        {
            SCOPED_TRACE(std::string(styles[i].first) + " against " + styles[j].first);
            const Vector3 place(static_cast<float>(i) * 80 - 160, 0, static_cast<float>(j) * 80 - 160);
            FirstPersonMover &one = Spawn(styles[i].second, place),
                             &other = Spawn(styles[j].second, place + Vector3(1, 0, 8), 180);
            EXPECT_TRUE(App.RunUntil(
                [&]
                {
                    fight(one, other), fight(other, one);
                    return !one.IsAlive() || !other.IsAlive();
                },
                40));
            EXPECT_TRUE(one.GetKiller() == &other || other.GetKiller() == &one);
            one.Self().Destroy(), other.Self().Destroy();
            for (RigidBody* leftover : App.World.All<RigidBody>())
                if (!leftover->IsKinematic())
                    leftover->Self().Destroy();
        }
}

TEST_F(DuelTest, ABlowFromAboveFellsWhoeverStandsStraightAhead)
{
    for (float way = 5; way < 13; ++way) // each time, it strikes in a different part of its step
    {
        FirstPersonMover &robot = Spawn({{U::SwordUnlock}}, {way * 20, 0, 0}),
                         &other = Spawn({{U::SwordUnlock}}, {way * 20, 0, way}, 180);
        robot.SetVerticalMovement(1);
        ASSERT_TRUE(App.RunUntil([&] { return Distance(robot.Position(), other.Position()) < 4.5f; }, 2));
        robot.SetAttackKeyDown(true);
        EXPECT_TRUE(App.RunUntil([&] { return !other.IsAlive(); }, 0.5)) << way;
        robot.Self().Destroy();
    }
}

TEST_F(DuelTest, OneRobotLosesAnArmAndALegIsKickedIntoAThirdAndDiesOnce)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::Hammer}}, {0, 0, 6}, 180);
    FirstPersonMover& winner = SpawnPlayer({{U::SwordUnlock}, {U::KickUnlock}, {U::KickPower}});
    FirstPersonMover& third = Spawn({{U::SwordUnlock}}, {0, 0, 13});
    int deaths = 0;
    robot.AddDeathListener([&] { ++deaths; });

    robot.SetEquippedWeaponType(WeaponType::Hammer, false);
    Cut(robot, "UpperArmL", &winner);
    EXPECT_TRUE(App.RunUntil([&] { return robot.GetEquippedWeaponType() == WeaponType::Sword; }, 2));

    Cut(robot, "LowerLegR", &winner);
    robot.SetVerticalMovement(1);
    EXPECT_TRUE(App.RunUntil([&] { return robot.Position().Z < 3.4f; }, 1));
    EXPECT_EQ(Legs(robot), "Run_OneLeggedLeft");
    robot.SetVerticalMovement(0);

    winner.SetSecondAttackKeyDown(true);
    EXPECT_TRUE(App.RunUntil([&] { return third.IsFalling(); }, 1.5));
    EXPECT_TRUE(robot.HasFallenDown());

    robot.SetVerticalMovement(1);
    EXPECT_TRUE(App.RunUntil([&] { return !robot.HasFallenDown(); }, 8));
    robot.SetVerticalMovement(0);
    const Object& wreck = robot.GetCharacterModel()->Self();
    const size_t pieces = App.World.All<SeveredBodyPart>().size();
    EXPECT_TRUE(App.RunUntil([&] { return fight(winner, robot), !robot.IsAlive(); }, 20));
    App.RunFor(0.5);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(robot.GetKiller(), &winner);
    EXPECT_GT(App.World.All<SeveredBodyPart>().size(), pieces);
    EXPECT_FALSE(wreck.Find<RigidBody>()->IsKinematic());
}
} // namespace

} // namespace tarnwick
