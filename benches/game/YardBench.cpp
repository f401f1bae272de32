#include "ai/CharacterTracker.h"
#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/render/Renderer.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/yard/YardTypes.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Whole frames of the game in a window, with a new player's settings, until they are on the screen. The robot runs
/// around the yard and sees all of it.
void YardFrames(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    TestApp app({.Window = true, .Width = 1280, .Height = 720});
    AddGameAndYard(app);
    app.World.LoadScene("Yard");
    FirstPersonMover* robot = nullptr;
    const auto stands = [&]
    {
        const CharacterTracker* tracker = CharacterTracker::Instance();
        robot = tracker ? tracker->GetPlayerRobot() : nullptr;
        return robot && robot->HasLocalControl() && robot->IsInitialized();
    };
    if (!app.Find<Renderer>() || !app.RunUntil(stands, 30))
        return state.SkipWithError("the game does not reach its yard");
    app.Frames(30); // the driver compiles shaders on first use
    robot->DisableInput();
    for (auto _ : state)
    {
        robot->SetVerticalMovement(1);
        robot->SetHorizontalCursorMovement(1.5f);
        app.Frames();
    }
    state.counters["triangles"] = app.Get<Renderer>().LastFrame().Triangles;
    state.counters["draws"] = app.Get<Renderer>().LastFrame().DrawCalls;
}
// The budget is 45 frames per second.
BENCHMARK(YardFrames)
    ->Name(FIGURE("a frame of the yard, 1280 × 720 | 22.2 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();
// The processor time behind the figure above. Other work of the machine does not affect it.
BENCHMARK(YardFrames)
    ->Name(FIGURE("processor time of that frame, all threads"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->MeasureProcessCPUTime();
} // namespace

} // namespace tarnwick
