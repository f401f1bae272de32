#include "combat/effects/AttackManager.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Rectangle.h"
#include "robot/body/MechBodyPart.h"
#include "story/space/PlanetCollider.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "tests/story/space/SpaceTest.h"
#include "tests/support/game/MenusApp.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

int SpaceTest::holesIn(const BattleCruiserController& of)
{
    int holes = 0;
    for (const MechBodyPart* part : of.GetAllBodyParts())
        holes += part->GetNumDestroyedVoxels();
    return holes;
}

namespace
{
using ShipFlightTest = SpaceTest;

TEST_F(ShipFlightTest, RocksBetweenItAndItsCameraFadeOutAndComeBack)
{
    space.Frames(2);
    ASSERT_TRUE(ship.GetPlayerCamera());
    Object& rock = space.World.Create("Rock");
    auto& stone = rock.Add<MeshRenderer>();
    stone.Mesh = Mesh::MakeBox(Vector3::One() * 25);
    const auto look = stone.Material = std::make_shared<Material>();
    rock.SetPosition(Lerp(ship.Position(), ship.GetPlayerCamera()->Position(), 0.5f));
    space.RunFor(0.6);
    ASSERT_NE(stone.Material, look);
    EXPECT_LT(stone.Material->Colour("_Color").A, 0.5f);
    rock.SetPosition(ship.Position() + Vector3(0, 300, 0));
    space.RunFor(1);
    EXPECT_EQ(stone.Material, look);
}

TEST_F(ShipFlightTest, TheCameraDoesNotJumpWhenTheShipIsLost)
{
    ship.Self().SetEuler({50, 30, 0});
    space.RunFor(2);
    const Ref<Camera> camera = ship.GetPlayerCamera();
    Vector3 before = camera->Position();
    ship.Kill(nullptr, DamageSourceType::Laser, 1);
    for (int i = 0; i < 240; ++i)
    {
        space.Frames();
        ASSERT_LT(Distance(before, camera->Position()), 4) << "frame " << i;
        before = camera->Position();
    }
    EXPECT_NEAR(camera->Forward().Y, 0, 0.15f); // level again
}

TEST_F(ShipFlightTest, TheCameraShowsTheShipFromNearbyAndWidensItsViewDuringADash)
{
    space.RunFor(1);
    const Ref<Camera> camera = ship.GetPlayerCamera();
    const float view = camera->FieldOfView, away = Distance(camera->Position(), ship.Position());
    ship.PlayCameraBridgeIntroAnimation();
    space.RunFor(2);
    EXPECT_LT(Distance(camera->Position(), ship.Position()), away * 0.7f);
    ship.PlayCameraBackToShipAnimation();
    space.RunFor(3);
    EXPECT_NEAR(Distance(camera->Position(), ship.Position()), away, 0.5f);
    space.Hold(Key::LeftShift);
    space.RunFor(0.5);
    // Without energy, there is one short dash after another. The picture must not pump.
    for (int i = 0; i < 400; ++i, space.Frames())
        ASSERT_GT(camera->FieldOfView, view + 10) << "frame " << i;
    space.Release(Key::LeftShift);
    space.RunFor(2.5);
    EXPECT_NEAR(camera->FieldOfView, view, 0.1f);
    space.Hold(Key::LeftShift);
    space.RunFor(0.5);
    EXPECT_GT(camera->FieldOfView, view + 10);
    ship.Kill(nullptr, DamageSourceType::Laser, 1);
    space.RunFor(2.5);
    EXPECT_NEAR(camera->FieldOfView, view, 0.1f) << "after the loss of the ship";
}

TEST_F(ShipFlightTest, BlowsShakeThePictureButDashesDoNot)
{
    const Object& camera = ship.GetPlayerCamera()->Self();
    const auto shakesBy = [&](float distance)
    { return space.RunUntil([&] { return camera.LocalPosition().Length() > distance; }, 0.5); };
    for (const float rate : {60.0f, 20.0f})
    {
        space.Time.FixedFrame = 1 / rate;
        space.Hold(Key::LeftShift);
        EXPECT_FALSE(shakesBy(0)) << rate;
        EXPECT_GT(ship.GetVelocity().Z, ship.MaxVelocity * 1.5f);
        space.Release(Key::LeftShift);
        EXPECT_FALSE(shakesBy(0)) << rate;
        EXPECT_NEAR(ship.GetVelocity().Z, ship.MaxVelocity, 0.5f);
    }
    // A missile from behind ends the dash and slows the ship down, like the end of a dash does, but it is a blow.
    ship.GetEnergySource()->SetCurrentEnergy(ship.StartEnergy);
    space.Hold(Key::LeftShift);
    EXPECT_FALSE(shakesBy(0));
    BattleCruiserMissile& missile = SpaceCombatManager::Instance()->SpawnMissile(
        space.Spawn(EnemyType::BattleCruiserMissiles, {0, 900, 0}), ship.Self());
    missile.Self().SetPosition(ship.Position() - Vector3(0, 0, 20));
    ship.OnHitByMissile(missile);
    EXPECT_TRUE(shakesBy(1.2f));
}

/// The camera has a position for aiming, but only with a controller.
TEST_F(ShipFlightTest, ThePictureDoesNotPumpDuringDashesAtAnEnemyInSight)
{
    InputManager::Instance()->Initialize();
    space.Spawn(EnemyType::BattleCruiser, {0, 0, 5000});
    const Ref<Camera> camera = ship.GetPlayerCamera();
    const float view = camera->FieldOfView;
    space.Hold(Key::LeftShift);
    space.SetPad(PadElement::South, 1);
    space.RunFor(0.5);
    EXPECT_TRUE(ship.IsAimAssistOn());
    for (int i = 0; i < 400; ++i, space.Frames())
        ASSERT_GT(camera->FieldOfView, view + 10) << "frame " << i;
    EXPECT_TRUE(ship.IsAimAssistOn());
}

TEST_F(ShipFlightTest, EnginesPushUpToACapAndNothingBrakes)
{
    space.Hold(Key::W);
    space.RunFor(2);
    EXPECT_NEAR(ship.GetVelocity().Z, ship.MaxVelocity, 0.5f);
    space.Release(Key::W);
    space.Frames(2);
    const Vector3 coasting = ship.GetVelocity();
    space.RunFor(3);
    EXPECT_EQ(ship.GetVelocity(), coasting);
}

TEST_F(ShipFlightTest, EnginesAreAsStrongInLongFrames)
{
    const auto speedAt = [&](float rate)
    {
        space.Time.FixedFrame = 1 / rate;
        ship.Self().SetEuler({});
        ship.SetVelocity({});
        space.Hold(Key::W), space.Hold(Key::D);
        space.Frames(static_cast<int>(0.4f * rate));
        space.Release(Key::W), space.Release(Key::D);
        const Vector3 reached = ship.GetVelocity();
        space.Frames(2);
        EXPECT_NEAR(Distance(ship.GetVelocity(), reached), 0, 0.01f) << rate; // nobody steers any more
        return reached;
    };
    const Vector3 usual = speedAt(60);
    EXPECT_GT(usual.Z, 10);
    EXPECT_GT(usual.X, 5);
    for (const float rate : {30.0f, 20.0f})
        EXPECT_LT(Distance(speedAt(rate), usual), usual.Length() * 0.1f) << rate;
}

TEST_F(ShipFlightTest, TheViewTurnsTheShipTheWayThePlayerWantsIt)
{
    const auto pitchOfALookUp = [&](bool inverted)
    {
        SettingsManager::Instance()->SetInvertMouse(inverted);
        ship.Self().SetEuler({});
        for (int i = 0; i < 10; ++i)
            space.Get<Input>().MoveMouseBy({0, -20}), space.Frames();
        return ship.Forward().Y;
    };
    const float pitch = pitchOfALookUp(false);
    EXPECT_GT(pitch, 0.05f);
    EXPECT_LT(pitchOfALookUp(true), -0.05f);
    SettingsManager::Instance()->SetEqualLookRatio(true); // a ship always turns equally fast in all directions
    EXPECT_NEAR(pitchOfALookUp(false), pitch, 0.05f);
}

TEST_F(ShipFlightTest, ItRollsWhileItSlidesAsideAndThenRightsItself)
{
    space.Hold(Key::D);
    space.RunFor(0.7);
    EXPECT_GT(ship.GetVelocity().X, 10);
    EXPECT_LT(ship.Right().Y, -0.3f); // it banks to the right
    space.Release(Key::D);
    space.RunFor(6);
    EXPECT_NEAR(ship.Right().Y, 0, 0.05f);
}

TEST_F(ShipFlightTest, ADashBurnsEnergyUntilNoneIsLeftAndNeedsSomeToBegin)
{
    float refused = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InsufficientEnergyAttempt,
                                                     Callback<float>([&](float needed) { refused = needed; }));
    EnergySource& energy = *ship.GetEnergySource();
    energy.FillRate = 0;
    energy.SetCurrentEnergy(ship.MinEnergyToDash * 2);
    space.Hold(Key::LeftShift);
    space.Frames(25);
    EXPECT_GT(ship.GetVelocity().Z, ship.MaxVelocity);
    EXPECT_LT(energy.GetCurrentEnergy(), ship.MinEnergyToDash); // and the dash continues
    EXPECT_EQ(refused, 0);
    space.RunFor(1.5);
    EXPECT_NEAR(ship.GetVelocity().Z, ship.MaxVelocity, 0.5f);
    EXPECT_EQ(refused, ship.MinEnergyToDash);
}

