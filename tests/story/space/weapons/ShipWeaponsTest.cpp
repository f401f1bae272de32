#include "combat/ProjectileManager.h"
#include "robot/body/MechBodyPart.h"
#include "story/space/weapons/BattleCruiserLaser.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "tests/story/space/SpaceTest.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

namespace
{

class ShipWeaponsTest : public SpaceTest
{
protected:
    Ears& ears = space.World.Create("Ears").Add<Ears>();

    /// Presses the player's key once, and waits until the shots are over.
    void fireLasers()
    {
        space.HoldMouse(), space.ReleaseMouse();
        space.RunFor(0.9);
    }
    BattleCruiserLaser& laser() { return *ship.FindBelow<BattleCruiserLaser>(); }
};

TEST_F(ShipWeaponsTest, ABeamDrainsShieldsFirstAndThenCutsTheHull)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiser, {0, 0, 150});
    fireLasers();
    EXPECT_LT(shieldOf(enemy).GetShieldPower(), 1);
    EXPECT_EQ(holesIn(enemy), 0);
    EXPECT_EQ(ears.Heard("BattleCruiserLaserBlast"), 1) << "two lasers, one press";
    EXPECT_FLOAT_EQ(ship.GetVelocity().Z, -2 * laser().OneLaserPushbackVelocity);
    EXPECT_FALSE(laser().IsFiringWeapon());

    strip(enemy);
    fireLasers();
    EXPECT_GT(holesIn(enemy), 0);
}

TEST_F(ShipWeaponsTest, ABeamThatSweepsOverAShipCutsAsMuchInLongFrames)
{
    const auto cutAt = [&](float rate)
    {
        BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiser, {0, 0, 250});
        space.Time.FixedFrame = 1 / 60.0f;
        space.RunFor(0.3);
        strip(enemy);
        space.RunFor(1); // a broken shield still protects for a moment
        ship.GetEnergySource()->SetCurrentEnergy(ship.StartEnergy);
        space.Time.FixedFrame = 1 / rate;
        space.HoldMouse(), space.ReleaseMouse();
        for (float time = 0; time < 0.24f; time += 1 / rate) // later, a whole part comes off
        {
            ship.Self().SetPose({}, Quaternion::FromEuler({0, -4 + 8 * time, 0}));
            space.Frames();
        }
        const int holes = holesIn(enemy);
        space.RunFor(1);
        enemy.Self().DestroyNow();
        return holes;
    };
    const int usual = cutAt(60);
    EXPECT_GT(usual, 800);
    for (const float rate : {30.0f, 20.0f})
        EXPECT_NEAR(cutAt(rate), usual, usual * 0.3f) << rate;
}

TEST_F(ShipWeaponsTest, AGunIsLostWithWhatItStandsOnUntilThatIsMended)
{
    space.RunFor(1); // until it is allowed to fire
    ASSERT_TRUE(laser().CanFireWeapon());
    MechBodyPart& part = *laser().BodyPart;
    part.BodyPartDamaged(1, {}, nullptr, DamageSourceType::BattleCruiserLaser);
    EXPECT_TRUE(laser().IsDamagedOrDisabled());
    EXPECT_FALSE(laser().CanFireWeapon());
    for (MechBodyPart* other : ship.GetAllBodyParts())
        if (other != &part)
            ship.BodyPartFullyRepaired(*other);
    EXPECT_TRUE(laser().IsDamagedOrDisabled());
    ship.BodyPartFullyRepaired(part);
    EXPECT_TRUE(laser().CanFireWeapon());
}

TEST_F(ShipWeaponsTest, GunsShootForAsLongAsTheirKeyIsHeldAndWearShieldsDown)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserGatling, {0, 0, 200});
    const PooledTemplate& bullets = ProjectileManager::Instance()->BattlecruiserGatlingGunProjectilePool;
    for (int i = 0; i < 90; ++i)
    {
        enemy.SetAttackShipLaserKeyHeld(true);
        enemy.SetAttackShipRocketKeyHeld(true);
        space.Frames();
    }
    EXPECT_GT(bullets.GetNumActiveObjects(), 5);
    EXPECT_LT(shieldOf(ship).GetShieldPower(), 1);
    EXPECT_EQ(holesIn(ship), 0);
    enemy.SetAttackShipLaserKeyHeld(false);
    enemy.SetAttackShipRocketKeyHeld(false);
    space.RunFor(3);
    EXPECT_EQ(bullets.GetNumActiveObjects(), 0);
}

TEST_F(ShipWeaponsTest, LasersSetOffMissilesInFlightAndLeaveThoseOnTheirLaunchers)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiser, {500, 0, 900});
    Object& place = space.World.Create("Place");
    place.SetPosition(laser().Position() + Vector3(0, 0, 120));
    BattleCruiserMissile& missile = SpaceCombatManager::Instance()->SpawnMissile(enemy, place);
    missile.StartDownVelocity = missile.StartForwardVelocity = 0;
    missile.TimeBeforeAcceleration = 100;
    fireLasers();
    EXPECT_TRUE(missile.Self().IsActive());
    missile.LaunchMissile();
    fireLasers();
    EXPECT_FALSE(missile.HasBeenLaunched());
    EXPECT_FALSE(missile.Self().IsActive());
}

} // namespace
} // namespace tarnwick
