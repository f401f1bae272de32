#include "combat/weapons/BladeCutArea.h"
#include "engine/physics/BoxCollider.h"
#include "robot/body/MechBodyPart.h"
#include "tests/robot/character/PlayerTest.h"

namespace tarnwick
{

/// Levels, enemies and weapons are all designed for a robot of this size and speed.
using MeasureTest = PlayerTest;

TEST_F(MeasureTest, TheRobotIsAsTallAsItsCapsuleAndNothingOfItIsScaled)
{
    Bounds box;
    for (const MechBodyPart* part : Robot->Self().AllBelow<MechBodyPart>())
    {
        const Frame& frame = *part->GetCurrentFrame();
        for (int i = 0; i < static_cast<int>(frame.Voxels.size()); ++i)
            if (frame.Voxels[static_cast<size_t>(i)].Active())
                box.Add(frame.GetVoxelWorldPosition(frame.GetVoxelArrayPosition(i)));
    }
    EXPECT_NEAR(box.Max.Y - Robot->Position().Y, 4.3f, 0.1f);
    EXPECT_NEAR(Distance(Robot->Find<CharacterCapsule>()->Box().Size(), {1.8f, 4.3f, 1.8f}), 0, 0.001f);
    for (const Volume* volume : Robot->Self().AllBelow<Volume>(Look::Everywhere))
        EXPECT_NEAR(Distance(volume->Self().WorldScale(), Vector3::One()), 0, 0.001f) << volume->Self().Path();
}

TEST_F(MeasureTest, ItRunsAndJumps)
{
    App.Hold(Key::W);
    App.Frames(2);
    EXPECT_NEAR(Velocity().Z, 12, 0.01f);
    App.Press(Key::Space);
    float highest = 0;
    for (int i = 0; i < 60; ++i)
    {
        App.Frames();
        highest = std::max(highest, Robot->Position().Y);
    }
    EXPECT_NEAR(highest, 3.75f, 0.05f);
}

TEST_F(MeasureTest, ItWalksUpAStepOfOneAndNoHigher)
{
    Object& step = App.World.Create("Step");
    step.SetLayer(App.Layers.Of("Environment"));
    step.Add<BoxCollider>().SetSize({10, 2, 10});
    for (float height : {1.0f, 1.2f})
    {
        Place({0, 0, -40}, 0);
        step.SetPosition({0, height - 1, -30});
        App.Hold(Key::W);
        App.RunFor(0.8);
        App.Release(Key::W);
        EXPECT_NEAR(Robot->Position().Y, height > 1 ? 0 : 1, 0.01f) << height;
    }
}

TEST_F(MeasureTest, ItsBladeReachesAboutFive)
{
    const Object& tip = *Robot->Self().FindBelow<BladeCutArea>()->EdgePoint2;
    for (const std::vector<Key>& keys : {std::vector<Key>{}, {Key::A}, {Key::D}})
    {
        for (Key key : keys)
            App.Hold(key);
        App.Frames(10);
        App.Click({});
        float reach = 0;
        for (int i = 0; i < 60; ++i)
        {
            App.Frames();
            if (Robot->IsWeaponDamageActive())
                reach = std::max(reach, Robot->Self().PointToLocal(tip.Position()).Z);
        }
        EXPECT_NEAR(reach, keys.empty() ? 5.9f : 5.3f, 0.15f); // a stroke from above lunges forwards
        for (Key key : keys)
            App.Release(key);
    }
}

} // namespace tarnwick