TEST_F(ShipFlightTest, AMissileTakesEnergyAndThrustAndThrowsTheShipAway)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 900});
    BattleCruiserController& bare = space.Spawn(EnemyType::BattleCruiser, {0, 0, 600});
    strip(bare);
    space.RunFor(0.6); // a broken shield still protects for a moment
    BattleCruiserMissile& missile = SpaceCombatManager::Instance()->SpawnMissile(enemy, enemy.Self());
    missile.Self().SetPosition({0, 0, 20});
    for (int i = 0; i < 8; ++i) // each hit breaks a different part, if any
        bare.OnHitByMissile(missile);
    EXPECT_GT(holesIn(bare), 0);
    ship.OnHitByMissile(missile);
    EXPECT_EQ(holesIn(ship), 0); // the shields have absorbed it
    EXPECT_EQ(ship.GetEnergySource()->GetCurrentEnergy(), 0);
    EXPECT_NEAR(ship.GetVelocity().Z, -ship.MaxSpeed / 2, 0.1f);
    missile.DestroyOrReturnToPool();
    ship.SetVelocity({});
    space.Hold(Key::W);
    space.RunFor(0.3);
    const float early = ship.GetVelocity().Z;
    EXPECT_LT(early, ship.ForwardAcceleration * 0.3f * 0.15f);
    space.RunFor(2.7);
    ship.SetVelocity({});
    space.RunFor(0.3);
    EXPECT_GT(ship.GetVelocity().Z, early * 5);
}

