#include "combat/weapons/WeaponKind.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/UpgradeCollection.h"
#include "voxel/Volume.h"

namespace tarnwick
{

namespace
{
using ArsenalTest = RingTest;
using U = UpgradeType;

TEST_F(ArsenalTest, EachKindComesWithItsUpgradeAndCuts)
{
    float place = 0;
    for (const WeaponKind& kind : WeaponKinds::All().Each())
    {
        SCOPED_TRACE(EnumName(kind.Type));
        FirstPersonMover& robot = Spawn({{kind.Upgrade}}, {place += 20, 0, 0});
        EXPECT_TRUE(robot.HasWeapon(kind.Type));
        if (kind.Use != WeaponUse::Melee)
            continue;
        robot.SetEquippedWeaponType(kind.Type, false);
        App.Frames(5);
        robot.SetAttackKeyDown(true);
        EXPECT_TRUE(App.RunUntil([&] { return robot.IsWeaponDamageActive(); }, kind.StrokeTime));
    }
}

TEST_F(ArsenalTest, GoesRoundItsWeaponsAndLeavesTheShieldOut)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::ShieldSize}, {U::Hammer}, {U::SpearUnlock}});
    const CharacterModel& model = *robot.GetCharacterModel();
    for (const auto& [weapon, idle] : {std::pair{WeaponType::Hammer, "Idle_Hammer"},
                                       {WeaponType::Spear, "Idle_Spear_Underhand"},
                                       {WeaponType::Sword, "Idle_Sword"}})
    {
        robot.GoToNextWeapon();
        App.Frames(15);
        EXPECT_EQ(robot.GetState()->EquippedWeaponType.As<WeaponType>(), weapon);
        EXPECT_EQ(Upper(robot), idle);
        for (WeaponType type : {WeaponType::Sword, WeaponType::Hammer, WeaponType::Spear, WeaponType::Shield})
            EXPECT_EQ(model.IsWeaponModelVisibleAndNotDropped(type),
                      type == weapon || (type == WeaponType::Shield && weapon == WeaponType::Spear));
    }
}

TEST_F(ArsenalTest, AnEmptyHandTakesTheWeaponThatItsPlayerHasJustBought)
{
    const auto buy = [&](FirstPersonMover& robot, UpgradeType upgrade)
    {
        robot.Find<PreconfiguredUpgradeCollection>()->AddUpgradeIfMissing(upgrade, 1);
        DispatchEvent(GlobalEvents::UpgradeCompleted, UpgradeManager::Instance()->GetUpgrade(upgrade, 1));
        App.Frames(3);
        return robot.GetEquippedWeaponType();
    };
    FirstPersonMover& robot = Spawn({{U::KickUnlock}});
    EXPECT_EQ(buy(robot, U::ShieldSize), WeaponType::None);
    EXPECT_EQ(buy(robot, U::Hammer), WeaponType::Hammer);
    EXPECT_EQ(buy(robot, U::SwordUnlock), WeaponType::Hammer);
    robot.SetEquippedWeaponType(WeaponType::None, false); // as in a cutscene
    EXPECT_EQ(buy(robot, U::Dash), WeaponType::None);

    FirstPersonMover& maimed = Spawn({{U::FlameBreath}, {U::SwordUnlock}}, {20, 0, 0});
    Cut(maimed, "LowerArmR");
    ASSERT_TRUE(maimed.IsAlive());
    EXPECT_EQ(buy(maimed, U::SpearUnlock), WeaponType::None) << "it has no arm for that";
    EXPECT_EQ(buy(maimed, U::FireGrenade), WeaponType::Grenade);
}

TEST_F(ArsenalTest, ShieldAndBowTakeTheColourOfTheirBearer)
{
    constexpr Colour green(0, 1, 0);
    FirstPersonMover& robot = Spawn({{U::SpearUnlock}});
    CharacterModel& model = *robot.GetCharacterModel();
    model.OverridePatternColor(green, false);
    for (const UpgradeType bought : {U::ShieldSize, U::BowUnlock})
        robot.Find<PreconfiguredUpgradeCollection>()->AddUpgradeIfMissing(bought, 1);
    robot.RefreshUpgrades();
    for (const WeaponType type : {WeaponType::Shield, WeaponType::Bow})
    {
        int painted = 0, old = 0;
        for (const Volume* part : model.GetWeaponModel(type)->Self().AllBelow<Volume>(Look::Everywhere))
            for (const Voxel& voxel : part->GetCurrentFrame().Voxels.All())
            {
                painted += voxel.Color == green.Bytes();
                old += voxel.Color == model.PatternColor.Bytes() || voxel.Color == model.SecondPatternColor.Bytes();
            }
        EXPECT_GT(painted, 0) << EnumName(type);
        EXPECT_EQ(old, 0) << EnumName(type);
    }
}

