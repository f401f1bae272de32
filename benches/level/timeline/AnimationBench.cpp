#include "benches/Figure.h"
#include "tools/levels/Bake.h"
#include "tools/levels/LevelStage.h"
#include <benchmark/benchmark.h>

using namespace tarnwick;

namespace
{

/// Each goes up and down, turns and glows, at a pace of its own.
void tickOf200AnimatedObjects(benchmark::State& state)
{
    LevelStage game;
    game.Stand(LevelEditorLevelData::FromJson(BakeLevel("define Dancer pace=1\n"
                                                        " Block as stone size 3 1 3\n"
                                                        " animate Looping=yes\n"
                                                        "  0 stone move 0 3 0 turn 0 90 0 GlowAmount=3 in pace\n"
                                                        "  then stone move 0 0 0 turn 0 0 0 GlowAmount=0 in pace\n"
                                                        "Dancer at 0 2 0 grid 20 10 step 6 6 pace=(1+i%5/5+j/10)\n",
                                                        "Bench", RecipeLibrary())
                                                  .ToJson()));
    game.Frames(60);
    for (auto _ : state)
        game.Frames();
}
BENCHMARK(tickOf200AnimatedObjects)
    ->Name(FIGURE("a frame of a tick with 200 animated blocks, and nothing else | 1 ms"))
    ->Unit(benchmark::kMillisecond);

} // namespace
