#include "tests/support/game/Brawl.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "upgrades/abilities/ShootDownArrowsAbility.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

/// Fights for half a minute, or for three minutes with TARNWICK_LONG, and longer if nobody has fallen by then. Each
/// value of --gtest_random_seed gives a different fight.
TEST(BrawlTest, WhoeverLivesHasTheSameVoxelsForAll)
{
    const int rounds = std::getenv("TARNWICK_LONG") ? 12 : 2, roundsAtMost = 12;
    Brawl match(3, 1 + static_cast<uint64_t>(GTEST_FLAG_GET(random_seed)));
    match.Network->Delay = 0.15, match.Network->Loss = 0.05f;
    int lost = 0;
    for (int round = 0; round < rounds || (match.Deaths() == 0 && round < roundsAtMost); ++round)
    {
        SCOPED_TRACE("round " + std::to_string(round));
        match.Fight(15);
        match.Settle();
        lost += match.VoxelsLost();
        EXPECT_EQ(match.Differences(), std::vector<std::string>());
    }
    EXPECT_GT(lost, 0);
    EXPECT_GT(match.Deaths(), 0);
    EXPECT_EQ(match.Errors(), std::vector<std::string>());
}

TEST(BrawlTest, WhateverAimsByItselfAimsAtTheOpponent)
{
    Brawl match(2);
    App::Entered here(match.Server());
    for (const auto& [upgrade, level] : {std::pair(UpgradeType::BlockArrows, 2), {UpgradeType::ShootDownArrows, 1}})
        MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("Player1", upgrade, level);
    const auto robotOf = [](const char* player) -> FirstPersonMover&
    {
        Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player);
        return *robot->As<FirstPersonMover>();
    };
    FirstPersonMover &archer = robotOf("Player0"), &swordsman = robotOf("Player1");
    const auto ticks = [&](int count)
    {
        for (; count > 0; --count)
            match.Tick();
    };
    const auto stand = [&](const Vector3& archers, const Vector3& swordsmans)
    {
        archer.Self().SetPose(archers, Quaternion::FromEuler({0, YawOf(swordsmans - archers), 0}));
        swordsman.Self().SetPose(swordsmans, Quaternion::FromEuler({0, YawOf(archers - swordsmans), 0}));
        ticks(10);
    };
    const auto shoot = [&](const Vector3& from, const Vector3& at) -> ArrowProjectile&
    {
        ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
        arrow.StartFlying(from, (at - from).Unit(), false, &archer, false, Time().ServerFrame, 0);
        return arrow;
    };
    const auto missesBy = [](const ArrowProjectile& arrow, const FirstPersonMover& robot)
    { return std::abs(DeltaAngle(YawOf(arrow.GetVelocity()), YawOf(robot.Position() - arrow.Position()))); };

    stand({6, 0.1f, -10}, {0, 0.1f, 8});
    ticks(240); // the stations protect those who have just left them
    const Vector3 chest = swordsman.GetCenterOfChestPosition();
    const ArrowProjectile& returned = shoot(chest + Vector3(0, 0, -12), chest);
    for (int i = 0; i < 30 && returned.GetOwner() != &swordsman; ++i)
        match.Tick();
    ASSERT_EQ(returned.GetOwner(), &swordsman);
    EXPECT_LT(missesBy(returned, archer), 3);

    stand({0, 0.1f, -15}, {8, 0.1f, 15});
    ArrowProjectile& homing = shoot({0, 3, -13}, {0, 3, 15});
    homing.SetSeekTargetAtSpeed(60);
    ticks(18);
    EXPECT_LT(missesBy(homing, swordsman), 6);

    const ArrowProjectile& shotDown = shoot({12, 5, 15}, {12, 5, 40});
    swordsman.GetAbility<ShootDownArrowsAbility>()->TryActivateAbility(Time().ServerFrame);
    EXPECT_FALSE(shotDown.IsFlying());
}

} // namespace tarnwick
