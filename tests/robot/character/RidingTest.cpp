#include "ai/EnemyFactory.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/PushCharacterIfTouchingEnvironment.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/FadedThings.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "robot/character/RidableCharacter.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "tests/support/game/ZoneCounter.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct RidingTest : RingTest
{
    FirstPersonMover& spawnMount(const Vector3& position = {}, float yaw = 0)
    {
        FirstPersonMover& mount = Spawn({{U::SwordUnlock}}, position, yaw);
        mount.Self().Add<RidableCharacter>().MaxDistanceToMount = 4;
        return mount;
    }
    static RidableCharacter& saddle(const FirstPersonMover& mount) { return *mount.Find<RidableCharacter>(); }
};

TEST_F(RidingTest, ThePlayerSeesTheMountAsWellAsItsRider)
{
    FirstPersonMover &mount = spawnMount({0, 0, 3}), &player = SpawnPlayer({{U::SwordUnlock}});
    player.StartRiding(saddle(mount));
    App.RunFor(1);
    Object& hedge = App.World.Create("Hedge");
    auto& leaves = hedge.Add<MeshRenderer>();
    leaves.Mesh = Mesh::MakeBox({8, 10, 0.3f});
    leaves.Material = std::make_shared<Material>();
    // Only the rider is above it.
    const Vector3 waist = Lerp(mount.Position(), player.GetHeadTransform()->Position(), 0.6f);
    hedge.SetPosition(Lerp(waist, player.GetPlayerCamera()->Position(), 0.4f) - Vector3(0, 5, 0));
    App.RunFor(0.5);
    EXPECT_TRUE(FadedThings::IsFaded(*leaves.Material));
    for (const MeshRenderer* part : mount.Self().AllBelow<MeshRenderer>())
        EXPECT_FALSE(part->Material && FadedThings::IsFaded(*part->Material)) << part->Self().Path();
}

TEST_F(RidingTest, WhoeverMountsInFlightSitsDownWithoutFlames)
{
    FirstPersonMover &mount = spawnMount({0, 0, 9}), &player = SpawnPlayer({{U::Jetpack}, {U::EnergyCapacity, 3}});
    player.SetJetPackKeyHeld(true);
    App.Frames(5);
    ASSERT_TRUE(player.IsJetpackEngaged());
    player.StartRiding(saddle(mount));
    App.RunFor(0.5);
    EXPECT_FALSE(player.IsJetpackEngaged());
    EXPECT_EQ(Legs(player), "Ride");
}

TEST_F(RidingTest, TheViewDoesNotLeapWhenThePlayerGetsOff)
{
    FirstPersonMover &mount = spawnMount({0, 0, 3}), &player = SpawnPlayer({{U::SwordUnlock}});
    for (const Vector3& seat : {Vector3(0, 20, 0), Vector3(130, 0, 0)}) // the mount is running, and has fallen
        for (const bool isThrown : {false, true})
        {
            player.StartRiding(saddle(mount));
            mount.GetCharacterModel()->RiderContainer->SetLocalEuler(seat);
            App.RunFor(1.5);
            const Object& eye = player.GetPlayerCamera()->Self();
            Vector3 place = eye.Position(), way = eye.Forward();
            player.StopRiding();
            if (isThrown)
                player.SendFalling({0, 0, -1}, 0.1f, 1, 0.5f, nullptr); // from ahead, so the robot does not turn
            for (int i = 0; i < 30; ++i)
            {
                App.Frames();
                EXPECT_LT(Distance(std::exchange(place, eye.Position()), eye.Position()), 0.75f) << i;
                EXPECT_LT(AngleBetween(std::exchange(way, eye.Forward()), eye.Forward()), 5) << i;
            }
            player.ResetKnockbackVelocity();
        }
}

