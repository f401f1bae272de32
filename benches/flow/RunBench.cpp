#include "benches/Figure.h"
#include "engine/render/Renderer.h"
#include "flow/GameFlowManager.h"
#include "game/Game.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/Gameplay.h"
#include <benchmark/benchmark.h>
#include <sys/resource.h>

namespace tarnwick
{

namespace
{
const EngineOptions inAWindow{.Window = true, .Width = 1280, .Height = 720};

double secondsOf(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// With nothing of the scene read beforehand, until the level behind the menu has been drawn.
void ToTheTitleScreen(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
    for (auto _ : state)
    {
        TestApp app(inAWindow);
        AddGame(app);
        app.World.LoadScene("Logo");
        app.Frames(2);
        state.SetIterationTime(secondsOf(
            [&]
            {
                app.World.LoadScene("Gameplay");
                app.RunUntil([]
                             { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
                app.RunFor(0.1);
            }));
    }
}
BENCHMARK(ToTheTitleScreen)
    ->Name(FIGURE("from the logo's end to the title screen | 1 s"))
    ->Iterations(3)
    ->UseManualTime();

void ToTheConstruction(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
    for (auto _ : state)
    {
        Gameplay game({}, inAWindow);
        game.RunFor(0.3);
        state.SetIterationTime(secondsOf([&] { game.StartEndless(), game.Frames(); }));
    }
}
BENCHMARK(ToTheConstruction)
    ->Name(FIGURE("from a mode's card to the construction | 1 s"))
    ->Iterations(3)
    ->UseManualTime();

/// The most that the process has held, the software rasteriser's share included.
void MemoryOfARun(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
    for (auto _ : state)
    {
        Gameplay game({}, inAWindow);
        int frames = 0;
        game.EachFrame = [&] { game.Get<Renderer>().SkipsFrames = ++frames % 60 != 0; };
        game.StartEndless();
        game.PlayLevel();
        game.RideUp();
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        state.SetIterationTime(static_cast<double>(usage.ru_maxrss) / 1024 *
                               1e-9); // ./bench prints nanoseconds in the budget's unit
    }
}
BENCHMARK(MemoryOfARun)->Name(FIGURE("memory up to the second fight | 400 MB"))->Iterations(1)->UseManualTime();
} // namespace

} // namespace tarnwick