TEST_F(ShipFlightTest, PlanetsThrowShipsBack)
{
    Object& planet = space.World.Create("Planet");
    planet.SetPosition({0, 0, 200});
    planet.SetLocalScale({50, 100, 80});
    auto& ball = planet.Add<PlanetCollider>();
    ball.UnscaledRadius = 1, ball.PushbackVelocity = 120;
    ship.SetVelocity({0, 0, 70});
    EXPECT_TRUE(space.RunUntil([&] { return ship.GetVelocity().Z < 0; }, 3));
    EXPECT_NEAR(ship.Position().Z, 100 - ship.CollisionRadius, 4);
    space.Frames();
    EXPECT_NEAR(ship.GetVelocity().Z, -120, 4);
    space.RunFor(1.2);
    EXPECT_NEAR(ship.GetVelocity().Z, -ship.MaxVelocity, 0.5f);
}

TEST_F(ShipFlightTest, ThumbsFlyItWithButtonsThatFitAShip)
{
    Object& controls = MobileCtrLib::Instance()->Self();
    const auto button = [&](const char* name) -> Object& { return *controls.FindNamed(name); };
    const auto on = [&](const char* name) { return MenusApp::MiddleOf(button(name)); };
    EXPECT_FALSE(button("Jump").IsActive());
    const Vector2 stick = on("Joystick");
    space.Touch(0, stick);
    space.Touch(1, {760, 260});
    space.Frames(2);
    space.Touch(0, stick - Vector2(0, 60));
    space.Touch(1, {860, 260});
    space.Frames(10);
    EXPECT_GT(ship.GetVelocity().Z, 5);
    EXPECT_GT(ship.Forward().X, 0.02f);
    const float energy = ship.GetEnergySource()->GetCurrentEnergy();
    space.Touch(2, on("Attack"));
    space.Frames(4);
    EXPECT_LT(ship.GetEnergySource()->GetCurrentEnergy(), energy - 1);
    for (const int finger : {0, 1, 2})
        space.Lift(finger);

    SpaceCombatManager::Instance()->SpawnPlayerRobotAndStopSpaceCombat(*space.World.FindNamed("Start"), true);
    space.Frames(2);
    EXPECT_TRUE(button("Jump").IsActive());
}