TEST_F(RidingTest, ThePlayerSteersHisMountAndLeavesItWithHalfItsSpeed)
{
    FirstPersonMover &mount = spawnMount({0, 0, 3}, 90), &player = SpawnPlayer({{U::SwordUnlock}});
    player.StartRiding(saddle(mount));
    EXPECT_TRUE(player.IsRidingOtherCharacter() && mount.GetCharacterRidingUs() == &player && mount.IsPlayerTeam);
    EXPECT_TRUE(mount.HasMountedMeleeCharacter());
    EXPECT_FALSE(saddle(mount).CanBeMountedBy(Spawn({{U::SwordUnlock}}, {3, 0, 3})));
    const ZoneCounter zone(App.World, {0, 0, 12});
    player.SetVerticalMovement(1);
    player.SetHorizontalCursorMovement(-90);
    App.RunFor(1);
    EXPECT_EQ(zone.Calls(), 2) << "both of them have been there";
    EXPECT_EQ(Legs(player), "Ride");
    EXPECT_NEAR(mount.Forward().Z, 1, 0.01f);
    EXPECT_GT(mount.Position().Z, 10);
    EXPECT_LT(Distance(player.Position(), mount.GetCharacterModel()->RiderContainer->Position()), 0.5f);
    const Vector3 camera = player.GetPlayerCamera()->Position() - player.Position();
    EXPECT_NEAR(camera.X, 0, 0.5f);
    EXPECT_LT(camera.Z, -5); // still behind the player

    const float speed = 16;
    mount.SetVelocity({0, 0, speed});
    int uses = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayerPressUseKey,
                                                     Callback<FirstPersonMover*>([&](FirstPersonMover*) { ++uses; }));
    player.SetUseKeyDown(true);
    App.Frames();
    EXPECT_EQ(uses, 1); // the rider uses it, but the mount does not
    EXPECT_FALSE(player.IsRidingOtherCharacter() || mount.HasCharacterRiding());
    EXPECT_TRUE(player.IsLastCharacterWeRodeStillAlive());
    EXPECT_NEAR(player.GetVelocity().Z, speed / 2, 2);
    EXPECT_EQ(player.Up(), Vector3::Up());
    const float left = mount.Position().Z;
    App.RunFor(0.7);
    EXPECT_NEAR(player.Position().Y, 0, 0.1f);
    EXPECT_GT(player.Position().Z, left + 4); // the robot continues on its own feet
    EXPECT_LT(mount.Position().Z, left + 4);
}

TEST_F(RidingTest, AnotherTeamsMountHasToBeKickedDownAndTamed)
{
    FirstPersonMover& mount = spawnMount();
    const struct
    {
        Upgrades Skills;
        bool IsFriend, IsKicked;
        float Distance;
        bool CanMount;
    } cases[] = {{{{U::SwordUnlock}}, true, false, 3, true},   {{{U::SwordUnlock}}, true, false, 9, false},
                 {{{U::SwordUnlock}}, false, false, 3, false}, {{{U::RaptorTamer}}, false, false, 3, false},
                 {{{U::SwordUnlock}}, false, true, 3, false},  {{{U::RaptorTamer}}, false, true, 3, true}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(&one - cases);
        if (one.IsKicked && !mount.HasFallenDown())
        {
            mount.SendFalling({0, 0, -1}, 0.1f, 20, 0.5f, nullptr);
            App.RunFor(1);
        }
        FirstPersonMover& rider = Spawn(one.Skills, mount.Position() + Vector3(one.Distance, 0, 0));
        rider.IsPlayerTeam = !one.IsFriend;
        EXPECT_EQ(saddle(mount).CanBeMountedBy(rider), one.CanMount);
        rider.Self().Destroy();
    }
}

TEST_F(RidingTest, ARaptorWhoseTailIsInAWallMovesOutOfIt)
{
    for (bool hasWall : {false, true})
    {
        const Vector3 place(hasWall ? 40.0f : 0, 0, 30);
        const FirstPersonMover& raptor = *EnemyFactory::Instance()
                                              ->SpawnEnemy(EnemyType::FireRaptor, place, place + Vector3::Forward())
                                              ->Find<FirstPersonMover>();
        App.RunFor(1);
        const Vector3 before = raptor.Position();
        if (hasWall)
        {
            Object& wall = App.World.Create("Wall");
            wall.Tag = "Environment";
            wall.SetLayer(App.Layers.Of("Environment"));
            wall.SetPosition(before - Vector3(0, 0, 5));
            wall.Add<BoxCollider>().SetSize({10, 10, 5});
        }
        App.RunFor(2);
        EXPECT_EQ(raptor.Position().Z - before.Z > 0.5f, hasWall);
    }
}

