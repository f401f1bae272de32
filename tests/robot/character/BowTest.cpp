#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/Grenade.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Lines.h"
#include "robot/model/CharacterModel.h"
#include "story/StagedRobot.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct BowTest : RingTest
{
    ProjectileManager& Projectiles = *ProjectileManager::Instance();

    void SetUp() override { Template.Find<EnergySource>()->FillRate = 0; }

    FirstPersonMover& SpawnArcher(Upgrades more = {})
    {
        more.insert(more.end(), {{U::BowUnlock}, {U::EnergyCapacity, 3}});
        return SpawnPlayer(std::move(more));
    }
    void Hold(FirstPersonMover& robot, double seconds)
    {
        robot.SetAttackKeyDown(true);
        robot.SetAttackKeyHeld(true);
        App.RunFor(seconds);
    }
    void LetGo(FirstPersonMover& robot)
    {
        robot.SetAttackKeyHeld(false);
        robot.SetAttackKeyUp(true);
        App.Frames();
    }
    ArrowProjectile* Flying() { return Projectiles.GetClosestArrow({}); }
};

TEST_F(BowTest, ATapShootsAFifthOfASecondLaterAndCostsAnArrowsEnergy)
{
    FirstPersonMover& robot = SpawnArcher();
    const EnergySource& energy = *robot.GetEnergySource();
    const float full = energy.GetCurrentEnergy();
    Hold(robot, 1.0 / 60);
    EXPECT_TRUE(robot.IsAimingBow());
    EXPECT_EQ(Upper(robot), "Bow_DrawBack");
    LetGo(robot);
    App.RunFor(0.1);
    EXPECT_FALSE(Flying());
    App.RunFor(0.15);
    ASSERT_TRUE(Flying());
    EXPECT_FALSE(robot.IsAimingBow());
    EXPECT_EQ(Flying()->GetOwner(), &robot);
    EXPECT_GT(Dot(Flying()->GetVelocity().Unit(), robot.Forward()), 0.99f);
    EXPECT_NEAR(full - energy.GetCurrentEnergy(), Projectiles.ArrowEnergyCost, 0.001f);
}

TEST_F(BowTest, AnArrowHitsWhatIsRightInFrontAndNothingBehindAWall)
{
    const struct
    {
        const char* Name;
        Vector3 Enemy, Wall, Size;
        bool IsHit;
    } cases[] = {{"right in front", {2.5f, 0, 2.6f}, {}, {}, true},
                 {"behind a wall", {2.5f, 0, 5}, {0, 5, 2}, {40, 10, 1}, false},
                 {"behind a thick one", {2.5f, 0, 9}, {0, 5, 4}, {40, 10, 5}, false},
                 {"beside a wall, where it begins higher", {0.7f, 0.9f, 12}, {2.2f, 5, 0}, {2, 10, 12}, true}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Name);
        Object& floor = Ring.Block(one.Enemy, {3, 0.8f, 3}); // the arrow flies at the height of its head
        Object* wall = one.Size == Vector3() ? nullptr : &Ring.Block(one.Wall, one.Size);
        FirstPersonMover& enemy = Spawn({{U::SwordUnlock}}, one.Enemy + Vector3(0, 0.4f, 0), 180);
        FirstPersonMover& robot = SpawnArcher();
        Hold(robot, 0.4);
        LetGo(robot);
        App.RunFor(0.5);
        EXPECT_EQ(enemy.HasTakenDamage(), one.IsHit);
        for (Object* thing : {&floor, wall, &enemy.Self(), &robot.Self()})
            if (thing)
                thing->Destroy();
        Projectiles.DestroyAllProjectiles();
        App.Frames(2);
    }
}

TEST_F(BowTest, WithoutEnergyOnlyThePressIsToldOf)
{
    FirstPersonMover& robot = SpawnArcher();
    std::vector<float> wanted;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InsufficientEnergyAttempt,
                                                     Callback<float>([&](float cost) { wanted.push_back(cost); }));
    robot.GetEnergySource()->SetCurrentEnergy(Projectiles.ArrowEnergyCost * 0.5f);
    Hold(robot, 0.5);
    EXPECT_FALSE(robot.IsAimingBow());
    EXPECT_EQ(wanted, std::vector<float>{Projectiles.ArrowEnergyCost});
}

