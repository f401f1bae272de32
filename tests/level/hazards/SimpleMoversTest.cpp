#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "level/movers/StraightMovers.h"
#include "level/movers/TwoPositionMover.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(SimpleMoversTest, StraightOnesArriveExactlyAndGoAlsoWithoutTime)
{
    GameApp app;
    for (const float seconds : {1.0f, 0.0f})
    {
        Object &direct = app.World.Create("Direct"), &roundabout = app.World.Create("Roundabout");
        int calls = 0;
        direct.Add<SimplePositionMover>().StartMoving({10, 0, 0}, seconds, [&] { ++calls; });
        roundabout.Add<LinearWaypointMover>().StartMoving({{0, 0, 6}, {0, 0, 6}, {2, 0, 6}}, seconds);
        app.RunFor(seconds / 2);
        if (seconds > 0)
        {
            EXPECT_NEAR(direct.Position().X, 5, 0.2f);
            EXPECT_NEAR(roundabout.Position().Z, 4, 0.2f);
        }
        app.RunFor(seconds + 0.02);
        EXPECT_EQ(direct.Position(), Vector3(10, 0, 0));
        EXPECT_EQ(roundabout.Position(), Vector3(2, 0, 6));
        EXPECT_EQ(calls, 1);
        EXPECT_TRUE(direct.Components().empty() && roundabout.Components().empty());
    }
}

TEST(SimpleMoversTest, APrizeAppearsWithTheVictoryAndAGlideCanBeCutShort)
{
    GameApp app;
    Object& source = app.World.CreateTemplate("Prize");
    Object& end = app.World.Create("End", &source);
    end.SetLocalPosition({0, 8, 0});
    source.Add<TweenMover>();
    source.Add<TwoPositionMover>().EndPosIndicator = end;
    source.Add<WinLevelMoveTrigger>();
    Object& prize = app.World.Instantiate(source);
    app.Frames();
    EXPECT_FALSE(prize.IsActive());
    DispatchEvent(GlobalEvents::LevelDefeated);
    app.RunFor(1.1);
    EXPECT_EQ(prize.Position().Y, 8);

    bool hasArrived = false;
    prize.Find<TwoPositionMover>()->MoveToStartPosition([&] { hasArrived = true; });
    app.RunFor(0.5);
    EXPECT_LT(prize.Position().Y, 8);
    prize.Find<TwoPositionMover>()->SetToEndPosition();
    app.RunFor(1);
    EXPECT_EQ(prize.Position().Y, 8);
    EXPECT_FALSE(hasArrived);
}

} // namespace tarnwick