TEST_F(RidingTest, AnEnemyRidesARaptorUntilThePlayerTamesIt)
{
    FirstPersonMover& raptor =
        *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {0, 0, 30}, {})->Find<FirstPersonMover>();
    const auto swordsman = static_cast<int>(EnemyType::Swordsman1);
    FirstPersonMover& rider = *Found(saddle(raptor).SpawnRider(swordsman, false));
    EXPECT_FALSE(saddle(raptor).SpawnRider(swordsman, false)) << "he sits there already";
    FirstPersonMover& player = SpawnPlayer({{U::SwordUnlock}, {U::RaptorTamer}});
    player.MakeImmuneToDamage();
    raptor.EnableAI(), rider.EnableAI();
    EXPECT_TRUE(App.RunUntil([&] { return Distance(raptor.Position(), player.Position()) < 7; }, 8));
    EXPECT_TRUE(rider.IsRidingOtherCharacter() && rider.Position().Y > 2);

    EXPECT_FALSE(saddle(raptor).SpawnRider(static_cast<int>(EnemyType::None), false));
    App.Frames();
    EXPECT_FALSE(raptor.HasCharacterRiding());
    raptor.DisableAI();
    App.RunFor(1);
    raptor.SendFalling({0, 0, 1}, 0.1f, 1, 0.5f, &player);
    App.RunFor(1);
    player.Self().SetPosition(raptor.Position() + Vector3(3, 0, 0));
    ASSERT_TRUE(saddle(raptor).CanBeMountedBy(player));
    player.StartRiding(saddle(raptor));
    const Vector3 start = raptor.Position();
    App.RunFor(2);
    EXPECT_LT(Distance(raptor.Position(), start), 1) << "it is still lying there";
    player.SetVerticalMovement(1); // this also makes it stand up
    App.RunFor(8);
    EXPECT_GT(Distance(raptor.Position(), start), 4 * raptor.MaxSpeed);
    EXPECT_LT(Distance(raptor.Position(), start), 8 * raptor.MaxSpeed);
    EXPECT_TRUE(player.IsRidingOtherCharacter() && raptor.IsPlayerTeam);
    EXPECT_EQ(Legs(raptor), "Run");
    player.SetVerticalMovement(0);
    App.Frames(3);
    EXPECT_EQ(Legs(raptor), "Stop") << "its legs obey him at once";
}

TEST_F(RidingTest, ThumbsHaveButtonsForTheMountsFireAndForGettingOff)
{
    Object& thumbs = App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));
    const auto shown = [&]
    {
        App.Frames(2);
        std::string names;
        for (const char* button : {"Use", "Ability", "SecondAttack", "QuickMove"})
            names += thumbs.FindNamed(button)->IsActive() ? std::string(button) + " " : "";
        return names;
    };
    const FirstPersonMover& raptor =
        *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {0, 0, 30}, {})->Find<FirstPersonMover>();
    FirstPersonMover& player = SpawnPlayer({{U::SwordUnlock}, {U::KickUnlock}, {U::Dash}});
    EXPECT_EQ(shown(), "SecondAttack QuickMove ");
    player.StartRiding(saddle(raptor));
    EXPECT_EQ(shown(), "Use Ability SecondAttack ") << "a raptor can kick, but not dash";
    player.SetUseAbilityButtonDown(true);
    player.SetUseAbilityButtonHeld(true);
    EXPECT_TRUE(App.RunUntil([&] { return raptor.IsUsingAbility(U::FlameBreath); }, 1));
    player.StopRiding();
    EXPECT_EQ(shown(), "SecondAttack QuickMove ");
}

