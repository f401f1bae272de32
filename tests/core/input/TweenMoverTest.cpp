#include "core/input/TweenMover.h"
#include "engine/app/TestApp.h"
#include "engine/ui/Image.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(TweenHash, HowLongATweenLasts)
{
    EXPECT_EQ(TweenHash().GetTotalTime(), 1);
    EXPECT_EQ((TweenHash{.TimeToTravel = 3, .IgnoreTimeScale = true}.GetHash().Time), 1);
    EXPECT_EQ((TweenHash{.TimeToTravel = 0, .Delay = -2}.GetHash().Time), 1);
    EXPECT_EQ((TweenHash{.TimeToTravel = 0, .Delay = -2}.GetHash().Delay), 0);
    EXPECT_EQ(TweenHash{.TimeToTravel = 3}.GetHash().Time, 3);
}

TEST(TweenMover, MovesOneCoordinateOfTheWorldWhileTheParentMoves)
{
    TestApp app;
    Object& lift = app.World.Create("Lift");
    Object& rider = app.World.Create("Rider", &lift);
    auto& mover = rider.Add<TweenMover>();
    int done = 0;
    mover.MoveXTo(10, {.EaseType = Ease::Linear, .IsLocal = true}, Callback<>([&] { ++done; }));
    for (int i = 1; i <= 30; ++i)
    {
        lift.SetPosition({100, static_cast<float>(i), 0});
        app.Frames();
    }
    EXPECT_NEAR(rider.Position().X, 5, 0.4);
    EXPECT_NEAR(rider.Position().Y, 30, 0.01);
    app.Frames(35);
    EXPECT_FLOAT_EQ(rider.Position().X, 10);
    EXPECT_EQ(done, 1);

    mover.MoveTo(Vector3(), {}, Callback<>([&] { ++done; }));
    app.Frames(5);
    mover.StopAllTweens();
    app.Frames(90);
    EXPECT_EQ(done, 1);
}

TEST(TweenMover, RunsInPauseWhenItIsToldTo)
{
    TestApp app;
    auto& mover = app.World.Create("Counter").Add<TweenMover>();
    mover.Self().Add<Image>().Tint = {0.1f, 0.2f, 0.3f, 0};
    float value = 0;
    app.Time.Scale = 0;
    mover.TweenNumberTo(0, 8, {.TimeToTravel = 3, .IgnoreTimeScale = true}, {},
                        Callback<float>([&](float now) { value = now; }));
    mover.ImageAlphaTo(0.5f, {.IgnoreTimeScale = true});
    mover.ScaleTo({2, 2, 2}, {});
    app.Frames(62);
    EXPECT_EQ(value, 8);
    EXPECT_EQ(mover.Find<Image>()->Tint, Colour(0.1f, 0.2f, 0.3f, 0.5f));
    EXPECT_EQ(mover.Self().LocalScale(), Vector3(1, 1, 1));
}

} // namespace tarnwick
