#include "ai/AISwordsmanController.h"
#include "ai/EnemyFactory.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "level/hazards/JumpPad.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Stage.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Records when its robot draws and shoots.
struct ArcheryLog : EntityBehaviour
{
    std::vector<double> Drawn, Shot;

    void ExecuteCommand(Command& command, bool) override
    {
        const FPMoveCommandInput& keys = command.As<FPMoveCommand>().Input;
        if (keys.AttackKeyDown)
            Drawn.push_back(Time().Now);
        if (keys.AttackKeyUp)
            Shot.push_back(Time().Now);
    }
};

/// Lasts a tenth of a second, and longer while its key is held.
struct HeldTrick : Ability
{
    int Ticks = 0;

    void TryActivateAbility(int frame) override { Ticks = 0, SetIsUsingAbility(true, frame); }
    void ExecuteCommand(const FPMoveCommand& command) override
    {
        if (++Ticks > 6 && !command.Input.UseAbilityHeld)
            SetIsUsingAbility(false, command.ServerFrame());
    }
};

/// An AI in a plain robot that can have any weapon and ability, and a player far from the world's origin.
class KeysTest : public testing::Test
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;
    FirstPersonMover& player = stage.Spawn({100, 0, 100});
    AISwordsmanController* tuning = nullptr;

    void SetUp() override
    {
        CharacterTracker::Instance()->SetPlayer(&player);
        stage.AddWeapons({WeaponType::Bow, WeaponType::Sword});
        stage.GiveUpgrades({{UpgradeType::BowUnlock}});
        stage.Template().IsPlayerTeam = false;
        stage.Template().Self().Add<ArcheryLog>();
        tuning = &stage.Template().Self().Add<AISwordsmanController>();
        tuning->AllowMovingTowardsPlayer = false;
        tuning->HorzinotalCursorMovementPerRelativeRotation = 0.2f;
        tuning->WaitBetweenJumps = tuning->InitialWaitForFlameBreath = {3600, 3600};
    }
    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    /// Spawns an enemy 20 units in front of the player. At a `yaw` of 0 it looks at the player.
    FirstPersonMover& spawn(float yaw = 0)
    {
        return *EnemyFactory::Instance()
                    ->SpawnEnemyWithRotation(stage.Template().Self(), {100, 0, 80}, {0, yaw, 0})
                    ->Find<FirstPersonMover>();
    }
    void grant(std::initializer_list<UpgradeType> abilities)
    {
        std::vector<UpgradeTypeAndLevel> upgrades;
        for (const UpgradeType type : abilities)
        {
            UpgradeDescription* definition = UpgradeManager::Instance()->GetUpgrade(type, 1);
            definition->As<AbilityUpgrade>()->AbilityTemplate = app.World.CreateTemplate("Trick").Add<HeldTrick>();
            upgrades.push_back({type});
        }
        stage.GiveUpgrades(upgrades);
    }
};

TEST_F(KeysTest, AnArcherHoldsItsArrowUntilItFacesItsTargetAndRestsAfterIt)
{
    tuning->MaxRangeToAttackBow = 50;
    tuning->AttackDuration = {1, 1};
    tuning->WaitBetweenAttacks = {0.5f, 0.5f};
    tuning->MaxAngleToFire = 10;
    tuning->HorzinotalCursorMovementPerRelativeRotation = 0;
    FirstPersonMover& robot = spawn(30);
    const ArcheryLog& log = *robot.Find<ArcheryLog>();
    app.RunFor(1.6);
    ASSERT_EQ(log.Drawn.size(), 1u);
    EXPECT_TRUE(log.Shot.empty());

    robot.Self().SetEuler({});
    app.RunFor(1.25);
    ASSERT_EQ(log.Drawn.size(), 2u);
    ASSERT_EQ(log.Shot.size(), 2u);
    EXPECT_NEAR(log.Drawn[1] - log.Drawn[0], 1.2, 0.04);
    EXPECT_NEAR(log.Shot[1] - log.Drawn[1], 1, 0.04);
}

