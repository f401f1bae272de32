#include "benches/Figure.h"
#include "level/document/LevelEditorDataManager.h"
#include "tools/levels/Bake.h"
#include "tools/levels/LevelStage.h"
#include <benchmark/benchmark.h>
#include <chrono>

using namespace tarnwick;

namespace
{

/// Blocks of different sizes, props, lamps and zones. Every template is loaded within the measured time.
std::string levelOf500()
{
    LevelStage game;
    return BakeLevel("grid 10 10 step 12 12\n"
                     " Block size random(3,10) random(2,9) random(3,10) Skin=(i + j)%8\n"
                     " FloorTile at 0 10 0 turn 5 size random(6,12) 0 random(6,12)\n"
                     " Wedge at 0 11 0 size random(3,6) 2 random(3,6)\n"
                     " Crate at 4 4 if j<3\n Column at 4 4 if (j>2)*(j<7)\n Tree scale 0.5 at 4 4 if j>6\n"
                     " Lamp at 0 15 0 if i<2\n AITriggerArea if (i>1)*(i<4)\n Ramp at 0 14 0 if i>3\n",
                     "Bench", RecipeLibrary())
        .ToJson();
}

template <class F>
double secondsOf(F work)
{
    const auto began = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

void standLevel(benchmark::State& state)
{
    const std::string text = levelOf500();
    for (auto _ : state)
    {
        LevelStage game;
        state.SetIterationTime(secondsOf([&] { game.Stand(LevelEditorLevelData::FromJson(text)), game.Frames(2); }));
    }
}
BENCHMARK(standLevel)
    ->Name(FIGURE("a level of 500 objects, from its text until it has started | 500 ms"))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);

void longestFrameOfLoading(benchmark::State& state)
{
    const std::string text = levelOf500();
    for (auto _ : state)
    {
        LevelStage game;
        const auto level = LevelEditorLevelData::FromJson(text);
        Object& root = game.Clear();
        game.Time.FixedFrame = 0; // the loader reads the real clock
        Running loading;
        double longest = secondsOf(
            [&] { loading = game.Routines.Start(LevelEditorDataManager::DeserializeInto(root, level, true)); });
        while (loading.IsRunning())
            longest = std::max(longest, secondsOf([&] { game.Frame(1.0 / 60); }));
        state.SetIterationTime(longest);
    }
}
BENCHMARK(longestFrameOfLoading)
    ->Name(FIGURE(
        "its longest frame when it loads over several: 1/60 s, the last object and the frame's own work | 20 ms"))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);

} // namespace