TEST_F(RidingTest, ARaptorBreathesFireWhereItsRiderLooks)
{
    FirstPersonMover& raptor =
        *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {}, {0, 0, 50})->Find<FirstPersonMover>();
    FirstPersonMover& player = SpawnPlayer({{U::SwordUnlock}});
    player.CursorRotationSpeedVertical = raptor.CursorRotationSpeedVertical;
    player.StartRiding(saddle(raptor));
    for (const float degrees : {40.0f, -40.0f}) // down, farther than the raptor can, and up again
    {
        player.SetVerticalCursorMovement(degrees / player.CursorRotationSpeedVertical);
        App.Frames(2);
        EXPECT_NEAR(raptor.GetVerticalCameraTilt(), std::min(player.GetVerticalCameraTilt(), raptor.MaxCameraTilt),
                    0.1f);
    }
    EXPECT_NEAR(player.GetVerticalCameraTilt(), 0, 0.1f);
}

TEST_F(RidingTest, ARaptorBurnsWhoeverStandsBeforeItsRider)
{
    for (const float distance : {7.0f, 9.0f, 12.0f})
    {
        FirstPersonMover& raptor =
            *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {}, {0, 0, 50})->Find<FirstPersonMover>();
        FirstPersonMover &player = SpawnPlayer({{U::SwordUnlock}}),
                         &target = Spawn({{U::SwordUnlock}}, {0, 0, distance});
        player.StartRiding(saddle(raptor));
        App.RunFor(0.5);
        player.SetUseAbilityButtonDown(true), player.SetUseAbilityButtonHeld(true);
        EXPECT_TRUE(App.RunUntil([&] { return target.HasTakenDamage(); }, 1.5)) << distance;
        for (FirstPersonMover* robot : {&player, &raptor, &target})
            robot->Self().Destroy();
        App.Frames();
    }
}

TEST_F(RidingTest, AMountedSwordReachesWhoStandsBesideTheMount)
{
    for (const float side : {1.0f, -1.0f})
    {
        SCOPED_TRACE(side);
        FirstPersonMover& raptor =
            *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {}, {0, 0, 50})->Find<FirstPersonMover>();
        FirstPersonMover& rider = *Found(saddle(raptor).SpawnRider(static_cast<int>(EnemyType::Swordsman1), false));
        raptor.DisableAI(), rider.DisableAI();
        App.RunFor(0.4);
        FirstPersonMover& player =
            SpawnPlayer({{U::SwordUnlock}}, raptor.Position() + raptor.Right() * (2.6f * side) - raptor.Forward());
        rider.InstantlySetTorsoTiltX(30);
        rider.SetHorizontalMovement(side < 0 ? 1 : 0); // the stroke from the left
        rider.SetAttackKeyDown(true);
        App.RunFor(0.8);
        EXPECT_TRUE(player.HasTakenDamage());
        raptor.Self().Destroy(), player.Self().Destroy();
        App.Frames();
    }
}

TEST_F(RidingTest, ADeadMountThrowsItsRiderOffAndADeadRiderLetsGo)
{
    for (const bool diesFirst : {false, true})
    {
        FirstPersonMover &mount = spawnMount({0, 0, 20}), &rider = Spawn({{U::SwordUnlock}}, {0, 0, 20});
        rider.StartRiding(saddle(mount));
        App.Frames(3);
        (diesFirst ? rider : mount).Kill(nullptr, DamageSourceType::None, -1);
        FirstPersonMover& survivor = diesFirst ? mount : rider;
        App.Frames(3);
        EXPECT_FALSE(survivor.IsRidingOtherCharacter() || survivor.HasCharacterRiding());
        EXPECT_EQ(survivor.HasFallenDown(), !diesFirst);
        EXPECT_TRUE(survivor.IsAlive());
        survivor.Self().Destroy();
    }
}