TEST_F(ArsenalTest, ASwitchWaitsForTheStrokeAndIsForgottenWithItsWeapon)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::Hammer}, {U::BowUnlock}});
    auto strikeAndAskFor = [&](void (Character::*key)(bool))
    {
        robot.SetAttackKeyDown(true);
        App.Frames(30);
        (robot.*key)(true);
        App.Frames();
        EXPECT_TRUE(robot.IsWaitingToSwitchWeapon());
    };
    strikeAndAskFor(&Character::SetWeapon3ButtonDown);
    App.RunUntil([&] { return robot.GetEquippedWeaponType() == WeaponType::Hammer; }, 1);
    EXPECT_EQ(App.Time.ServerFrame - robot.GetState()->LatestAttackServerFrame, 40);
    EXPECT_FALSE(robot.IsWaitingToSwitchWeapon());

    robot.SetEquippedWeaponType(WeaponType::Sword, false);
    App.Frames(5);
    strikeAndAskFor(&Character::SetWeapon2ButtonDown);
    Cut(robot, "LowerArmL");
    EXPECT_FALSE(robot.IsWaitingToSwitchWeapon());
}

TEST_F(ArsenalTest, ASwitchOnTheFloorLeavesItLying)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::Hammer}});
    robot.SendFalling({0, 0, -1}, 0.3f, 1, 0.5f, nullptr);
    App.RunFor(0.8);
    robot.GoToNextWeapon();
    App.Frames(5);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Hammer);
    EXPECT_EQ(Upper(robot), "Fallen");
}

TEST_F(ArsenalTest, TheHammerLeansWhereItWalksAndComesBack)
{
    FirstPersonMover& robot = Spawn({{U::Hammer}});
    robot.SetHorizontalMovement(1);
    App.RunFor(0.5);
    EXPECT_EQ(robot.GetState()->HammerIdleRight, 1);
    robot.SetHorizontalMovement(0), robot.SetVerticalMovement(1);
    App.RunFor(1);
    EXPECT_NEAR(robot.GetCharacterModel()->UpperAnimator->Float("HammerIdleRight"), 0.68f, 0.01f);
}

TEST_F(ArsenalTest, TwoWeaponsSlamEverybodyNearAndEachStrokeNeedsItsArm)
{
    const Upgrades upgrades{{U::DualWieldingSwordHammer}, {U::FlameBreath}}; // which keeps it alive without an arm
    FirstPersonMover &robot = Spawn(upgrades), &near = Spawn({}, {7, 0, 5}), &far = Spawn({}, {25, 0, 0});
    robot.CannotFallOver = true; // otherwise its own strike would knock it over, too
    for (const auto& [stick, stroke] : {std::pair{-1.0f, "StrikeBack"}, {0.0f, "StrikeForward"}})
    {
        robot.SetVerticalMovement(stick), robot.SetAttackKeyDown(true);
        App.Frames();
        robot.SetVerticalMovement(0);
        EXPECT_EQ(Upper(robot), stroke);
        App.RunUntil([&] { return !robot.IsSwingingMeleeWeapon(); });
    }
    EXPECT_TRUE(near.IsDownFromKickByOtherCharacter());
    EXPECT_FALSE(far.HasFallenDown());

    FirstPersonMover& maimed = Spawn(upgrades, {-50, 0, 0});
    Cut(maimed, "LowerArmR");
    EXPECT_EQ(maimed.GetEquippedWeaponType(), WeaponType::DualHammer);
    for (AttackDirection way :
         {AttackDirection::Forward, AttackDirection::Left, AttackDirection::Right, AttackDirection::Back})
        EXPECT_EQ(maimed.CantAttackInDirectionDueToLimbDamage(way),
                  way == AttackDirection::Right || way == AttackDirection::Back);
}
} // namespace

} // namespace tarnwick
