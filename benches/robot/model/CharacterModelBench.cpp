#include "benches/Figure.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/GameApp.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
struct ManyRobots
{
    ManyRobots() { model = app.Resources.Template("robots/PlayerModel"); }
    GameApp app;
    Object* model;
};
} // namespace

static void RunningModels(benchmark::State& state)
{
    ManyRobots arena;
    for (int i = 0; i < 30; ++i)
    {
        CharacterModel& model = *arena.app.World.Instantiate(*arena.model, Vector3(5.0f * static_cast<float>(i), 0, 0))
                                     .Find<CharacterModel>();
        model.SetLegsBool("IsMoving", true);
        model.SetUpperBool("IsMoving", true);
    }
    arena.app.Frames(60);
    for (auto _ : state)
        arena.app.Frames();
}
BENCHMARK(RunningModels)->Unit(benchmark::kMillisecond)->Name(FIGURE("30 models run, a tick and a frame | 1 ms"));

static void SpawnedModel(benchmark::State& state)
{
    ManyRobots arena;
    for (auto _ : state)
    {
        Object& made = arena.app.World.Instantiate(*arena.model);
        state.PauseTiming();
        made.DestroyNow();
        arena.app.Frames();
        state.ResumeTiming();
    }
}
BENCHMARK(SpawnedModel)->Unit(benchmark::kMillisecond)->Name(FIGURE("a model from its template | 2 ms"));

} // namespace tarnwick
