/*
 * Measures the overhead of two ways in which the game calls its behaviours: the batched update and
 * the dispatch of events. Idle does next to nothing in either call, so the time is almost entirely
 * that of the managers.
 */
#include "benches/Figure.h"
#include "core/foundation/BehaviourManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/app/TestApp.h"
#include <benchmark/benchmark.h>

using namespace tarnwick;

namespace
{

class Idle : public ManagedBehaviour
{
public:
    int Updates = 0;
    void UpdateMe() override { ++Updates; }
    void OnEvent() { ++Updates; }
};

void batch(benchmark::State& state)
{
    TestApp app;
    app.World.Create("Scene").Add<SceneTransitionManager>();
    for (int i = 0; i < 1000; ++i)
        app.World.Create("Part").Add<Idle>();
    BehaviourManager& manager = BehaviourManager::Instance();
    for (auto _ : state)
    {
        // Both calls go straight to the manager and no frame of the app runs, so nothing else in
        // the world is timed.
        manager.UpdateNextFrame();
        manager.OnFrame();
    }
}
BENCHMARK(batch)->Name(FIGURE("a batch of 1000 behaviours, beside their work | 50 us"));

void dispatch(benchmark::State& state)
{
    TestApp app;
    auto& events = app.World.Create("Events").Add<GlobalEventManager>();
    // Each listener sits on an object of its own, so one dispatch makes 20 separate calls of
    // OnEvent.
    for (int i = 0; i < 20; ++i)
        events.AddEventListener(GlobalEvents::GameRestarted, &app.World.Create("Listener").Add<Idle>(), &Idle::OnEvent);
    for (auto _ : state)
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::GameRestarted);
}
BENCHMARK(dispatch)->Name(FIGURE("an event with 20 listeners | 2 us"));

} // namespace
