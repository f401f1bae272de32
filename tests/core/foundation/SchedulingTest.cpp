#include "core/foundation/AsynchronousInvoker.h"
#include "core/foundation/BehaviourManager.h"
#include "core/foundation/DelayQueue.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "core/foundation/TemplateInstantiator.h"
#include "engine/app/TestApp.h"
#include "flow/GameFlowManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(DelegateScheduler, FiresInOrderOnceTheGameTimeIsLater)
{
    TestApp app;
    auto& scheduler = app.World.Create("Scheduler").Add<DelegateScheduler>();
    std::string fired;
    auto write = [&](const char* text) { return Callback<>([&fired, text] { fired += text; }); };
    app.Frames();
    scheduler.Schedule(write("b"), 0.1);
    scheduler.Schedule(write("a"), 0);
    scheduler.Schedule(write("c"), 0);
    scheduler.Schedule(Callback<>([&] { scheduler.Schedule(write("d"), -1); }), 0);
    EXPECT_EQ(fired, "");
    app.Time.Scale = 0;
    app.Frames(10);
    EXPECT_EQ(fired, "");
    app.Time.Scale = 1;
    app.Frames();
    EXPECT_EQ(fired, "ac");
    app.Frames();
    EXPECT_EQ(fired, "acd");
    app.Frames(6);
    EXPECT_EQ(fired, "acdb");
}

TEST(DelegateScheduler, FailingActionsAndClearingFromInside)
{
    TestApp app;
    auto& scheduler = app.World.Create("Scheduler").Add<DelegateScheduler>();
    int fired = 0;
    scheduler.Schedule(Callback<>([&] { throw std::runtime_error("broken action"); }), 0);
    scheduler.Schedule(Callback<>([&] { ++fired; }), 0);
    app.Frames(5);
    EXPECT_EQ(fired, 1);
    EXPECT_EQ(app.Errors.size(), 1u); // the failing action ran only once
    app.Errors.clear();

    scheduler.Schedule(Callback<>([&] { ++fired, scheduler.ClearAll(); }), 0);
    scheduler.Schedule(Callback<>([&] { ++fired; }), 0);
    scheduler.Schedule(Callback<>([&] { ++fired; }), 1);
    app.Frames(90);
    EXPECT_EQ(fired, 2);
}

TEST(StaticRoutineRunner, OutlivesItsCallersAndEndsWithTheLastOrTheScene)
{
    TestApp app;
    int done = 0;
    auto routine = [](int& done) -> Routine
    {
        co_await NextFrame();
        ++done;
        StaticRoutineRunner::CleanUpRunnerIfDone();
    };
    StaticRoutineRunner::StartStaticRoutine(routine(done));
    StaticRoutineRunner::StartStaticRoutine(routine(done));
    app.Frames(3);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(app.World.ObjectCount(), 0u);
    Running again = StaticRoutineRunner::StartStaticRoutine(routine(done));
    StaticRoutineRunner::StopStaticRoutine(again);
    app.Frames(3);
    EXPECT_EQ(done, 2);
    EXPECT_TRUE(app.Errors.empty());
}

TEST(DelayQueue, AnItemThatIsNotReadyHoldsBackNone)
{
    TestApp app;
    DelayQueue<std::string> queue;
    queue.Enqueue("later", app.Time.UnscaledNow + 0.05);
    queue.Enqueue("now");
    app.Time.Scale = 0;
    EXPECT_EQ(queue.TryDequeue(), "now");
    EXPECT_EQ(queue.TryDequeue(), std::nullopt);
    EXPECT_EQ(queue.GetCount(), 1);
    app.Frames(4);
    EXPECT_EQ(queue.TryDequeue(), "later");
}

TEST(AsynchronousInvoker, CallsAtTheLastRelease)
{
    TestApp app;
    std::vector<int> calls;
    AsynchronousInvoker<int> latch(3, [&](int value) { calls.push_back(value); });
    for (int i = 1; i <= 5; ++i)
        latch.Release(i);
    EXPECT_EQ(calls, std::vector<int>{3});
    EXPECT_THROW(AsynchronousInvoker<>(0, {}), std::invalid_argument);
}

