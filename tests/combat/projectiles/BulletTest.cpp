#include "combat/projectiles/BulletProjectile.h"
#include "tests/combat/projectiles/Range.h"

namespace tarnwick
{

namespace
{
using enum UpgradeType;

struct BulletTest : RangeTest
{
    BulletProjectile& Fire(const Vector3& at, Character* shooter = nullptr)
    {
        return Projectiles.CreateVozadizaraBullet(at - Vector3(0, 0, 10), {0, 0, 1}, shooter, *Range.World.Roots()[0]);
    }
    static int Holes(const FirstPersonMover& robot)
    {
        return robot.GetBodyPart(MechBodyPartType::Torso)->GetNumDestroyedVoxels();
    }
};

TEST_F(BulletTest, ItMakesAHoleAndIsGone)
{
    const FirstPersonMover& victim = Range.Spawn({}, 0, {{SwordUnlock}});
    const BulletProjectile& bullet = Fire(PlaceOf(victim, MechBodyPartType::Torso));
    EXPECT_TRUE(Range.RunUntil([&] { return !bullet.Self().IsActive(); }, 0.4));
    Range.RunFor(1);
    const int hole = Holes(victim);
    EXPECT_GT(hole, 0);
    EXPECT_LE(hole, 27);
}

TEST_F(BulletTest, OneOfTheMindSpaceCracks)
{
    Ears& ears = Range.AddManager<Ears>();
    const FirstPersonMover& victim = Range.Spawn({}, 0, {{SwordUnlock}});
    BulletProjectile& bullet = Fire(PlaceOf(victim, MechBodyPartType::Torso));
    bullet.IsMindSpaceBullet = true;
    EXPECT_TRUE(Range.RunUntil([&] { return !bullet.Self().IsActive(); }, 0.4));
    Range.RunFor(1);
    EXPECT_GT(Holes(victim), 0);
    EXPECT_EQ(ears.Heard("MindSpaceBulletHit"), 1);
}

TEST_F(BulletTest, ArmourStopsItAndItsShooterDoesNotFeelIt)
{
    FirstPersonMover& knight = Range.Spawn({}, 0, {{SwordUnlock}, {Armor}});
    const size_t covered = knight.GetBodyPartTypesCoveredByArmor().size();
    const Vector3 chest = PlaceOf(knight, MechBodyPartType::Torso);
    const BulletProjectile& own = Fire(chest, &knight);
    Range.RunFor(0.4);
    EXPECT_TRUE(own.IsFlying());
    EXPECT_EQ(knight.GetBodyPartTypesCoveredByArmor().size(), covered);
    const BulletProjectile& other = Fire(chest);
    EXPECT_TRUE(Range.RunUntil([&] { return !other.Self().IsActive(); }, 0.4));
    Range.RunFor(0.5);
    EXPECT_LT(knight.GetBodyPartTypesCoveredByArmor().size(), covered);
    EXPECT_EQ(Holes(knight), 0);
}
} // namespace

} // namespace tarnwick
