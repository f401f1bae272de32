/*
 * Times the life of voxel models: changing one voxel, blowing a hole, copying a robot, meshing it
 * anew and reading its template. Each benchmark makes its own Bench, an app that knows the core
 * and voxel types, and works on a block from Block() or on the player's robot. Whatever only
 * restores the starting state for the next pass runs while the clock is paused.
 */
#include "benches/Figure.h"
#include "core/CoreTypes.h"
#include "engine/app/TestApp.h"
#include "voxel/Volume.h"
#include "voxel/VoxelTypes.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
struct Bench : TestApp
{
    Bench()
    {
        AddCoreTypes(Types);
        AddVoxels(*this);
    }
    Volume& Block(int size)
    {
        Volume& volume = World.Create("Block").Add<Volume>();
        volume.XSize = volume.YSize = volume.ZSize = size;
        volume.PaletteColors[0] = {0.4f, 0.4f, 0.5f};
        volume.GenerateBasic(FillMode::AllVoxels);
        // Builds all meshes now, so that the first measured pass does not pay for them.
        volume.UpdateAllChunks();
        return volume;
    }
};
} // namespace

static void RemoveOne(benchmark::State& state, CollisionMode collisions)
{
    Bench app;
    Volume& volume = app.Block(16);
    volume.ChangeCollisionMode(collisions);
    // The block starts full, so the first write has to hide the voxel. After that the writes
    // alternate, and half of the passes put it back.
    VoxelState next = VoxelState::Hidden;
    for (auto _ : state)
    {
        // With 16 voxels a side, y = 15 is the outermost layer, so the change is made at the
        // surface.
        volume.SetVoxelStateAtArrayPosition(8, 15, 8, next);
        volume.UpdateChunks();
        next = next == VoxelState::Hidden ? VoxelState::Active : VoxelState::Hidden;
    }
}
BENCHMARK_CAPTURE(RemoveOne, a, CollisionMode::None)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("one voxel removed, from write to finished mesh | 20 us"));
BENCHMARK_CAPTURE(RemoveOne, b, CollisionMode::MeshColliderConvex)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("the same with its collider"));

static void Explode(benchmark::State& state)
{
    Bench app;
    Volume& volume = app.Block(32);
    size_t taken = 0;
    for (auto _ : state)
    {
        taken = volume.Explode({1.6f, 1.6f, 1.6f}, 0.6f).Voxels.size();
        state.PauseTiming();
        // Fills the hole again; otherwise the next explosion would find fewer voxels to take.
        volume.Rebuild();
        state.ResumeTiming();
    }
    // Shows the count of the last explosion, to compare with the number in the name.
    state.SetLabel(std::to_string(taken) + " voxels");
}
BENCHMARK(Explode)->Unit(benchmark::kMillisecond)->Name(FIGURE("exploding 1,000 voxels | 0.5 ms"));

static void ReadyFrames(benchmark::State& state)
{
    Bench app;
    // Fetched before the loop, so that reading the files is left out; ReadTemplate measures that.
    const Object& robot = *app.Resources.Template("models/robots/Player");
    for (auto _ : state)
    {
        Object& copy = app.World.Instantiate(robot);
        state.PauseTiming();
        copy.DestroyNow();
        // Clears away what was destroyed in each pass, so that copies do not pile up in the world
        // over the run.
        app.World.DestroyDoomed();
        state.ResumeTiming();
    }
}
BENCHMARK(ReadyFrames)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("a robot of 20 parts, from template to finished meshes | 1 ms"));

static void RemeshRobot(benchmark::State& state)
{
    Bench app;
    const std::vector<Volume*> parts =
        app.World.Instantiate(*app.Resources.Template("models/robots/Player")).AllBelow<Volume>();
    for (Volume* part : parts)
        part->GetCurrentFrame().Voxels.Own(); // otherwise, it would only reuse the meshes of the template
    for (auto _ : state)
        for (Volume* part : parts)
            part->UpdateAllChunks();
}
BENCHMARK(RemeshRobot)->Unit(benchmark::kMillisecond)->Name(FIGURE("meshing all parts of a robot anew | 0.3 ms"));

static void ReadTemplate(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        // A new app for each pass, since one that has already read the template could hand it out
        // again without reading.
        Bench app;
        state.ResumeTiming();
        benchmark::DoNotOptimize(app.Resources.Template("models/robots/Player"));
    }
}
BENCHMARK(ReadTemplate)->Unit(benchmark::kMillisecond)->Name(FIGURE("reading that template's files, once a game"));

} // namespace tarnwick