namespace
{
class Counting : public ManagedBehaviour
{
public:
    int Updates = 0;
    std::function<void()> Also;
    void UpdateMe() override
    {
        ++Updates;
        if (Also)
            Also();
    }
};
struct BatchTest : testing::Test
{
    TestApp App;
    Counting& One = App.World.Create("One").Add<Counting>();
    SceneTransitionManager& Scene = App.World.Create("Scene").Add<SceneTransitionManager>();
    int updatesIn(int frames)
    {
        int before = One.Updates;
        App.Frames(frames);
        return One.Updates - before;
    }
};
} // namespace

TEST_F(BatchTest, RunsEverySixthFrameAndInPauseEveryFrame)
{
    EXPECT_EQ(updatesIn(60), 10);
    App.Time.Scale = 0.1f;
    updatesIn(60);
    EXPECT_EQ(updatesIn(60), 10);
    App.Time.Scale = 0;
    updatesIn(1);
    BehaviourManager::Instance().UpdateNextFrame();
    EXPECT_EQ(updatesIn(5), 5);
    Scene.DestroyNow();
    EXPECT_EQ(updatesIn(10), 0); // a scene without a manager
}

TEST_F(BatchTest, SwitchingBetweenTwoBatchesLeavesNoTrace)
{
    updatesIn(12);
    One.SetEnabled(false);
    One.SetEnabled(true);
    EXPECT_EQ(updatesIn(12), 2);
    auto& brief = App.World.Create("Brief").Add<Counting>();
    brief.SetEnabled(false);
    updatesIn(12);
    EXPECT_EQ(brief.Updates, 0);
    brief.SetEnabled(true);
    updatesIn(6);
    EXPECT_EQ(brief.Updates, 1);
}

TEST_F(BatchTest, ManagedBehavioursMayFailVanishAndJoinInTheMiddleOfABatch)
{
    auto& two = App.World.Create("Two").Add<Counting>();
    auto& three = App.World.Create("Three").Add<Counting>();
    Counting* joined = nullptr;
    One.Also = [&]
    {
        if (!joined)
        {
            joined = &App.World.Create("Four").Add<Counting>();
            two.Self().DestroyNow();
        }
        throw std::runtime_error("broken update");
    };
    App.Frames(12);
    EXPECT_EQ(App.Errors.size(), 2u);
    EXPECT_EQ(One.Updates, 2);
    EXPECT_EQ(three.Updates, 2);
    EXPECT_EQ(joined->Updates, 1);
}

TEST(TemplateInstantiator, GivesWayToACopyExceptInTheEditor)
{
    TestApp app;
    Object& crate = app.World.CreateTemplate("Crate");
    auto& flow = app.World.Create("Flow").Add<GameFlowManager>();
    flow.SetGameMode(GameMode::LevelEditor);
    Object& parent = app.World.Create("Parent");
    Object& place = app.World.Create("Place", &parent);
    place.SetPosition({1, 2, 3});
    place.SetLocalScale({2, 2, 2});
    auto& instantiator = place.Add<TemplateInstantiator>();
    instantiator.Template = crate;
    instantiator.UseScale = true;
    app.Frames(2);
    EXPECT_EQ(parent.ChildCount(), 1);
    EXPECT_EQ(parent.Child(0).Name, "Place");

    flow.SetGameMode(GameMode::Story);
    app.World.Instantiate(place, Placement(parent));
    app.Frames(2);
    ASSERT_EQ(parent.ChildCount(), 2);
    EXPECT_EQ(parent.Child(1).Name, "Crate");
    EXPECT_EQ(parent.Child(1).Position(), Vector3(1, 2, 3));
    EXPECT_EQ(parent.Child(1).LocalScale(), Vector3(2, 2, 2));
}

} // namespace tarnwick