// --- Other ships ---

TEST_F(ShipFlightTest, ShipsThatTouchSwapTheirSpeedAndAreNotHurt)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 60});
    strip(other);
    ship.SetVelocity({0, 0, 50});
    space.RunFor(2);
    // it received a speed of 50, which is more than it can keep
    EXPECT_NEAR(other.GetVelocity().Z, other.MaxVelocity, 0.5f);
    EXPECT_EQ(ship.GetVelocity(), Vector3());
    EXPECT_EQ(holesIn(other), 0);
}

TEST_F(ShipFlightTest, ShipsInsideOneAnotherComeApart)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 8});
    ship.SetVelocity({0, 0, 30});
    space.RunFor(2);
    EXPECT_GT(Distance(ship.Position(), other.Position()), ship.CollisionRadius + other.CollisionRadius);
}

TEST_F(ShipFlightTest, ARamBreaksABareHullAndWearsShields)
{
    for (const bool isShielded : {false, true})
    {
        BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 90});
        if (!isShielded)
            strip(other);
        space.RunFor(0.6);
        ship.Self().SetPosition({});
        ship.SetVelocity({});
        ship.GetEnergySource()->SetCurrentEnergy(ship.StartEnergy);
        space.Hold(Key::LeftShift);
        EXPECT_TRUE(space.RunUntil([&] { return other.GetVelocity().Z > 1; }, 3));
        space.Release(Key::LeftShift);
        space.Frames(3);
        EXPECT_EQ(holesIn(other) > 0, !isShielded);
        EXPECT_EQ(holesIn(ship), 0);
        EXPECT_NEAR(shieldOf(other).GetShieldPower(), isShielded ? 0.5f : 0, 0.01f);
        other.Self().DestroyNow();
    }
}

// --- The end ---

TEST_F(ShipFlightTest, AShipDiesWithItsBridgeAndItsWreckDriftsApart)
{
    BattleCruiserController& other = space.Spawn(EnemyType::BattleCruiser, {0, 0, 200});
    const auto parts = [&] { return other.Self().AllBelow<MechBodyPart>().size(); };
    const size_t before = parts();
    const SoundSource& engine = *other.Find<SoundSource>();
    const PooledTemplate& burns = AttackManager::Instance()->BattleCruiserLaserImpactVFXPool;
    other.SetAttackShipLaserKeyDown(true);
    space.RunFor(0.2);
    EXPECT_TRUE(engine.IsPlaying());
    EXPECT_GT(burns.GetNumActiveObjects(), 0);
    MechBodyPart& bridge = *other.GetBodyPart(MechBodyPartType::CommandBridge);
    bridge.TryStabVolume(bridge.Position() - Vector3(0, 0, 20), bridge.Position() + Vector3(0, 0, 20),
                         {1, &ship, DamageSourceType::BattleCruiserLaser}, 3, FireType::NoDamageDarkenAroundImpact,
                         true);
    EXPECT_FALSE(other.IsAlive());
    EXPECT_EQ(other.GetKiller(), &ship);
    space.RunFor(4);
    EXPECT_LT(parts(), before - 2);
    EXPECT_FALSE(engine.IsPlaying());
    EXPECT_EQ(burns.GetNumActiveObjects(), 0) << "the fire where its last beam has hit is still there";
}
} // namespace

} // namespace tarnwick