TEST_F(BowTest, ACancelledDrawGivesEverythingBack)
{
    FirstPersonMover& robot = SpawnArcher();
    const float full = robot.GetEnergySource()->GetCurrentEnergy();
    Hold(robot, 0.4);
    robot.CancelArrowDrawn();
    App.RunFor(0.3);
    EXPECT_FALSE(robot.IsAimingBow() || Flying());
    EXPECT_EQ(robot.GetEnergySource()->GetCurrentEnergy(), full);
    EXPECT_EQ(Projectiles.ArrowPool.GetNumActiveObjects(), 0);

    // A robot that falls or changes weapons loses its arrow.
    Hold(robot, 0.4);
    ASSERT_TRUE(robot.IsAimingBow());
    robot.SendFalling({0, 0, -1}, 1, 1, 0.5f, nullptr);
    App.Frames(2);
    EXPECT_FALSE(robot.IsAimingBow());
    EXPECT_EQ(Projectiles.ArrowPool.GetNumActiveObjects(), 0);
}

TEST_F(BowTest, TheWheelTurnsTheArrowByAQuarterButNotTooFast)
{
    FirstPersonMover& robot = SpawnArcher();
    Hold(robot, 0.4);
    std::vector<double> turned;
    float last = robot.GetNockedArrowRotation();
    for (const double start = App.Time.Now; App.Time.Now < start + 2;)
    {
        robot.SetScrollWheelDelta(1);
        App.Frames();
        if (const float now = robot.GetNockedArrowRotation(); now != last)
            turned.push_back(std::abs(DeltaAngle(std::exchange(last, now), now)));
    }
    EXPECT_EQ(turned.size(), 3u);
    for (const double by : turned)
        EXPECT_NEAR(by, 90, 0.01);
    robot.SetScrollWheelDelta(0);
    LetGo(robot);
    App.Frames();
    ASSERT_TRUE(Flying());
    EXPECT_NEAR(DeltaAngle(Flying()->Self().LocalEuler().Z, last), 0, 0.1f);
}

TEST_F(BowTest, SlowedTimeEndsWithTheArrowAndWithTheEnergy)
{
    FirstPersonMover& robot = SpawnArcher({{U::AimTime}});
    const auto slow = [&]
    {
        Hold(robot, 0.3);
        robot.SetSecondAttackKeyDown(true);
        App.Frames(2);
        return App.Time.Scale;
    };
    const float scale = robot.GetUpgrade<AimTimeUpgrade>(U::AimTime)->NewTimeScale;
    EXPECT_EQ(slow(), scale);
    robot.SetSecondAttackKeyDown(true);
    App.Frames(4);
    EXPECT_EQ(App.Time.Scale, 1) << "the second press ends it";
    robot.SetSecondAttackKeyDown(true);
    App.Frames(4);
    LetGo(robot);
    App.Frames(4);
    EXPECT_EQ(App.Time.Scale, 1);
    EXPECT_TRUE(Flying());
    EXPECT_EQ(slow(), scale);
    EXPECT_TRUE(App.RunUntil([&] { return App.Time.Scale == 1; }, 30));
    EXPECT_LT(robot.GetEnergySource()->GetCurrentEnergy(), 0.05f);
    EXPECT_TRUE(robot.IsAimingBow());
}

TEST_F(BowTest, ABodyThatIsLeftWhileAimingHasItsUsualViewLater)
{
    FirstPersonMover& robot = SpawnArcher({{U::AimTime}});
    const Camera& camera = *robot.GetPlayerCamera();
    const auto place = [&] { return robot.Self().PointToLocal(camera.Position()); };
    const auto colours = [&] { return camera.Find<ColourGrading>()->Lookup.get(); };
    App.RunFor(1);
    const Vector3 usualPlace = place();
    const Texture* usualColours = colours();
    Hold(robot, 0.3);
    robot.SetSecondAttackKeyDown(true);
    App.RunFor(0.3);
    EXPECT_GT(Distance(place(), usualPlace), 1);
    EXPECT_NE(colours(), usualColours);
    robot.SetCameraHolderEnabled(false);
    LetGo(robot);
    App.RunFor(0.5);
    robot.SetCameraHolderEnabled(true);
    App.RunFor(1);
    EXPECT_LT(Distance(place(), usualPlace), 0.1f);
    EXPECT_EQ(colours(), usualColours);
}

