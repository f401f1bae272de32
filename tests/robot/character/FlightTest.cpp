#include "core/foundation/GlobalEventManager.h"
#include "engine/render/ParticleSystem.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
using FlightTest = RingTest;
using U = UpgradeType;

TEST_F(FlightTest, DashesOnceAPressWhenItIsRestedAndCanPay)
{
    FirstPersonMover& robot = SpawnPlayer({{U::Dash}, {U::EnergyCapacity, 3}});
    const DashUpgrade& dash = *robot.GetUpgrade<DashUpgrade>(U::Dash);
    float wanted = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InsufficientEnergyAttempt,
                                                     Callback<float>([&](float cost) { wanted = cost; }));
    auto press = [&](double seconds)
    {
        robot.SetJetPackKeyHeld(true);
        App.RunFor(seconds);
        robot.SetJetPackKeyHeld(false);
        App.Frames();
    };
    auto dashes = [&] { return App.RunFor(0.6), robot.Position().Z / dash.DashDistance; };
    press(dash.CooldownTime * 2);
    EXPECT_NEAR(dashes(), 1, 0.1f);
    press(0.05), press(0.05);
    EXPECT_NEAR(dashes(), 2, 0.2f);
    EXPECT_EQ(wanted, 0);
    robot.GetEnergySource()->SetCurrentEnergy(0);
    press(0.05);
    EXPECT_NEAR(dashes(), 2, 0.2f);
    EXPECT_EQ(wanted, dash.EnergyCost);
}

TEST_F(FlightTest, ATapBurnsTheLeastAndAHeldKeyAllThereIs)
{
    Template.Find<EnergySource>()->FillRate = 0;
    FirstPersonMover& robot = SpawnPlayer({{U::Jetpack}, {U::Dash}, {U::EnergyCapacity, 3}});
    const JetpackUpgrade& jetpack = *robot.GetUpgrade<JetpackUpgrade>(U::Jetpack);
    const EnergySource& energy = *robot.GetEnergySource();
    const ParticleSystem& flame = *robot.Self().FindNamed("Jetpack")->FindBelow<ParticleSystem>();
    const int &starts = Count(GlobalEvents::PlayerJetpackEngaged), &ends = Count(GlobalEvents::PlayerJetpackDisengaged);
    robot.SetJetPackKeyHeld(true);
    App.Frames();
    robot.SetJetPackKeyHeld(false);
    EXPECT_EQ(Legs(robot), "Jetpack_Idle");
    EXPECT_TRUE(flame.IsPlaying());
    App.RunUntil([&] { return !robot.IsJetpackEngaged(); });
    EXPECT_FALSE(flame.IsPlaying());
    EXPECT_NEAR(energy.GetMaxEnergy() - energy.GetCurrentEnergy(), jetpack.EnergyToDrain, 0.06f);
    EXPECT_NEAR(robot.Position().Z, jetpack.TravelVelocity * jetpack.EnergyToDrain / jetpack.EnergyDrainPerSecond,
                1.5f);
    robot.SetJetPackKeyHeld(true);
    App.Frames();
    App.RunUntil([&] { return !robot.IsJetpackEngaged(); });
    App.Frames(10);
    EXPECT_LT(energy.GetCurrentEnergy(), 0.06f);
    EXPECT_EQ(starts, 2);
    EXPECT_EQ(ends, 2);
}

TEST_F(FlightTest, AFlightEndsWithItsUpgrade)
{
    FirstPersonMover& robot = Spawn({{U::Jetpack}});
    robot.SetJetPackKeyHeld(true);
    App.Frames(3);
    ASSERT_TRUE(robot.IsJetpackEngaged());
    PreconfiguredUpgradeCollection& upgrades = *robot.Find<PreconfiguredUpgradeCollection>();
    upgrades.Upgrades.clear();
    upgrades.InitializeUpgrades();
    App.Frames();
    EXPECT_FALSE(robot.IsJetpackEngaged() || robot.GetCharacterModel()->GetLegsBool("IsJetPackEngaged"));
}

TEST_F(FlightTest, KicksAndChargesInFlight)
{
    const Upgrades upgrades{{U::SwordUnlock}, {U::Jetpack}, {U::KickUnlock}, {U::EnergyCapacity, 3}};
    FirstPersonMover &kicker = Spawn(upgrades), &striker = Spawn(upgrades, {30, 0, 0}), &victim = Spawn({}, {0, 0, 24});
    for (FirstPersonMover* robot : {&kicker, &striker})
        robot->SetJetPackKeyHeld(true), robot->SetHorizontalMovement(1);
    App.Frames();
    kicker.SetSecondAttackKeyDown(true), striker.SetAttackKeyDown(true);
    App.Frames();
    kicker.SetHorizontalMovement(0);
    EXPECT_EQ(Legs(kicker), "KickJetpackSideLeft");
    EXPECT_EQ(Upper(striker), "StrikeChargeLeft");
    // after a time in which a kick on foot would have ended
    EXPECT_TRUE(App.RunUntil([&] { return victim.IsFalling(); }, 1.5));
}

TEST_F(FlightTest, AStraightStrokeInFlightCutsWhoIsAhead)
{
    for (const float distance : {7.0f, 9.0f})
    {
        FirstPersonMover& striker = SpawnPlayer({{U::SwordUnlock}, {U::Jetpack}, {U::EnergyCapacity, 3}}, {0, 0, -10});
        const Ref<FirstPersonMover> victim = Spawn({}, {0, 0, 10}, 180);
        striker.IsPlayerTeam = true;
        striker.SetJetPackKeyHeld(true);
        App.RunUntil([&] { return victim->Position().Z - striker.Position().Z < distance; });
        striker.SetAttackKeyDown(true);
        App.Frames();
        EXPECT_EQ(Upper(striker), "StrikeChargeForward");
        EXPECT_TRUE(App.RunUntil([&] { return !victim || !victim->IsAlive(); }, 0.7)) << distance;
        striker.Self().DestroyNow();
        if (victim)
            victim->Self().DestroyNow();
    }
}
} // namespace

} // namespace tarnwick
