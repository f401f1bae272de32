#include "engine/physics/RigidBody.h"
#include <gtest/gtest.h>
#include "tests/robot/body/BodyWorld.h"

namespace tarnwick
{

TEST(Cutting, ABladeTakesExactlyTheVoxelsItPassed)
{
    BodyWorld app;
    MechBodyPart& base = app.Block("Base", {10, 1, 10}, {0, 0, 0});
    MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 1, 0}, base.Self().Parent());
    app.Connect(part);
    ASSERT_EQ(part.ParentConnection.PositionsInChild.size(), 100u);
    app.Frames(10);

    EXPECT_TRUE(BodyWorld::Cut(part, 5.5f));
    EXPECT_FALSE(BodyWorld::Cut(part, 5.5f)); // what is dying is air to a blade
    EXPECT_EQ(BodyWorld::Dying(part), 100);
    EXPECT_EQ(BodyWorld::Live(part), 500);
    ASSERT_EQ(app.Pieces().size(), 1u);
    const MechBodyPart& piece = *app.Pieces()[0]->RootBodyPart;
    EXPECT_EQ(BodyWorld::Live(piece), 400);
    for (int y = 0; y < 10; ++y)
        EXPECT_EQ(piece.GetCurrentFrame()->GetVoxelAtArrayPosition(3, y, 4)->Active(), y > 5) << y;
    EXPECT_EQ(part.GetNumDestroyedVoxels(), 500);
    EXPECT_EQ(part.GetNumTimesCut(), 1);
    EXPECT_EQ(piece.GetNumTimesCut(), 1);
    EXPECT_GT(app.Pieces()[0]->Find<RigidBody>()->Velocity().Y, 6);

    app.RunFor(0.5); // the glow is over
    EXPECT_EQ(BodyWorld::Dying(part), 0);
    EXPECT_EQ(BodyWorld::Live(part), 500);
    EXPECT_FALSE(part.IsAnyVoxelWaitingtoBeDestroyed());
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

} // namespace tarnwick
