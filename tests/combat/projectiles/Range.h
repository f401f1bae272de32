#pragma once
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/BladeCutArea.h"
#include "robot/body/MechBodyPart.h"
#include "tests/support/game/DuelGround.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// A shooting range with real robots as targets.
struct RangeTest : testing::Test
{
    using Upgrades = std::vector<UpgradeTypeAndLevel>;

    DuelGround Range;
    ProjectileManager& Projectiles = *ProjectileManager::Instance();

    void TearDown() override { EXPECT_EQ(Range.Errors, std::vector<std::string>()); }

    /// Shoots an arrow at once. It belongs to nobody unless there is a shooter.
    ArrowProjectile& Shoot(const Vector3& from, const Vector3& at, Character* shooter = nullptr, float roll = 0)
    {
        ArrowProjectile& arrow = Projectiles.CreateInactiveArrow(false);
        arrow.StartFlying(from, (at - from).Unit(), false, shooter, false, Range.Time.ServerFrame, roll);
        return arrow;
    }
    static Vector3 PlaceOf(const FirstPersonMover& robot, MechBodyPartType part)
    {
        return robot.GetBodyPart(part)->GetVolumeWorldCenterPosition();
    }
};

} // namespace tarnwick
