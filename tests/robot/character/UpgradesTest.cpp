#include "combat/weapons/WeaponModel.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Stage.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Trick : public Ability
{
public:
    int Commands = 0;
    void TryActivateAbility(int frame) override { SetIsUsingAbility(true, frame); }
    void ExecuteCommand(const FPMoveCommand&) override { ++Commands; }
};

class UpgradesTest : public testing::Test
{
protected:
    SoloStage stage;
    TestApp& app = stage.Own;

    template <class T>
    T& define(UpgradeType upgradeType)
    {
        T& definition = stage.Own.AddManager<T>();
        definition.UpgradeType = upgradeType;
        auto& all = UpgradeManager::Instance()->UpgradeDescriptions;
        all.emplace(all.begin(), definition); // takes precedence over the game's own
        return definition;
    }

    UpgradesTest() { stage.Template().Self().Add<EnergySource>().FillRate = 0.5f; }
    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }
    FirstPersonMover& spawn(std::vector<UpgradeTypeAndLevel> upgrades)
    {
        stage.GiveUpgrades(std::move(upgrades));
        return stage.Spawn();
    }
};

TEST_F(UpgradesTest, GiveWeaponsThatItsModelHas)
{
    stage.AddWeapons({WeaponType::Shield, WeaponType::DualSword, WeaponType::DualHammer, WeaponType::Hammer});
    define<SingleValueFloatUpgrade>(UpgradeType::Hammer).Value = 1.5f;
    FirstPersonMover& robot =
        spawn({{UpgradeType::SwordUnlock}, {UpgradeType::DualWieldingSwordHammer}, {UpgradeType::Hammer}});
    EXPECT_FALSE(robot.HasWeapon(WeaponType::Sword)); // the model has no such weapon
    EXPECT_TRUE(robot.HasWeapon(WeaponType::DualSword) && robot.HasWeapon(WeaponType::DualHammer));
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Hammer);
    const CharacterModel& model = *robot.GetCharacterModel();
    EXPECT_TRUE(model.GetWeaponModel(WeaponType::Hammer)->Self().IsActive());
    EXPECT_EQ(model.GetWeaponModel(WeaponType::Hammer)->Self().LocalScale().X, 1.5f);
    EXPECT_FALSE(model.GetWeaponModel(WeaponType::DualSword)->Self().IsActive());
}

TEST_F(UpgradesTest, AShieldAloneIsNoWeapon)
{
    stage.AddWeapons({WeaponType::Shield});
    FirstPersonMover& robot = spawn({{UpgradeType::ShieldSize}});
    EXPECT_TRUE(robot.HasWeapon(WeaponType::Shield));
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::None);
    EXPECT_FALSE(robot.GetCharacterModel()->GetWeaponModel(WeaponType::Shield)->Self().IsActive());
}

TEST_F(UpgradesTest, AWeaponThatItsSpawnerAsksForIsTheFirstInHand)
{
    stage.AddWeapons({WeaponType::Sword, WeaponType::Spear});
    stage.GiveUpgrades({{UpgradeType::SwordUnlock}, {UpgradeType::SpearUnlock}});
    FirstPersonMover& robot =
        *app.Get<Session>().Instantiate(EntityTemplateTable::Mech_Player).Find<FirstPersonMover>();
    robot.CreateCharacterModel(*robot.CharacterModelTemplate);
    robot.SetEquippedWeaponType(WeaponType::Spear, true);
    app.Frames(2);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Spear);
}

