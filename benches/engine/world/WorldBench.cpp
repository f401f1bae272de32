/*
 * Times two costs of the object world: a frame over many components that do almost nothing, and
 * the copying of a template. Idle serves both, with a counter as the least work for OnFrame and a
 * reference for the copy to carry over.
 */
#include "benches/Figure.h"
#include "engine/world/App.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
class Idle : public Component
{
public:
    int Count = 0;
    Ref<Object> Target;
    static void Describe(TypeOf<Idle>& type)
    {
        type.Field("Count", &Idle::Count);
        type.Field("Target", &Idle::Target);
    }
    void OnFrame() override { ++Count; }
};
} // namespace

static void Frame10000Components(benchmark::State& state)
{
    App app({.Seed = 1, .IsQuiet = true});
    App::Entered here(app);
    for (int i = 0; i < 10000; ++i)
        app.World.Create("Idle").Add<Idle>();
    // One frame runs untimed, so that first-time work for the new components is not counted.
    app.Frame(1.0 / 60);
    for (auto _ : state)
        app.Frame(1.0 / 60);
}
BENCHMARK(Frame10000Components)->Unit(benchmark::kMillisecond)->Name(FIGURE("10,000 components with OnFrame | 0.3 ms"));

static void CopyTemplate(benchmark::State& state)
{
    App app({.Seed = 1, .IsQuiet = true});
    App::Entered here(app);
    Object& root = app.World.CreateTemplate("Robot");
    for (int i = 0; i < 100; ++i)
    {
        // The root is the first of the 100 objects, and the other 99 are its children.
        Object& part = i ? app.World.Create("Part", &root) : root;
        for (int k = 0; k < 3; ++k)
            part.Add<Idle>().Target = part;
    }
    for (auto _ : state)
    {
        Object& copy = app.World.Instantiate(root);
        // Each copy is destroyed outside the timing, as copies left in the world would pile up
        // from round to round.
        state.PauseTiming();
        copy.DestroyNow();
        app.World.DestroyDoomed();
        state.ResumeTiming();
    }
}
BENCHMARK(CopyTemplate)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("copying a template of 100 objects, 300 components | 0.2 ms"));

} // namespace tarnwick
