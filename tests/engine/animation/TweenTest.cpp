#include "engine/animation/Tween.h"
#include "engine/animation/LegSolver.h"
#include "tests/engine/animation/AnimationFixture.h"

namespace tarnwick
{

using TweenTest = AnimationFixture;

TEST(Ease, BeginsAndEndsWithoutJumps)
{
    for (const EnumEntry& entry : EnumEntries<Ease>())
    {
        Ease ease = static_cast<Ease>(entry.Value);
        EXPECT_EQ(EaseAt(ease, 0), 0) << entry.Name;
        EXPECT_EQ(EaseAt(ease, 1), ease == Ease::Punch ? 0 : 1) << entry.Name;
        for (int i = 1; i <= 1000; ++i)
            ASSERT_LT(
                std::abs(EaseAt(ease, static_cast<float>(i) / 1000) - EaseAt(ease, static_cast<float>(i - 1) / 1000)),
                0.05f)
                << entry.Name << " at " << i;
    }
    EXPECT_EQ(EnumEntries<Ease>().size(), 33u);
    const std::tuple<int, float, float> stored[] = {
        {0, 0.5f, 0.25f}, {1, 0.5f, 0.75f},    {5, 0.25f, 0.0625f},  {12, 0.5f, 0.2929f}, {20, 0.5f, 0.5f},
        {21, 0.3f, 0.3f}, {24, 0.5f, 0.7656f}, {26, 0.5f, -0.0877f}, {30, 0.1f, 1.25f},   {27, 0.5f, 1.0877f}};
    for (auto [number, t, value] : stored)
        EXPECT_NEAR(EaseAt(static_cast<Ease>(number), t), value, 0.001f) << number;
}

TEST_F(TweenTest, KindsRunSideBySideAndReplaceTheirOwn)
{
    Object& lift = App.World.Create("Lift", &App.World.Create("Tower"));
    lift.Parent()->SetLocalPosition({0, 100, 0});
    std::string calls;
    Tween::Move(lift, {0, 0, 0}, {}, [&] { calls += "never "; });
    Tween::Move(lift, {10, 0, 0}, {.Ease = Ease::Linear, .Time = 0.5f, .Delay = 0.5f, .IsLocal = true},
                [&]
                {
                    calls += "there ";
                    Tween::Move(lift, {0, 0, 0}, {.Ease = Ease::Linear, .Speed = 20, .IsLocal = true},
                                [&] { calls += "back "; });
                });
    Tween::Scale(lift, {3, 3, 3}, {.Ease = Ease::Linear});
    lift.SetLocalPosition({2, 0, 0}); // it starts from its position at the end of the delay
    App.Frames(45);
    EXPECT_NEAR(lift.LocalPosition().X, 6, 0.01f);
    EXPECT_NEAR(lift.LocalScale().Y, 2.5f, 0.01f);
    App.Frames(15);
    EXPECT_EQ(lift.LocalPosition(), Vector3(10, 0, 0));
    EXPECT_EQ(calls, "there ");
    App.Frames(30);
    EXPECT_EQ(calls, "there back ");
}

TEST_F(TweenTest, StoppedLostAndSleepingOnesStaySilent)
{
    Object& a = App.World.Create("A");
    Object& b = App.World.Create("B");
    Object& c = App.World.Create("C");
    std::string calls;
    float width = 0;
    for (Object* object : {&a, &b, &c})
        Tween::Value(
            *object, "Width", 10.0f, 20.0f, {.Ease = Ease::OutBack, .Time = 0.1f, .IgnoresTimeScale = true},
            [&](float value) { width = std::max(width, value); }, [&calls, object] { calls += object->Name; });
    Tween::Value(a, "Height", 0.0f, 1.0f, {}, [](float) { throw std::runtime_error("broken"); });
    Tween::StopAll(b);
    c.SetActive(false);
    App.Time.Scale = 0;
    App.Frames(10);
    EXPECT_EQ(calls, "A");
    EXPECT_GT(width, 20.5f); // it overshoots, and nothing clamps the value
    EXPECT_EQ(App.Errors.size(), 1u);
    c.SetActive(true);
    App.Frames(3);
    c.Destroy();
    App.Frames(10);
    EXPECT_EQ(calls, "A");
}

TEST_F(TweenTest, PathsTurnsAndShakes)
{
    Object& cart = App.World.Create("Cart");
    // The speed is constant, though one section is five times as long as the other.
    Tween::MoveAlong(cart, {{1, 0, 0}, {6, 0, 0}}, {.Ease = Ease::Linear});
    Tween::Rotate(cart, {0, 180, 0}, {.Ease = Ease::Linear});
    float last = 0;
    for (int i = 0; i < 59; ++i)
    {
        App.Frames();
        EXPECT_NEAR(cart.Position().X - last, 0.1f, 0.02f) << i;
        last = cart.Position().X;
    }
    EXPECT_NEAR(cart.Euler().Y, 177, 0.1f);
    App.Frames();
    EXPECT_LT(Distance(cart.Position(), {6, 0, 0}), 0.0001f);
    EXPECT_NEAR(cart.Euler().Y, 180, 0.01f);

    uint32_t draw = Random(App.Chance).Bits();
    Tween::Shake(cart, {0, 1, 0}, {.Time = 0.5f});
    float most = 0;
    for (int i = 0; i < 30; ++i)
    {
        App.Frames();
        most = std::max(most, std::abs(cart.Position().Y));
        EXPECT_NEAR(cart.Position().X, 6, 0.0001f);
    }
    EXPECT_GT(most, 0.2f);
    EXPECT_NEAR(cart.Position().Y, 0, 0.0001f);
    EXPECT_EQ(App.Chance.Bits(), draw); // the game's own random numbers are not used
}

TEST_F(TweenTest, ShakesLeaveNothingBehind)
{
    Object& camera = App.World.Create("Camera");
    for (int blow = 0; blow < 10; ++blow) // each starts in the middle of the previous one
    {
        Tween::Shake(camera, {1, 1, 1});
        App.Frames(3);
    }
    Tween::StopAll(camera);
    EXPECT_LT(camera.Position().Length(), 0.0001f);

    // A shake and a move work together, whichever starts first.
    for (bool movesFirst : {true, false})
    {
        camera.SetPosition({});
        auto move = [&] { Tween::Move(camera, {10, 0, 0}, {.Ease = Ease::Linear, .Time = 0.5f}); };
        if (movesFirst)
            move();
        Tween::Shake(camera, {0, 1, 0});
        if (!movesFirst)
            move();
        float most = 0;
        for (int i = 0; i < 15; ++i)
        {
            App.Frames();
            most = std::max(most, std::abs(camera.Position().Y));
        }
        EXPECT_NEAR(camera.Position().X, 5, 0.001f);
        EXPECT_GT(most, 0.2f);
        App.RunFor(1);
        EXPECT_LT(Distance(camera.Position(), {10, 0, 0}), 0.0001f);
    }
}

TEST_F(TweenTest, LegsReachAndKeepTheirKneeUp)
{
    Object& body = App.World.Create("Body");
    body.SetPose({3, 2, 1}, Quaternion::FromEuler({0, 40, 0}));
    Object& thigh = App.World.Create("Thigh", &body);
    Object& shin = App.World.Create("Shin", &thigh);
    Object& foot = App.World.Create("Foot", &shin);
    Object& target = App.World.Create("Target");
    thigh.SetLocalPosition({0.5f, 0, 0});
    thigh.SetLocalEuler({-40, 90, 0});
    shin.SetLocalPosition({0, 0, 2});
    shin.SetLocalEuler({100, 0, 0});
    foot.SetLocalPosition({0, 0, 2});
    LegSolver& leg = body.Add<LegSolver>();
    leg.Bones = {thigh, shin, foot};
    leg.Target = target;
    for (Vector3 goal : {Vector3(5, 0, 1), Vector3(4, 0, 3), Vector3(3, 0.5f, -1), Vector3(5, 3, 0)})
    {
        target.SetPosition(goal);
        App.Frames();
        EXPECT_LT(Distance(foot.Position(), goal), 0.05f) << goal.X << " " << goal.Z;
        EXPECT_GT(shin.Position().Y, foot.Position().Y) << goal.X << " " << goal.Z;
        EXPECT_NEAR(Distance(thigh.Position(), shin.Position()), 2, 0.001f);
    }
    target.SetPosition({30, 0, 1}); // out of reach, so the leg stretches towards it
    App.Frames();
    EXPECT_NEAR(Distance(thigh.Position(), foot.Position()), 4, 0.01f);
    leg.SetChain({thigh, shin});
    target.SetPosition({3.5f, 0, 1});
    App.Frames();
    EXPECT_LT(shin.Position().Y, 0.5f);
    leg.SetEnabled(false);
    target.SetPosition({3, 9, 1});
    App.Frames();
    EXPECT_LT(shin.Position().Y, 0.5f);
}

} // namespace tarnwick