TEST_F(RidingTest, ARidersArrowFliesIntoTheMiddleOfThePicture)
{
    FirstPersonMover &mount = spawnMount({0, 0, 3}), &player = SpawnPlayer({{U::BowUnlock}, {U::EnergyCapacity, 3}});
    player.StartRiding(saddle(mount));
    App.RunFor(1);
    player.SetAttackKeyDown(true), player.SetAttackKeyHeld(true);
    App.RunFor(0.5);
    player.SetAttackKeyHeld(false), player.SetAttackKeyUp(true);
    App.Frames();
    const ArrowProjectile* arrow = ProjectileManager::Instance()->GetClosestArrow({});
    ASSERT_TRUE(arrow);
    const Object& eye = player.GetPlayerCamera()->Self();
    EXPECT_LT(AngleBetween(arrow->GetVelocity(), eye.Forward()), 1);
    EXPECT_LT(AngleBetween(arrow->Position() - eye.Position(), eye.Forward()), 1);
}

TEST_F(RidingTest, AGiantIsAsLargeOnAMountAsOnFoot)
{
    const float scale = Found(UpgradeManager::Instance()->GetUpgrade(U::Size, 1)->As<SizeUpgrade>())->PlayerScale;
    std::vector<Vector3> seats, views;
    for (const bool isGiantFirst : {true, false})
    {
        FirstPersonMover& raptor =
            *EnemyFactory::Instance()->SpawnEnemy(EnemyType::FireRaptor, {0, 0, 30}, {})->Find<FirstPersonMover>();
        FirstPersonMover& player = SpawnPlayer({{U::SwordUnlock}});
        const auto grow = [&]
        {
            player.Find<PreconfiguredUpgradeCollection>()->AddUpgradeIfMissing(U::Size, 1);
            player.SetUpgradesNeedsRefreshing();
            App.Frames(2);
        };
        if (isGiantFirst)
            grow();
        player.StartRiding(saddle(raptor));
        if (!isGiantFirst)
            grow();
        App.Frames(2);
        EXPECT_NEAR(player.Self().WorldScale().Y, scale, 0.01f) << isGiantFirst;
        seats.push_back(player.Self().LocalPosition());
        App.RunFor(1);
        views.push_back(raptor.Self().PointToLocal(player.GetPlayerCamera()->Self().Parent()->Position()));
        player.StopRiding();
        player.SetUpgradesNeedsRefreshing();
        App.Frames(2);
        EXPECT_NEAR(player.Self().WorldScale().Y, scale, 0.01f) << isGiantFirst;
        player.Self().Destroy(), raptor.Self().Destroy();
        App.Frames();
    }
    EXPECT_LT(Distance(seats[0], seats[1]), 0.01f);
    EXPECT_LT(Distance(views[0], views[1]), 0.01f);
}

TEST_F(RidingTest, InAGarbageRobotsGripKeysOnlyMakeItSwing)
{
    Template.DanglingAcceleration = 160;
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}});
    robot.SetGrabbedByGarbageBot();
    robot.Self().SetPosition({0, 8, 0});
    robot.SetHorizontalMovement(1);
    App.RunFor(0.3);
    EXPECT_EQ(Legs(robot) + Upper(robot), "DanglingIdle_Dangling");
    EXPECT_TRUE(robot.IsImmuneToDamage());
    EXPECT_EQ(robot.Position(), Vector3(0, 8, 0));
    EXPECT_GT(robot.GetDanglingRotationZ(), 3);
    EXPECT_EQ(robot.GetDanglingRotationX(), 0);
    robot.SetHorizontalMovement(0);
    float widest = 0;
    App.RunFor(8);
    App.RunUntil([&] { return widest = std::max(widest, std::abs(robot.GetDanglingRotationZ())), false; }, 2);
    EXPECT_LT(widest, 2); // until it stops swinging

    robot.UnSetGrabbedByGarbageBot();
    EXPECT_FALSE(robot.IsImmuneToDamage());
    App.RunFor(1.5);
    EXPECT_NEAR(robot.Position().Y, 0, 0.1f);
    EXPECT_EQ(Legs(robot) + Upper(robot), "IdleIdle_Sword");
}
} // namespace

} // namespace tarnwick
