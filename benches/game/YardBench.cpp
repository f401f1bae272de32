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
/// Whole frames of the game with the settings of a new player, in a window, until they are on the screen. The robot
/// runs round the yard and sees all of it.
void YardFrames(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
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
        return state.SkipWithError("the game does not come to its yard");
    app.Frames(30); // the driver compiles shaders when they are first used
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
// 45 frames a second.
BENCHMARK(YardFrames)
    ->Name(FIGURE("a frame of the yard, 1280 × 720 | 22.2 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();
// What the figure above comes from, whatever else the machine is busy with.
BENCHMARK(YardFrames)
    ->Name(FIGURE("processor time of that frame, all threads"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->MeasureProcessCPUTime();
} // namespace

} // namespace tarnwick