TEST_F(BowTest, AGrenadeFliesStraightAheadHoweverTheRobotRuns)
{
    FirstPersonMover& robot = SpawnPlayer({{U::FireGrenade}, {U::EnergyCapacity, 3}}, {}, 40);
    Hold(robot, 0.4);
    robot.SetHorizontalMovement(1), robot.SetVerticalMovement(1);
    for (int i = 0; i < 60; ++i)
    {
        App.Frames();
        const Vector3 way = robot.Self().DirectionToLocal(robot.GetGrenadeLaunchVelocity().Unit());
        ASSERT_LT(Distance(way, Vector3(0, 1, 4).Unit()), 0.01f) << way.X << " " << way.Y << " " << way.Z;
    }
}

TEST_F(BowTest, AGrenadeIsAimedAndThrownWhereTheLineShows)
{
    FirstPersonMover& robot = SpawnPlayer({{U::FireGrenade}, {U::EnergyCapacity, 3}});
    ASSERT_EQ(robot.GetEquippedWeaponType(), WeaponType::Grenade);
    const float full = robot.GetEnergySource()->GetCurrentEnergy();
    const LineRenderer& line =
        *robot.GetCharacterModel()->GetWeaponModel(WeaponType::Grenade)->FindBelow<LineRenderer>(Look::Everywhere);
    Hold(robot, 0.4);
    ASSERT_TRUE(robot.IsAimingGrenade());
    const std::vector<Grenade*> held = App.World.All<Grenade>();
    ASSERT_EQ(held.size(), 1u);
    EXPECT_EQ(full - robot.GetEnergySource()->GetCurrentEnergy(),
              robot.GetUpgrade<GrenadeUpgrade>(U::FireGrenade)->EnergyCost);
    ASSERT_EQ(line.Points.size(), 50u);
    EXPECT_NEAR(robot.GetGrenadeLaunchVelocity().Length(), 30, 0.1f);
    // The point where the arrow reaches the floor.
    const auto down = std::ranges::find_if(line.Points, [&](const Vector3& at) { return at.Y < 0.3f; });
    ASSERT_NE(down, line.Points.end());
    const Vector3 shown = *down;
    LetGo(robot);
    App.Frames(2);
    EXPECT_FALSE(line.Self().IsActive());
    const Ref<Grenade> grenade = *held[0];
    ASSERT_TRUE(App.RunUntil([&] { return grenade->State()->HasLanded.Get(); }, 4));
    EXPECT_LT((grenade->Position() - shown).Flat().Length(), 3)
        << grenade->Position().Z << " " << grenade->Position().Y << " " << shown.Z << " " << shown.Y;
    ASSERT_TRUE(App.RunUntil([&] { return grenade->State()->HasExploded.Get(); }, 2));
    EXPECT_TRUE(App.RunUntil([&] { return !grenade; }, 2.2));
}

TEST_F(BowTest, TheArmComesDownWhenAGrenadeIsPutAway)
{
    const struct
    {
        U Has;
        std::function<void(FirstPersonMover&)> PutAway;
        const char* Idles;
    } cases[] = {{U::SwordUnlock, [](auto& robot) { robot.GoToNextWeapon(); }, "Idle_Sword"},
                 {U::BowUnlock,
                  [](auto& robot) { robot.SetAttackKeyHeld(false), robot.GoToNextWeapon(); }, // so it draws no bow
                  "Idle_Bow"},
                 {U::SwordUnlock, HoldRobot, "Idle_NoWeapons"}}; // for a scene
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Idles);
        FirstPersonMover& robot = SpawnPlayer({{U::FireGrenade}, {one.Has}, {U::EnergyCapacity, 3}});
        robot.SetEquippedWeaponType(WeaponType::Grenade, false);
        Hold(robot, 0.4);
        ASSERT_EQ(Upper(robot), "AimGrenade");
        one.PutAway(robot);
        App.RunFor(0.3);
        EXPECT_EQ(Upper(robot), one.Idles);
        EXPECT_FALSE(robot.IsAimingGrenade());
        robot.Self().Destroy();
        App.Frames(2);
    }
}
} // namespace

} // namespace tarnwick
