#include "combat/effects/ExplodeWhenCut.h"
#include "tests/combat/projectiles/Range.h"

namespace tarnwick
{

namespace
{
struct ExplodeWhenCutTest : RangeTest
{
    FirstPersonMover& Robot = Range.Spawn({}, 0, {{UpgradeType::SwordUnlock}});

    ExplodeWhenCut& Arm(MechBodyPartType part, const std::function<void(ExplodeWhenCut&)>& set = {})
    {
        auto& charge = Robot.GetBodyPart(part)->Self().Add<ExplodeWhenCut>();
        charge.ExplosionVFXTemplate = Range.Resources.Template("effects/combat/SwordHit");
        if (set)
            set(charge);
        Range.Frames(2);
        return charge;
    }
    void Hit(MechBodyPartType part)
    {
        const Vector3 at = PlaceOf(Robot, part);
        Shoot(at - Vector3(0, 0, 5), at);
        Range.RunFor(0.3);
    }
};

TEST_F(ExplodeWhenCutTest, OnlyTheLastOfTwoChargesKills)
{
    ExplodeWhenCut& first = Arm(MechBodyPartType::LeftLeg);
    ExplodeWhenCut& second = Arm(MechBodyPartType::RightLeg, [&](auto& one) { one.OthersRequiredToKill = {first}; });
    first.OthersRequiredToKill = {second};
    first.Explode(1, Vector3::Up(), nullptr, DamageSourceType::Sword);
    Range.Frames(3);
    EXPECT_TRUE(Robot.IsAlive());
    EXPECT_FALSE(second.HasExploded());
    second.Explode(2, Vector3::Up(), nullptr, DamageSourceType::Sword);
    EXPECT_FALSE(Robot.IsAlive());
}

TEST_F(ExplodeWhenCutTest, AChargeThatIsGoneIsNotWaitedFor)
{
    ExplodeWhenCut& first = Arm(MechBodyPartType::LeftArm);
    ExplodeWhenCut& second = Arm(MechBodyPartType::RightArm, [&](auto& one) { one.OthersRequiredToKill = {first}; });
    first.Destroy();
    Range.Frames(2);
    second.Explode(2, Vector3::Up(), nullptr, DamageSourceType::Sword);
    EXPECT_FALSE(Robot.IsAlive());
}

TEST_F(ExplodeWhenCutTest, ACutSetsItOffAndItTearsAHoleBesideIt)
{
    const MechBodyPart& chest = *Robot.GetBodyPart(MechBodyPartType::Torso);
    const ExplodeWhenCut& charge = Arm(MechBodyPartType::Spine,
                                       [&](ExplodeWhenCut& one)
                                       {
                                           one.ExplosionRadius = 0.8f;
                                           one.BodyPartsToExplode = {*Robot.GetBodyPart(MechBodyPartType::Torso)};
                                       });
    const auto left = [&]
    {
        const VoxelGrid grid = chest.GetCurrentFrame()->Grid();
        return std::count_if(grid.Voxels, grid.Voxels + grid.Size.X * grid.Size.Y * grid.Size.Z,
                             [](const Voxel& voxel) { return voxel.Active(); });
    };
    const auto whole = left();
    Hit(MechBodyPartType::Spine);
    EXPECT_TRUE(charge.HasExploded());
    EXPECT_LT(left(), whole);
    EXPECT_FALSE(Robot.IsAlive()) << "it alone was needed";
}

TEST_F(ExplodeWhenCutTest, TheDeathOfItsRobotSetsItOff)
{
    const ExplodeWhenCut& charge = Arm(MechBodyPartType::Torso);
    Robot.Kill(nullptr, DamageSourceType::Lava, -1);
    Range.Frames(2);
    EXPECT_TRUE(charge.HasExploded());
}
} // namespace

} // namespace tarnwick
