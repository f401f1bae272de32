#include "ai/BombDropper.h"
#include "combat/projectiles/Grenade.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
struct BombDropperTest : RingTest
{
};

TEST_F(BombDropperTest, DropsItsSeriesUnderTheRoofAndThenCallsBackOnce)
{
    FirstPersonMover& robot = Spawn({{UpgradeType::SwordUnlock}}, {0, 0, 0}, 90);
    BombDropper& dropper = robot.Self().Add<BombDropper>();
    dropper.TimeBetweenBombDrops = {0.2f, 0.2f};
    dropper.DropForce = 2;
    dropper.BombRangeWidth = {18, 18}, dropper.BombRangeHeight = {30, 30};
    dropper.SoundEveryNDrops = 2;
    Ring.Block({0, 6, 0}, {20, 0.2f, 20});
    for (const auto& [bombs, sounds] : {std::pair{5, 3}, {1, 1}})
    {
        SCOPED_TRACE(bombs);
        const int heard = Sounds.Heard("MortarFireShort");
        const size_t before = App.World.All<Grenade>().size();
        dropper.BombsToDrop = bombs;
        int told = 0;
        size_t whenTold = 0;
        dropper.DropBombsThen(robot.GetCharacterModel()->BombSpawnPoint,
                              [&] { ++told, whenTold = App.World.All<Grenade>().size() - before; });
        App.Frames(3);
        EXPECT_EQ(Legs(robot), "Jump_Prepare");
        App.RunFor(0.25 * bombs);
        EXPECT_EQ(told, 1);
        EXPECT_EQ(whenTold, static_cast<size_t>(bombs));
        EXPECT_EQ(Sounds.Heard("MortarFireShort") - heard, sounds);
        const Vector3 last = App.World.All<Grenade>().back()->Position();
        EXPECT_GT(last.Y, 6); // on top of the roof above the robot
        EXPECT_GT(last.X, 0); // in front of it
        EXPECT_LT(last.Z, 0); // and to its right
    }
}
} // namespace

} // namespace tarnwick
