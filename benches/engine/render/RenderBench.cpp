/*
 * Times how long a changed mesh takes to be made ready for drawing. chunk() generates the mesh
 * once, before the loop, so the meshing is not in the figure. The loop only marks it as changed
 * and asks for it again, with the same content each time.
 */
#include "benches/Figure.h"
#include "engine/render/Prepared.h"
#include "voxel/meshing/MeshGenerator.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// A full block of 16 × 16 × 16 in a few colours, with a hole in it.
std::shared_ptr<Mesh> chunk()
{
    std::vector<Voxel> voxels(16 * 16 * 16, {VoxelState::Active, Voxel::UsualValue, {200, 90, 30, 255}});
    for (int z = 0; z < 16; ++z)
        for (int y = 0; y < 16; ++y)
            for (int x = 0; x < 16; ++x)
            {
                Voxel& voxel = voxels[static_cast<size_t>(x + 16 * (y + 16 * z))];
                if (y > 11)
                    voxel.Color = {40, 44, 52, 255};
                // The hole lies near a corner and breaks through three faces. Voxel (14, 14, 10)
                // is 4 away and hidden, while (14, 14, 9) is 5 away and stays.
                if (Distance({14, 14, 14},
                             Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z))) < 5)
                    voxel.State = VoxelState::Hidden;
            }
    auto mesh = std::make_shared<Mesh>();
    MeshGenerator::Generate(MeshingMode::Greedy, {{voxels.data(), {16, 16, 16}}, {}, {16, 16, 16}, 0.1f, 0, 0.2f},
                            {mesh->Positions, mesh->Colours, mesh->Triangles});
    return mesh;
}
} // namespace

static void RefilledChunk(benchmark::State& state)
{
    std::shared_ptr<Mesh> mesh = chunk();
    for (auto _ : state)
    {
        // Without this mark the next line could return what it had prepared in the round before.
        mesh->Changed();
        benchmark::DoNotOptimize(Prepared::Of(mesh).Indices.data());
    }
}
BENCHMARK(RefilledChunk)
    ->Name(FIGURE("a refilled chunk made ready for drawing, near and far | 40 us"))
    ->Unit(benchmark::kMicrosecond);

} // namespace tarnwick
