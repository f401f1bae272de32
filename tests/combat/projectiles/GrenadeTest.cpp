#include "ai/CharacterTracker.h"
#include "combat/projectiles/GrenadeKinds.h"
#include "combat/projectiles/MortarProjectile.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "level/hazards/Magnet.h"
#include "tests/combat/projectiles/Range.h"

namespace tarnwick
{

namespace
{
using enum UpgradeType;

struct GrenadeTest : RangeTest
{
    /// Creates a grenade of that kind which explodes at once.
    template <class T>
    T& Burst(const Vector3& at, const std::function<void(T&)>& set = {}, Character* owner = nullptr)
    {
        Object& object = Range.World.Create("Grenade");
        object.SetPosition(at);
        object.Add<Entity>().StateType = "GrenadeState";
        object.Add<RigidBody>();
        T& grenade = object.Add<T>();
        object.Find<Entity>()->Attach();
        grenade.Initialize(owner);
        if (set)
            set(grenade);
        grenade.State()->HasExploded = true;
        Range.Frames(2);
        return grenade;
    }
};

TEST_F(GrenadeTest, ItLandsOnTheFirstTouchAfterItHasLeftTheHand)
{
    FirstPersonMover& thrower = Range.Spawn({}, 0, {{SwordUnlock}});
    const auto toss = [&](const Vector3& from, const Vector3& velocity) -> Grenade&
    {
        Grenade& grenade = Projectiles.CreateMortarProjectile(&thrower);
        grenade.Self().SetPosition(from);
        grenade.Throw(velocity);
        return grenade;
    };
    const Ref<Grenade> early = toss({20, 0.2f, 0}, {0, 2.6f, 0}); // it touches the floor at first
    Range.RunFor(0.15);
    EXPECT_FALSE(early->State()->HasLanded);
    EXPECT_TRUE(Range.RunUntil([&]() -> bool { return early->State()->HasLanded; }, 1));
    const double landed = Range.Time.Now;
    EXPECT_TRUE(Range.RunUntil([&]() -> bool { return early->State()->HasExploded; }, 2));
    EXPECT_NEAR(Range.Time.Now - landed, early->TimeToLiveAfterLand, 0.05);
    Range.Frames();
    EXPECT_FALSE(early->Model->IsActive());
    EXPECT_TRUE(Range.RunUntil([&] { return !early; }, 2.1));

    const Ref<Grenade> lost = toss({0, -1001, 0}, {});
    Range.Frames(3);
    EXPECT_TRUE(lost->State()->HasExploded) << "below the world it goes off by itself";
}

TEST_F(GrenadeTest, AThrownBombGoesOffWhereItLands)
{
    for (const Vector3& velocity : {Vector3(0, 3, 28), Vector3(0, 12, 12)})
    {
        const Ref<Grenade> bomb = Projectiles.CreateMortarProjectile(nullptr);
        bomb->Self().SetPosition({0, 3, 0});
        bomb->Throw(velocity);
        ASSERT_TRUE(Range.RunUntil([&]() -> bool { return bomb->State()->HasLanded; }, 3));
        const Vector3 place = bomb->Position();
        ASSERT_TRUE(Range.RunUntil([&]() -> bool { return bomb->State()->HasExploded; }, 2));
        EXPECT_LT(Distance(bomb->Position(), place), 0.5f);
    }
}

TEST_F(GrenadeTest, ABombThrowsOverAndWoundsThoseNearIt)
{
    // Shrapnel flies in random directions, but it cannot miss all four robots.
    FirstPersonMover& near = Range.Spawn({0, 0, 2.5f}, 0, {{SwordUnlock}});
    const Wounds around[] = {Wounds(near), Wounds(Range.Spawn({0, 0, -2.5f}, 0, {{SwordUnlock}})),
                             Wounds(Range.Spawn({2.5f, 0, 0}, 0, {{SwordUnlock}})),
                             Wounds(Range.Spawn({-2.5f, 0, 0}, 0, {{SwordUnlock}}))};
    FirstPersonMover& far = Range.Spawn({0, 0, 20}, 0, {{SwordUnlock}});
    Grenade& bomb = Projectiles.CreateMortarProjectile(nullptr);
    bomb.Self().SetPosition({0, 1.5f, 0});
    bomb.State()->HasExploded = true;
    Range.RunFor(0.5);
    EXPECT_TRUE(near.HasFallenDown());
    EXPECT_FALSE(far.HasFallenDown());
    EXPECT_TRUE(std::ranges::any_of(around, [](const Wounds& one) { return one.OfBody() > 0; }));
}

TEST_F(GrenadeTest, ABombThatLiesAtAWallWoundsWhoStandsBeforeIt)
{
    Range.Wall({0, 3, -0.8f}, {20, 6, 1});
    const Wounds left(Range.Spawn({-1, 0, 2.5f}, 0, {{SwordUnlock}})),
        right(Range.Spawn({1, 0, 2.5f}, 0, {{SwordUnlock}}));
    Grenade& bomb = Projectiles.CreateMortarProjectile(nullptr);
    bomb.Self().SetPosition({0, 0.3f, 0});
    bomb.State()->HasExploded = true;
    Range.RunFor(0.5);
    EXPECT_GT(left.OfBody() + right.OfBody(), 0);
}

TEST_F(GrenadeTest, ABombThrownBesideAWallStaysOnTheThrowersSide)
{
    Range.Wall({1.8f, 5, 0}, {1, 10, 100});
    FirstPersonMover& thrower = Range.Spawn({}, 0, {{FireGrenade}, {EnergyCapacity, 3}});
    thrower.SetAttackKeyDown(true);
    thrower.SetAttackKeyHeld(true);
    Range.RunFor(0.4);
    const Ref<Grenade> bomb = *Range.World.All<Grenade>().front();
    thrower.SetAttackKeyHeld(false);
    thrower.SetAttackKeyUp(true);
    ASSERT_TRUE(Range.RunUntil([&]() -> bool { return bomb->State()->HasLanded; }, 4));
    EXPECT_LT(bomb->Position().X, 1.3f);
    EXPECT_GT(bomb->Position().Z, 20);
}

TEST_F(GrenadeTest, ARoofKeepsBombsOffThoseBelow)
{
    Range.World.Instantiate(*Range.Resources.Template("LevelObjects/Props/Battlefield/Dugout"));
    FirstPersonMover &below = Range.Spawn({0, 0, 0}, 0, {{SwordUnlock}}),
                     &outside = Range.Spawn({30, 0, 0}, 0, {{SwordUnlock}});
    const Wounds wounds(below);
    for (const float x : {0.0f, 30.0f})
    {
        Grenade& bomb = Projectiles.CreateMortarProjectile(nullptr);
        bomb.Self().SetPosition({x + 1.5f, 25, 1});
        bomb.Throw({0, -5, 0});
    }
    EXPECT_TRUE(Range.RunUntil([&] { return outside.HasFallenDown(); }, 5));
    Range.RunFor(2);
    EXPECT_FALSE(below.HasFallenDown());
    EXPECT_EQ(wounds.OfBody(), 0);
}

TEST_F(GrenadeTest, EachKindDoesItsOwn)
{
    FirstPersonMover& near = Range.Spawn({0, 0, 5}, 0, {{SwordUnlock}, {Armor}});
    FirstPersonMover& other = Range.Spawn({6, 0, 0}, 0, {{SwordUnlock}});
    FirstPersonMover& far = Range.Spawn({0, 0, 60}, 0, {{SwordUnlock}});
    const Vector3 here{0, 0.3f, 0};

    Burst<tarnwick::FireGrenade>(here, [](tarnwick::FireGrenade& one) { one.ExplosionRadius = 12; });
    EXPECT_EQ(Projectiles.ArrowPool.GetNumActiveObjects(), 2) << "a burning arrow for each robot in range";
    EXPECT_NE(Projectiles.GetClosestArrow(here), nullptr);
    Projectiles.DestroyAllProjectiles();
    Burst<ArrowGrenade>(here, [](ArrowGrenade& one) { one.ExplosionRadius = 3; });
    EXPECT_EQ(Projectiles.ArrowPool.GetNumActiveObjects(), 0);

    Burst<StunGrenade>(here, [](StunGrenade& one) { one.Range = 12, one.StunDuration = 1; });
    EXPECT_TRUE(near.GetBodyPartTypesCoveredByArmor().empty());
    EXPECT_TRUE(near.GetState()->IsStunned);
    EXPECT_FALSE(far.GetState()->IsStunned);
    Range.RunFor(1.5);

    Burst<ShockwaveGrenade>(here, [](ShockwaveGrenade& one) { one.KnockbackRange = 12, one.ForceMultiplier = 1; });
    EXPECT_TRUE(near.HasFallenDown() && other.HasFallenDown());

    Burst<TeleportGrenade>({30, 0.1f, 30}, {}, &far);
    EXPECT_LT((far.Position() - Vector3(30, 0, 30)).Flat().Length(), 0.5f);

    const int before = CharacterTracker::Instance()->GetNumCharactersAlive();
    Burst<SpawnAllyGrenade>(here, [](SpawnAllyGrenade& one) { one.EnemyType = EnemyType::Swordsman1; });
    EXPECT_EQ(CharacterTracker::Instance()->GetNumCharactersAlive(), before + 1);
    EXPECT_TRUE(CharacterTracker::Instance()->GetAllLivingCharacters().back()->IsPlayerTeam);
    Burst<HackingGrenade>(here);

    Burst<MagnetGrenade>(here, [](MagnetGrenade& one)
                         { one.MagnetRange = 20, one.AccelerationPerPulse = 5, one.WaitBetweenPulses = 1; });
    const std::vector<Magnet*> magnets = Range.World.All<Magnet>();
    ASSERT_EQ(magnets.size(), 1u);
    EXPECT_EQ(magnets[0]->State()->Range, 20);
}
} // namespace

} // namespace tarnwick
