#include "combat/weapons/MovingLaserImpactArea.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/DuelGround.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class BeamTest : public testing::Test
{
protected:
    DuelGround ground;
    Ears& ears = ground.AddManager<Ears>();

    void TearDown() override { EXPECT_EQ(ground.Errors, std::vector<std::string>()); }
    template <class Area>
    Area& make(const Vector3& position, const Vector3& size)
    {
        Object& object = ground.World.Create("Beam");
        object.SetPosition(position);
        auto& box = object.Add<BoxCollider>();
        box.SetSize(size);
        box.SetTrigger(true);
        box.SetEnabled(false);
        Area& area = object.Add<Area>();
        area.ImpactCenterPoint = object;
        area.NumOfPieces = 4;
        area.OnlyDamageOncePerAttackID = area.StartEnabled = true;
        return area;
    }
};

TEST_F(BeamTest, FlingsWhomItKillsOutwardsAndUp)
{
    const FirstPersonMover& victim = ground.Spawn({}, 0, {});
    const CharacterModel& wreck = *victim.GetCharacterModel();
    auto& beam = make<NonMovingHammerMeleeArea>({-2, 3, 0}, {6, 3, 3});
    beam.OwnerImpactVelocity = 15;
    beam.WaitBeforeRefreshAttackID = 5;
    beam.UseLaserImpactSounds = true;
    ASSERT_TRUE(ground.RunUntil([&] { return !victim.IsAlive(); }, 0.5));
    const Vector3 flight = wreck.Find<RigidBody>()->Velocity();
    EXPECT_GT(flight.X, 10);
    EXPECT_GT(flight.Y, 10);
    EXPECT_EQ(ears.Heard("LaserImpacts"), 1);
    EXPECT_EQ(ears.Heard("HammerImpacts"), 0);
}

TEST_F(BeamTest, AttacksAnewSomeTimeAfterAHitUnlessItWasSwitchedOff)
{
    for (bool isSwitchedOff : {false, true})
    {
        const Vector3 place(isSwitchedOff ? 40.0f : 0, 0, 0);
        const Wounds wounds(ground.Spawn(place, 0, {}));
        auto& beam = make<NonMovingHammerMeleeArea>(place + Vector3(0.5f, 0.2f, 0), {0.2f, 0.2f, 1});
        beam.WaitBeforeRefreshAttackID = 0.5f;
        beam.Silent = true;
        ASSERT_TRUE(ground.RunUntil([&] { return wounds.OfBody() > 0; }, 0.5));
        const int first = beam.GetAttackID();
        ground.RunFor(0.3);
        EXPECT_EQ(beam.GetAttackID(), first);
        if (isSwitchedOff)
            beam.SetDamageActive(false);
        ground.RunFor(1);
        EXPECT_EQ(beam.GetAttackID() == first, isSwitchedOff);
    }
    EXPECT_EQ(ears.Heard("HammerImpacts") + ears.Heard("HammerImpacts2"), 0);
}

TEST_F(BeamTest, ALaserHitsWhatItHasPassedButNothingBehindAWall)
{
    const Wounds passed(ground.Spawn({0, 0, 20}, 0, {})), sheltered(ground.Spawn({5, 0, 20}, 0, {})),
        aside(ground.Spawn({16, 0, 20}, 0, {}));
    ground.Wall({4.5f, 2, 16}, {4, 4, 1});
    auto& laser = make<MovingLaserImpactArea>({0, 3, 0}, {0.1f, 0.1f, 0.1f});
    laser.OriginPoint = laser.Self();
    laser.LaserTip = ground.World.Create("Tip");
    laser.LaserTip->SetPosition({-8, 3, 22});
    laser.IsBeingFired = true;
    ground.Frames(4);
    EXPECT_EQ(passed.OfBody(), 0);
    laser.LaserTip->SetPosition({9, 3, 22});
    ground.Frames(4);
    EXPECT_GT(passed.OfBody(), 0);
    EXPECT_EQ(sheltered.OfBody(), 0);
    EXPECT_EQ(aside.OfBody(), 0);
}
} // namespace

} // namespace tarnwick
