#include "ai/CharacterTracker.h"
#include "combat/weapons/SwordBlockArea.h"
#include "core/foundation/TimeManager.h"
#include "engine/render/Lines.h"
#include "tests/combat/projectiles/Range.h"
#include "tests/support/game/ZoneCounter.h"

namespace tarnwick
{

namespace
{
using enum UpgradeType;
using ArrowTest = RangeTest;

TEST_F(ArrowTest, AnArrowThroughTheHeadKillsAndGoesOn)
{
    FirstPersonMover& archer = Range.Spawn({}, 0, {{BowUnlock}});
    const FirstPersonMover& victim = Range.Spawn({0, 0, 20}, 180, {{SwordUnlock}});
    const Vector3 head = PlaceOf(victim, MechBodyPartType::Head);
    const ArrowProjectile& arrow = Shoot(head - Vector3(0, 0, 18), head, &archer);
    EXPECT_TRUE(Range.RunUntil([&] { return !victim.IsAlive(); }, 0.5));
    EXPECT_EQ(victim.GetKiller(), &archer);
    EXPECT_TRUE(Range.RunUntil([&] { return arrow.Position().Z > 30; }, 0.5)) << "one arrow can meet two";
}

TEST_F(ArrowTest, ItBreaksOneArmourAndEndsThere)
{
    FirstPersonMover& knight = Range.Spawn({0, 0, 20}, 180, {{SwordUnlock}, {Armor}});
    const size_t covered = knight.GetBodyPartTypesCoveredByArmor().size();
    ASSERT_GT(covered, 0u);
    const Wounds wounds(knight);
    const Vector3 chest = PlaceOf(knight, MechBodyPartType::Torso);
    const ArrowProjectile& arrow = Shoot(chest - Vector3(0, 0, 15), chest);
    EXPECT_TRUE(Range.RunUntil([&] { return !arrow.IsFlying(); }, 0.5));
    Range.RunFor(0.3);
    EXPECT_EQ(wounds.OfBody(), 0);
    EXPECT_LT(knight.GetBodyPartTypesCoveredByArmor().size(), covered);
}

TEST_F(ArrowTest, AShieldStopsIt)
{
    const FirstPersonMover& bearer = Range.Spawn({0, 0, 20}, 180, {{SpearUnlock}, {ShieldSize}});
    Range.RunFor(0.5);
    const Vector3 plate = PlaceOf(bearer, MechBodyPartType::Shield);
    const Wounds wounds(bearer);
    const ArrowProjectile& arrow = Shoot(plate - Vector3(0, 0, 14), plate);
    EXPECT_TRUE(Range.RunUntil([&] { return !arrow.IsFlying(); }, 0.4));
    Range.RunFor(0.5);
    EXPECT_GT(wounds.OfShield(), 0);
    EXPECT_EQ(wounds.OfBody(), 0);
}

TEST_F(ArrowTest, WhoSendsItBack)
{
    struct Case
    {
        const char* Name;
        Upgrades Owned;
        float Facing; // degrees away from the arrow
        bool SendsBack;
        bool IsDown = false;
    };
    const Case cases[] = {{"sword", {{SwordUnlock}, {BlockArrows}}, 0, true},
                          {"within its reach", {{SwordUnlock}, {BlockArrows}}, 35, true},
                          {"facing elsewhere", {{SwordUnlock}, {BlockArrows}}, 50, false},
                          {"without the upgrade", {{SwordUnlock}}, 0, false},
                          {"spear", {{SpearUnlock}, {BlockArrows}}, 0, false},
                          {"on the floor", {{SwordUnlock}, {BlockArrows}}, 0, false, true}};
    float x = -60;
    for (const Case& one : cases)
    {
        x += 20;
        FirstPersonMover& robot = Range.Spawn({x, 0, 20}, 180 + one.Facing, one.Owned);
        if (one.IsDown)
        {
            robot.SendFalling({0, 0, 1}, 0.1f, 1, 0.1f, nullptr);
            Range.Frames(3);
        }
        const Vector3 chest = PlaceOf(robot, MechBodyPartType::Torso);
        const ArrowProjectile& arrow = Shoot(chest - Vector3(0, 0, 12), chest);
        EXPECT_EQ(Range.RunUntil([&] { return arrow.GetVelocity().Z < 0; }, 0.3), one.SendsBack) << one.Name;
        EXPECT_EQ(arrow.GetOwner() == &robot, one.SendsBack) << one.Name;
        Projectiles.DestroyAllProjectiles();
    }
}

TEST_F(ArrowTest, ASwordsmanWhoSendsItBackAtAnEnemyIsHisKiller)
{
    FirstPersonMover& archer = Range.Spawn({}, 0, {{BowUnlock}});
    FirstPersonMover& swordsman = Range.Spawn({0, 0, 20}, 180, {{SwordUnlock}, {BlockArrows, 2}});
    archer.IsPlayerTeam = true;
    const Vector3 chest = PlaceOf(swordsman, MechBodyPartType::Torso);
    const Wounds own(swordsman);
    const Character* striker = nullptr;
    for (MechBodyPart* part : archer.GetAllBodyParts())
        part->BodyPartDamaged.Add(Callback<int, const Vector3&, Character*, DamageSourceType>(
            [&](int, const Vector3&, Character* by, DamageSourceType) { striker = by; }));
    const ArrowProjectile& arrow = Shoot(chest - Vector3(0, 0, 14), chest, &archer);
    EXPECT_TRUE(Range.RunUntil([&] { return striker == &swordsman; }, 1)) << arrow.Position().Z;
    EXPECT_EQ(own.OfBody(), 0);
}

// The arrow is in the same place in the same tick at any frame rate, and in slow motion.
TEST_F(ArrowTest, ItFliesTheSameOnEveryScreen)
{
    const auto flight = [&](float framesPerSecond, float timeScale)
    {
        Range.Time.FixedFrame = 1 / framesPerSecond;
        TimeManager::Instance()->SetBaseTimeScale(timeScale);
        ArrowProjectile& arrow = Projectiles.CreateInactiveArrow(false);
        const int start = Range.Time.ServerFrame;
        arrow.StartFlying({0, 3, 0}, {0, 0, 1}, false, nullptr, false, start, 0);
        std::map<int, float> way;
        while (Range.Time.ServerFrame < start + 59)
        {
            Range.Frames();
            way[Range.Time.ServerFrame - start] = arrow.Position().Z;
        }
        TimeManager::Instance()->SetBaseTimeScale(1);
        arrow.DestroyProjectile();
        return way;
    };
    const float perTick = Projectiles.GetArrowVelocity() * Range.Time.Step;
    for (const auto& [rate, scale] : {std::pair(60.0f, 1.0f), {30.0f, 1.0f}, {144.0f, 1.0f}, {60.0f, 0.35f}})
        for (const auto& [tick, z] : flight(rate, scale))
        {
            ASSERT_NEAR(z, perTick * static_cast<float>(tick), 0.01f) << rate << " frames a second, scale " << scale;
        }
}

TEST_F(ArrowTest, ItEndsOnTheThinnestWallAndAfterItsTime)
{
    Range.Wall({0, 3, 30}, {20, 6, 0.2f});
    for (int i = 0; i < 12; ++i)
        Shoot({static_cast<float>(i - 6), 3, 0.11f * static_cast<float>(i)}, {static_cast<float>(i - 6), 3, 100});
    EXPECT_TRUE(Range.RunUntil([&] { return !Projectiles.GetClosestArrow({}); }, 0.6));

    const ArrowProjectile& free = Shoot({0, 50, 0}, {0, 50, 1});
    Range.RunFor(free.TimeToLive - 0.1);
    EXPECT_TRUE(free.Self().IsActive());
    Range.RunFor(0.2);
    EXPECT_FALSE(free.Self().IsActive());
}

TEST_F(ArrowTest, TheThinnestWallProtectsWhoLeansOnIt)
{
    Range.Wall({0, 3, 20}, {60, 6, 0.2f});
    for (int i = 0; i < 4; ++i) // the last step before the wall is of a different length each time
    {
        const float x = 10.0f * static_cast<float>(i) - 15, start = 0.33f * static_cast<float>(i);
        const FirstPersonMover &before = Range.Spawn({x, 0, 18.8f}, 180, {{SwordUnlock}}),
                               &behind = Range.Spawn({x, 0, 21.2f}, 180, {{SwordUnlock}});
        const Wounds his(before), none(behind);
        Shoot({x, 3, start}, {x, 3, 100});
        Range.RunFor(0.5);
        EXPECT_GT(his.OfBody(), 0) << i;
        EXPECT_EQ(none.OfBody(), 0) << i;
    }
}

TEST_F(ArrowTest, NobodySendsItBackThroughAWall)
{
    Range.Wall({0, 3, 20}, {80, 6, 0.2f});
    for (const float z : {18.8f, 21.2f})
        for (int i = 0; i < 4; ++i) // at a different distance from the wall each time
        {
            const float x = 10.0f * static_cast<float>(i) - 15, start = 0.33f * static_cast<float>(i);
            FirstPersonMover& robot = Range.Spawn({x, 0, z}, 180, {{SwordUnlock}, {BlockArrows}});
            const ArrowProjectile& arrow = Shoot({x, 3, start}, {x, 3, 100});
            EXPECT_EQ(Range.RunUntil([&] { return arrow.GetVelocity().Z < 0; }, 0.4), z < 20) << i;
            Projectiles.DestroyAllProjectiles();
            robot.Self().Destroy();
        }
}

TEST_F(ArrowTest, WhoeverStandsBehindAPostSendsBackWhatFliesPastIt)
{
    Range.Wall({0, 3, 20}, {1, 6, 1});
    const Vector3 corner(-0.9f, 2.5f, 19.5f), way = Quaternion::FromEuler({0, 20, 0}) * Vector3::Forward();
    for (int i = 0; i < 4; ++i) // at a different distance from the post each time
    {
        FirstPersonMover& robot = Range.Spawn({0, 0, 21.5f}, 180, {{SwordUnlock}, {BlockArrows}});
        const ArrowProjectile& arrow = Shoot(corner - way * (14 + 0.33f * static_cast<float>(i)), corner);
        EXPECT_TRUE(Range.RunUntil([&] { return arrow.GetVelocity().Z < 0; }, 0.4)) << i;
        Projectiles.DestroyAllProjectiles();
        robot.Self().Destroy();
    }
}

TEST_F(ArrowTest, AWallBehindTheArcherDoesNotStopAnArrowThatIsHeardOfTooEarly)
{
    Range.Wall({0, 3, -3}, {60, 6, 1});
    ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
    arrow.StartFlying({0, 3, 0}, {0, 0, 1}, false, nullptr, false, Time().ServerFrame + 6, 0);
    Range.RunFor(0.3);
    EXPECT_TRUE(arrow.IsFlying());
    EXPECT_GT(arrow.Position().Z, 10);
}

TEST_F(ArrowTest, ItSetsOffAZoneForProjectilesIfThePlayersSideHasShotIt)
{
    const ZoneCounter counter(Range.World, {0, 0, 20});
    EnableAITrigger& zone = *Range.World.All<EnableAITrigger>().at(0);
    zone.EnableForProjectiles = true, zone.EnemiesCanTrigger = false;
    FirstPersonMover& archer = Range.Spawn({}, 0, {{BowUnlock}});
    for (const bool isPlayersSide : {false, true})
    {
        archer.IsPlayerTeam = isPlayersSide;
        Shoot({0, 3, 5}, {0, 3, 30}, &archer);
        Range.RunFor(0.5);
        EXPECT_EQ(counter.Calls(), isPlayersSide ? 1 : 0);
    }
}

TEST_F(ArrowTest, OnlyAFlyingArrowHasATrail)
{
    ArrowProjectile& arrow = Shoot({0, 5, 0}, {0, 5, 1});
    const TrailRenderer& trail = *arrow.NormalVisuals->Find<TrailRenderer>();
    EXPECT_FALSE(trail.IsEnabled());
    Range.RunFor(0.1);
    arrow.DestroyProjectile();
    ASSERT_EQ(&Projectiles.CreateInactiveArrow(false), &arrow) << "the pool gives it out again";
    Range.RunFor(0.5);
    EXPECT_FALSE(trail.IsEnabled()) << "its last flight is over";
    arrow.StartFlying({0, 5, 0}, {0, 0, 1}, false, nullptr, false, Range.Time.ServerFrame, 0);
    Range.RunFor(0.4);
    EXPECT_TRUE(trail.IsEnabled());
    arrow.SetOnFire(nullptr);
    arrow.DestroyProjectile();
    Projectiles.CreateInactiveArrow(false);
    EXPECT_FALSE(trail.IsEnabled()) << "after a flight in which it caught fire, too";
}

TEST_F(ArrowTest, ASeekingOneBendsTowardsItsEnemyAndGivesUpWhoIsBehind)
{
    FirstPersonMover& archer = Range.Spawn({}, 0, {{BowUnlock}});
    const FirstPersonMover& enemy = Range.Spawn({6, 0, 30}, 180, {{SwordUnlock}});
    archer.IsPlayerTeam = true;
    const Wounds wounds(enemy);
    ArrowProjectile& arrow = Shoot({0, 3, 1}, {0, 3, 30}, &archer);
    arrow.SetSeekTargetAtSpeed(60);
    Range.RunFor(0.5);
    EXPECT_GT(wounds.OfBody(), 0);
    const float heading = YawOf(arrow.GetVelocity());
    Range.RunFor(0.3);
    EXPECT_NEAR(YawOf(arrow.GetVelocity()), heading, 0.01f) << "it does not turn back";
}

TEST_F(ArrowTest, AShieldOfNobodySendsItBackToItsShooter)
{
    FirstPersonMover& archer = Range.Spawn({}, 0, {{BowUnlock}});
    ArrowProjectile& arrow = Shoot({5, 3, 1}, {5, 3, 30}, &archer);
    Range.RunFor(0.25);
    arrow.FlyBackFromNonCharacterDeflection(&archer, true);
    EXPECT_FALSE(arrow.GetOwner());
    EXPECT_EQ(arrow.BladeCutArea->GetDamageSourceType(), DamageSourceType::SpawnCampDeflectedArrow);
    const Vector3 velocity = arrow.GetVelocity();
    EXPECT_LT(velocity.Z, 0);
    arrow.FlyBackFromNonCharacterDeflection(nullptr, true);
    EXPECT_EQ(arrow.GetVelocity(), velocity) << "twice at once is once";
    const Wounds wounds(archer);
    Range.RunFor(0.5);
    EXPECT_GT(wounds.OfBody(), 0);
}
} // namespace

} // namespace tarnwick
