/*
 * Times the mesh generator alone, without an app or a world. make() fills a chunk of 16x16x16
 * voxels with one of four figures, and run() meshes it again and again in the chosen mode, then
 * derives the number of quads and the time for each from the triangle list. The figures differ in
 * how well their faces can be merged.
 */
#include "benches/Figure.h"
#include "engine/base/Random.h"
#include "voxel/meshing/MeshGenerator.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
struct Scene
{
    CubelithPoint Size;
    std::vector<Voxel> Voxels;
    std::vector<Vector3> Positions;
    std::vector<Colour32> Colours;
    std::vector<uint32_t> Triangles;
    // Points into Voxels rather than copying them, so the scene must outlive the block and its
    // voxels must not be resized meanwhile.
    MeshBlock Block() const { return {{Voxels.data(), Size}, {}, Size, 0.1f, 0, 0.2f}; }
    MeshLists Lists() { return {Positions, Colours, Triangles}; }
};

enum Figure
{
    Solid,
    Ball,
    Colourful,
    Cratered
};

Scene make(Figure figure)
{
    Scene scene{{16, 16, 16}, std::vector<Voxel>(4096)};
    // A fixed seed, so that the colours and with them the number of quads are the same in each
    // run.
    Random chance(1);
    for (int i = 0; i < 4096; ++i)
    {
        // x runs fastest, then y, then z, measured from the middle of the chunk. Voxel 273 is at
        // (1, 1, 1), which gives (-6.5, -6.5, -6.5): some 11.3 from the middle, and so outside of
        // the ball.
        Vector3 way(i % 16 - 7.5f, i / 16 % 16 - 7.5f, i / 256 - 7.5f);
        // The crater is the part within 8 of a point near the corner where x, y and z are highest.
        bool active = figure == Solid || figure == Colourful ||
                      (figure == Ball ? way.Length() <= 8 : Distance(way, {7, 7, 7}) > 8);
        Colour32 colour{90, 100, 120, 255};
        if (figure == Colourful)
            colour.R = static_cast<uint8_t>(chance.Int(0, 256));
        scene.Voxels[static_cast<size_t>(i)] = {active ? VoxelState::Active : VoxelState::Inactive, 128, colour};
    }
    return scene;
}

void run(benchmark::State& state, Figure figure, MeshingMode mode)
{
    Scene scene = make(figure);
    for (auto _ : state)
    {
        MeshGenerator::Generate(mode, scene.Block(), scene.Lists());
        benchmark::DoNotOptimize(scene.Positions.data());
    }
    // A quad is two triangles, thus six indices. For marching cubes it merely stands for a pair of
    // triangles.
    state.counters["quads"] = static_cast<double>(scene.Triangles.size() / 6);
    state.counters["ns/quad"] =
        benchmark::Counter(static_cast<double>(state.iterations() * scene.Triangles.size()) / 6e9,
                           benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
} // namespace

BENCHMARK_CAPTURE(run, a, Solid, MeshingMode::Greedy)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("greedy mesh of a solid 16x16x16 chunk | 15 us"));
BENCHMARK_CAPTURE(run, b, Ball, MeshingMode::Greedy)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("greedy mesh of a ball, some 1,000 quads | 60 us"));
BENCHMARK_CAPTURE(run, c, Cratered, MeshingMode::Greedy)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("greedy mesh of a solid chunk with a crater | 15 us"));
BENCHMARK_CAPTURE(run, d, Colourful, MeshingMode::Greedy)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("greedy mesh of random colours, some 1,500 quads | 90 us"));
BENCHMARK_CAPTURE(run, e, Solid, MeshingMode::Culled)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("culled mesh of a solid 16x16x16 chunk | 40 us"));
BENCHMARK_CAPTURE(run, f, Ball, MeshingMode::Culled)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("culled mesh of a ball | 40 us"));
BENCHMARK_CAPTURE(run, g, Ball, MeshingMode::Marching)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("marching-cubes mesh of a ball"));

} // namespace tarnwick
