/*
 * Times the scan that builds a navigation mesh and the search for paths on it, in a random field
 * of boxes. Maze places the boxes and runs its frames before the mesh is scanned. One benchmark
 * advances the scan step by step to find its slowest step, and the other completes a scan first
 * and then asks for paths.
 */
#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/BoxCollider.h"

namespace tarnwick
{

namespace
{
/// An area of 200 × 200 with 600 walls, steps and bridges.
struct Maze : TestApp
{
    // World belongs to the base TestApp, so it already exists when this member is initialised.
    NavigationMesh& Mesh = World.Create("Mesh").Add<NavigationMesh>();

    Maze()
    {
        Mesh.Layers = {"Default"};
        Mesh.ForcedBounds = Bounds::Around({}, {200, 40, 200});
        box({0, -1, 0}, {200, 2, 200}, 0);
        for (int i = 0; i < 600; ++i)
        {
            // Every sixth box is raised to 9, which makes 100 bridges. The others are centred on
            // the floor's surface at 0, so only half their height, 0.5 to 4, stands above it.
            const Vector3 place = Somewhere() + Vector3(0, i % 6 == 0 ? 9.0f : 0, 0);
            const Vector3 size = Chance.Vector({1, 1, 1}, {10, 8, 3});
            box(place, size, Chance.Float(0, 180));
        }
        Frames();
    }
    Vector3 Somewhere() { return Chance.Vector({-95, 0, -95}, {95, 0, 95}); }

private:
    void box(const Vector3& centre, const Vector3& size, float yaw)
    {
        Object& object = World.Create("Box");
        object.SetPose(centre, Quaternion::FromEuler({0, yaw, 0}));
        object.Add<BoxCollider>().SetSize(size);
    }
};

void LongestStepOfAScan(benchmark::State& state)
{
    Maze maze;
    for (auto _ : state)
    {
        // Takes the best of three times for each step, so that other work of the machine does not count.
        std::vector<double> steps;
        for (int round = 0; round < 3; ++round)
        {
            Routine scan = maze.Mesh.Scan();
            for (size_t step = 0; !scan.IsDone(); ++step)
            {
                const auto start = std::chrono::steady_clock::now();
                scan.Advance();
                const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
                // A step seen for the first time is filled with its own time, so the minimum below
                // has something to start from. Times of 3, 2 and 5 ms for one step leave 2 ms.
                steps.resize(std::max(steps.size(), step + 1), seconds);
                steps[step] = std::min(steps[step], seconds);
            }
        }
        // Reports the slowest of these best times, since a scan spread over frames is felt at its
        // longest step.
        state.SetIterationTime(std::ranges::max(steps));
        state.counters["frames"] = static_cast<double>(steps.size());
    }
}
BENCHMARK(LongestStepOfAScan)
    ->Name(FIGURE("the longest frame of a scan of 200 × 200 with 600 blocks | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3)
    ->UseManualTime();

void PathThroughAMaze(benchmark::State& state)
{
    Maze maze;
    // The condition does the work: the scan has to run to its end before paths are asked for.
    for (Routine scan = maze.Mesh.Scan(); scan.Advance();)
        ;
    for (auto _ : state)
    {
        const Vector3 from = maze.Somewhere();
        benchmark::DoNotOptimize(maze.Mesh.FindPath(from, maze.Somewhere()));
    }
}
BENCHMARK(PathThroughAMaze)
    ->Name(FIGURE("a path between any two points of it | 0.2 ms"))
    ->Unit(benchmark::kMicrosecond);
} // namespace

} // namespace tarnwick