TEST_F(KeysTest, ItLeadsARunningTargetButNeverOneThatStands)
{
    tuning->UsePredictiveAiming = true;
    tuning->WaitBetweenAimMeasurements = 0.2f;
    FirstPersonMover& robot = spawn();
    const auto lead = [&] { return DeltaAngle(YawOf(player.Position() - robot.Position()), YawOf(robot.Forward())); };
    EXPECT_FALSE(app.RunUntil([&] { return std::abs(lead()) > 1; }, 1)) << "not at its first look either";
    player.SetRightKeyDown(true);
    app.RunFor(0.8);
    EXPECT_GT(lead(), 4);
}

TEST_F(KeysTest, ItTakesTheBowHalfASecondAfterItsTargetHasGotAway)
{
    stage.GiveUpgrades({{UpgradeType::SwordUnlock}, {UpgradeType::BowUnlock}});
    tuning->AllowSwitchingWeapons = true;
    tuning->RangeToSwitchToSwords = 8;
    tuning->RangeToSwitchToBow = 15;
    FirstPersonMover& robot = spawn();
    app.RunFor(0.4);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Sword);
    app.RunFor(0.2);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Bow);
}

TEST_F(KeysTest, ItLeafsToEachAbilityWhenItsTimeHasComeAndStandsWhileItBreathesFire)
{
    grant({UpgradeType::EnergyLaser, UpgradeType::FlameBreath, UpgradeType::SummonAlly});
    tuning->AllowMovingTowardsPlayer = tuning->UseEnergyLaser = tuning->UseSummonAlly = true;
    tuning->InitialWaitForFlameBreath = tuning->MaxFlameBreathTime = {0.5f, 0.5f};
    tuning->WaitBetweenFlameBreaths = tuning->WaitBetweenEnergyLasers = tuning->WaitBetweenSummonAllies = {60, 60};
    FirstPersonMover& robot = spawn();
    const double start = app.Time.Now;
    const auto whenItUses = [&](UpgradeType ability)
    { return app.RunUntil([&] { return robot.IsUsingAbility(ability); }, 3) ? app.Time.Now - start : -1; };
    EXPECT_NEAR(whenItUses(UpgradeType::SummonAlly), 0.1, 0.1);
    EXPECT_NEAR(whenItUses(UpgradeType::FlameBreath), 0.6, 0.1);
    app.RunFor(0.4);
    EXPECT_TRUE(robot.IsUsingAbility(UpgradeType::FlameBreath));
    EXPECT_FALSE(robot.IsAnyMovementKeyDown());
    EXPECT_NEAR(whenItUses(UpgradeType::EnergyLaser), 2.1, 0.1);
}

TEST_F(KeysTest, ItGoesToAJumpPadOnceItsTargetHasStayedAboveIt)
{
    stage.Block({100, 5, 100}, {4, 10, 4});
    player.Self().SetPosition({100, 10, 100});
    Object& pad = app.World.Create("Pad");
    pad.SetPosition({115, 0, 85});
    LevelManager::Instance()->TrackJumpPad(pad.Add<JumpPad>());
    tuning->AllowMovingTowardsPlayer = true;
    tuning->SeekJumpPadIfPlayerAbove = 7;
    tuning->SeekJumpPadWithinYDistance = 3;
    FirstPersonMover& robot = spawn();
    app.RunFor(1.9);
    EXPECT_NEAR(robot.Position().X, 100, 1);
    EXPECT_TRUE(app.RunUntil([&] { return Distance(robot.Position(), pad.Position()) < 2; }, 3));

    robot.GetAIController()->OnJumpedOnJumpPad();
    app.RunFor(3);
    EXPECT_GT(Distance(robot.Position(), pad.Position()), 10) << "it leaves pads alone for a while";
}
} // namespace

} // namespace tarnwick