TEST_F(UpgradesTest, ChangeItsSizeSpeedAndEnergy)
{
    auto& size = define<SizeUpgrade>(UpgradeType::Size);
    size.PlayerScale = 1.5f, size.MoveSpeedOverride = 5, size.JumpMultiplier = 0.5f;
    define<SingleValueUpgrade>(UpgradeType::EnergyCapacity).Value = 4;
    define<SingleValueFloatUpgrade>(UpgradeType::EnergyRecharge).Value = 2;
    FirstPersonMover& robot =
        spawn({{UpgradeType::Size}, {UpgradeType::EnergyCapacity}, {UpgradeType::EnergyRecharge}});
    EXPECT_EQ(robot.Self().LocalScale().Y, 1.5f);
    EXPECT_EQ(robot.GetBaseMoveSpeed(), 5);
    EnergySource& energy = *robot.GetEnergySource();
    EXPECT_EQ(energy.GetCurrentEnergy(), 4);
    energy.Consume(3);
    app.Frames(60);
    EXPECT_NEAR(energy.GetCurrentEnergy(), 2, 0.01f);
    robot.SetJumpKeyDown(true);
    app.Frames();
    EXPECT_NEAR(robot.GetVelocity().Y, Stage::JumpSpeed / 2 + Stage::Gravity / 60, 0.001f);
}

TEST_F(UpgradesTest, GiveAbilitiesOneOfWhichIsAtHand)
{
    app.Types.Add<Trick>();
    Object& trick = app.World.CreateTemplate("Trick");
    auto& ability = trick.Add<Trick>();
    for (UpgradeType type : {UpgradeType::GiveArmor, UpgradeType::SmashJump, UpgradeType::FlameBreath})
        define<AbilityUpgrade>(type).AbilityTemplate = ability;
    FirstPersonMover& robot = spawn({{UpgradeType::GiveArmor}, {UpgradeType::SmashJump}, {UpgradeType::FlameBreath}});
    // Abilities are in the order of their types: FlameBreath, GiveArmor, SmashJump.
    auto press = [&](void (Character::*key)(bool)) { (robot.*key)(true), app.Frames(); };
    EXPECT_TRUE(robot.CurrentAbilityIs(UpgradeType::FlameBreath));
    press(&Character::SetNextAbilityButtonDown);
    press(&Character::SetNextAbilityButtonDown);
    EXPECT_TRUE(robot.CurrentAbilityIs(UpgradeType::SmashJump));
    press(&Character::SetNextAbilityButtonDown);
    EXPECT_EQ(robot.GetState()->CurrentAbilityIndex, 0);
    press(&Character::SetUseAbilityButtonDown);
    EXPECT_TRUE(robot.IsUsingAbility(UpgradeType::FlameBreath) && robot.IsUsingSpecialAttackAbility());
    EXPECT_FALSE(robot.IsUsingAbility(UpgradeType::SmashJump));
    EXPECT_TRUE(robot.GetState()->IsUsingCurrentAbility);
    press(&Character::SetNextAbilityButtonDown); // not possible while one is in use
    EXPECT_TRUE(robot.CurrentAbilityIs(UpgradeType::FlameBreath));
    EXPECT_EQ(robot.GetAbility<Trick>()->Commands, 1); // not counting the command that started it
}

TEST_F(UpgradesTest, WhoFiresTheLaserStandsAndTurnsSlowly)
{
    app.Types.Add<Trick>();
    auto& laser = define<EnergyLaserUpgrade>(UpgradeType::EnergyLaser);
    laser.AbilityTemplate = app.World.CreateTemplate("Trick").Add<Trick>();
    laser.LaserXRotationSpeedMultiplier = 0.5f, laser.MaxRotationSpeed = 120;
    FirstPersonMover& robot = spawn({{UpgradeType::EnergyLaser}});
    robot.SetUseAbilityButtonDown(true);
    app.Frames();
    robot.SetUpKeyDown(true);
    robot.SetVerticalCursorMovement(20);
    for (auto [look, turn] : {std::pair(2.0f, 1.0f), {50, 2}, {-50, -2}})
    {
        const float before = robot.Self().Euler().Y;
        robot.SetHorizontalCursorMovement(look);
        app.Frames();
        EXPECT_NEAR(DeltaAngle(before, robot.Self().Euler().Y), turn, 0.01f) << look;
        EXPECT_EQ(robot.GetVerticalCameraTilt(), 0);
    }
    EXPECT_EQ(robot.Position().Flat(), Vector3());
}
} // namespace

} // namespace tarnwick
