#include "engine/physics/RigidBody.h"
#include "story/space/Asteroid.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "story/space/weapons/BattleCruiserMissileLauncher.h"
#include "tests/story/space/SpaceTest.h"

namespace tarnwick
{

namespace
{

class MissilesTest : public SpaceTest
{
protected:
    const PooledTemplate& missiles = SpaceCombatManager::Instance()->BattleCruiserMissilePool;
    const PooledTemplate& warnings = SpaceCombatManager::Instance()->BattleCruiserMissileLockIndicatorPool;

    void SetUp() override { space.RunFor(13); } // until all launchers are ready

    int inFlight() const
    {
        return static_cast<int>(
            std::ranges::count_if(missiles.GetAllActiveObjects(), [](const Object* missile)
                                  { return missile->Find<BattleCruiserMissile>()->HasBeenLaunched(); }));
    }
    void launch(BattleCruiserController& from)
    {
        from.SetAttackShipRocketKeyDown(true);
        space.Frames(2);
    }
};

TEST_F(MissilesTest, OneAfterTheOtherTheyFindThePlayerAndWarnHim)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 300});
    launch(enemy);
    EXPECT_EQ(inFlight(), 1);
    launch(enemy);
    EXPECT_EQ(inFlight(), 2);
    EXPECT_EQ(warnings.GetNumActiveObjects(), 0);
    space.RunFor(1);
    EXPECT_EQ(warnings.GetNumActiveObjects(), 2);
    EXPECT_TRUE(space.RunUntil([&] { return shieldOf(ship).GetShieldPower() == 0; }, 6));
    space.RunFor(1);
    EXPECT_EQ(warnings.GetNumActiveObjects(), 0);
    EXPECT_EQ(inFlight(), 0);
}

TEST_F(MissilesTest, WhoIsSuddenlyElsewhereShakesThemOff)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 300});
    launch(enemy);
    space.RunFor(1.2);
    ASSERT_EQ(warnings.GetNumActiveObjects(), 1);
    ship.Self().SetPosition({600, 0, 300});
    space.RunFor(1);
    EXPECT_EQ(warnings.GetNumActiveObjects(), 0);
    EXPECT_EQ(inFlight(), 1);
    EXPECT_TRUE(space.RunUntil([&] { return inFlight() == 0; }, 5)) << "it flies on for ever";
    EXPECT_EQ(shieldOf(ship).GetShieldPower(), 1);
}

TEST_F(MissilesTest, TurretsShootDownWhatTheOtherSideLaunches)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 420});
    BattleCruiserController& escort = space.Spawn(EnemyType::AntiMissileEscortShip, {30, 10, 380});
    const auto guard = [&]
    {
        escort.SetAttackShipLaserKeyHeld(true);
        escort.SetAttackShipRocketKeyHeld(true);
    };
    launch(enemy); // a missile of the same team
    launch(ship);
    for (int i = 0; i < 600 && inFlight() > 0; ++i)
        guard(), space.Frames();
    EXPECT_EQ(shieldOf(enemy).GetShieldPower(), 1);
    EXPECT_EQ(shieldOf(escort).GetShieldPower(), 1);
    EXPECT_EQ(shieldOf(ship).GetShieldPower(), 0);
}

TEST_F(MissilesTest, TurretsWaitUntilAMissileHasLeftItsShip)
{
    BattleCruiserController& escort = space.Spawn(EnemyType::AntiMissileEscortShip, {20, 10, 200});
    launch(ship);
    for (int i = 0; i < 600 && inFlight() > 0; ++i)
        escort.SetAttackShipRocketKeyHeld(true), space.Frames();
    EXPECT_EQ(inFlight(), 0);
    EXPECT_EQ(shieldOf(ship).GetShieldPower(), 1);
}

TEST_F(MissilesTest, AKeyThatIsPressedAllTheTimeLaunchesOneWheneverItPaysForOne)
{
    const EnergySource& energy = *ship.GetEnergySource();
    int launched = 0, paid = 0;
    for (int i = 0, before = inFlight(); i < 60 * 26; ++i)
    {
        const float had = energy.GetCurrentEnergy();
        ship.SetAttackShipRocketKeyDown(true);
        space.Frames();
        paid += energy.GetCurrentEnergy() < had - 2;
        launched += std::max(0, inFlight() - std::exchange(before, inFlight()));
    }
    EXPECT_EQ(launched, paid);
    EXPECT_GE(launched, 6);
}

TEST_F(MissilesTest, RocksAreSoughtWhileTheyAreMarkedAndForgottenWhenHit)
{
    const auto rock = [&](const Vector3& position) -> Asteroid&
    {
        return *space.World
                    .Instantiate(*space.Resources.Template("LevelObjects/SpaceCombat/Asteroid1"), Placement(position))
                    .Find<Asteroid>();
    };
    Asteroid &plain = rock({0, 0, 260}), &target = rock({90, 0, 260});
    space.Frames(2);
    target.TryCreateLocationMarker();
    launch(ship);
    EXPECT_TRUE(space.RunUntil([&] { return target.HasTakenDamage(); }, 8));
    EXPECT_FALSE(plain.HasTakenDamage());
    EXPECT_FALSE(SpaceCombatManager::Instance()->GetTargetableAsteroidAtClosestAngleInDirection(ship.Self(), 180));
}

TEST_F(MissilesTest, ARockThatCannotBeHitYetIsNotPushedAwayEither)
{
    Asteroid& rock =
        *space.World.Instantiate(*space.Resources.Template("LevelObjects/SpaceCombat/Asteroid1")).Find<Asteroid>();
    space.Frames(2);
    const auto push = [&]
    {
        const Vector3 before = rock.Position();
        rock.Find<RigidBody>()->AddVelocity({40, 0, 0});
        space.RunFor(0.5);
        return Distance(rock.Position(), before);
    };
    rock.SetCanTakeDamage(false);
    EXPECT_LT(push(), 0.01f);
    rock.SetCanTakeDamage(true);
    EXPECT_GT(push(), 5);
}

TEST_F(MissilesTest, ALaunchSwingsTheWingAndItComesToRest)
{
    BattleCruiserMissileWing& wing = space.World.Create("Wing").Add<BattleCruiserMissileWing>();
    wing.IdleRotationZ = 170, wing.MaxDistanceFromIdle = 20, wing.AccelerationToNormal = 500;
    wing.RotationSpeedZFromMissileFire = 400, wing.DampenRange = 12, wing.DampenAmount = 3;
    wing.Self().SetLocalEuler({0, 0, 170});
    wing.OnMissileFired();
    float farthest = 0;
    for (int i = 0; i < 600; ++i)
    {
        space.Frames();
        farthest = std::max(farthest, std::abs(DeltaAngle(170, wing.Self().LocalEuler().Z)));
    }
    EXPECT_NEAR(farthest, 20, 0.01f);
    EXPECT_NEAR(DeltaAngle(170, wing.Self().LocalEuler().Z), 0, 0.5f);
}

} // namespace
} // namespace tarnwick
