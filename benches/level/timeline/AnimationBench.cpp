#include "benches/Figure.h"
#include "engine/session/Session.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "tests/support/game/GameApp.h"
#include "tools/levels/Bake.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Each object moves up and down and turns, at its own pace.
void TicksOfAnimatedObjects(benchmark::State& state)
{
    GameApp game;
    TheSession().StartSinglePlayer();
    game.Frames(2);
    const std::string level = BakeLevel("define Dancer pace=1\n"
                                        " Block as stone size 3 1 3\n"
                                        " animate Looping=yes\n"
                                        "  0 stone move 0 3 0 turn 0 90 0 in pace\n"
                                        "  then stone move 0 0 0 turn 0 0 0 in pace\n"
                                        "grid 20 10 step 6 6\n"
                                        " Dancer at 0 2 0 pace=(1+i%5/5+j/10)\n",
                                        "Bench", RecipeLibrary({"Blocks", "Cutscenes", "Special", "Triggers"}))
                                  .ToJson();
    LevelEditorDataManager::DeserializeInto(game.World.Create("Level"), LevelEditorLevelData::FromJson(level))
        .Advance();
    game.Frames(60);
    for (auto _ : state)
        game.Frames();
    const auto animations = game.World.All<LevelEditorAnimation>();
    if (animations.size() != 200 || !std::ranges::all_of(animations, &LevelEditorAnimation::IsPlaying))
        state.SkipWithError("not all of them are animated");
}
BENCHMARK(TicksOfAnimatedObjects)
    ->Name(FIGURE("a tick of 200 animated blocks | 0.5 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1200);
} // namespace

} // namespace tarnwick
