/*
 * Times physics on scenes with hundreds of colliders. Four benchmarks build a scene, run some
 * frames and then call step(), which drives the solver and the reports directly, so that the rest
 * of a frame is not timed. The other two time the building of a hull, and the moves and casts of
 * character capsules. Random shapes and pushes come from the app's Chance.
 */
#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
Object& box(App& app, const Vector3& at, const Vector3& size)
{
    Object& box = app.World.Create("Box");
    box.SetPosition(at);
    box.Add<BoxCollider>().SetSize(size);
    return box;
}

// Gives a trigger someone to report to. Enter and stay count alike, so a contact that lasts keeps
// adding to Heard for as long as it is reported.
class Ears : public Component
{
public:
    int Heard = 0;
    void OnTriggerEnter(Collider&) override { ++Heard; }
    void OnTriggerStay(Collider&) override { ++Heard; }
};

// Does by hand what surrounds a physics tick: a new tick number, and InStep set for as long as
// solving and reporting run. Callbacks made from OnReport therefore still see InStep as true.
void step(Physics& physics, App& app)
{
    app.Time.InStep = true;
    ++app.Time.TickCount;
    physics.OnSolve();
    physics.OnReport();
    app.Time.InStep = false;
}
} // namespace

static void MovingBoxes(benchmark::State& state)
{
    TestApp app;
    box(app, {0, -0.5f, 0}, {200, 1, 200});
    std::vector<RigidBody*> all;
    // The boxes have a side of 1 and stand 1.3 apart, so they do not overlap at the start. The
    // lowest ones begin 0.1 above the floor, whose top is at 0. Box 24 starts at X 1.3, Y 0.6 and
    // Z 1.3.
    for (int i = 0; i < 500; ++i)
        all.push_back(&box(app, {(i % 23) * 1.3f, 0.6f + (i % 3) * 1.1f, (i / 23) * 1.3f}, {1, 1, 1}).Add<RigidBody>());
    app.Frames(60);
    Physics& physics = app.Get<Physics>();
    for (auto _ : state)
    {
        state.PauseTiming();
        // A box slower than 1 along the floor gets a new push of up to 3 on each axis. The timer
        // is paused, as the pushes are not part of a step.
        for (RigidBody* one : all) // keeps them from coming to rest
            if (one->Velocity().Flat().Length() < 1)
                one->AddVelocity(Vector3(app.Chance.Float(-3, 3), 0, app.Chance.Float(-3, 3)));
        state.ResumeTiming();
        step(physics, app);
    }
}
BENCHMARK(MovingBoxes)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600)
    ->Name(FIGURE("a step of 500 moving boxes on a floor | 4 ms"));

static void RestingPieces(benchmark::State& state)
{
    TestApp app;
    box(app, {0, -0.5f, 0}, {200, 1, 200});
    std::vector<RigidBody*> all;
    for (int i = 0; i < 500; ++i) // chips and limbs, in heaps
    {
        Object& piece = app.World.Create("Piece");
        // Makes 100 heaps of five pieces, 6 apart, since the whole number i / 100 is the layer.
        // Piece 237 starts near X 42, at height 2.5 and Z 18.
        piece.SetPose({(i % 10) * 6.0f + app.Chance.Float(-1, 1), 0.5f + (i / 100), (i / 10 % 10) * 6.0f},
                      Quaternion::FromEuler({app.Chance.Float(0, 360), app.Chance.Float(0, 360), 0}));
        const Vector3 half = Vector3(app.Chance.Float(1, 4), app.Chance.Float(1, 4), app.Chance.Float(1, 8)) * 0.1f;
        std::vector<Vector3> hull;
        for (int corner = 0; corner < 24; ++corner)
            hull.push_back(Scale(half, {app.Chance.Float(-1, 1), app.Chance.Float(-1, 1), app.Chance.Float(-1, 1)}));
        piece.Add<MeshCollider>().SetHull(hull);
        all.push_back(&piece.Add<RigidBody>());
    }
    // The pieces have to fall and come to rest before the timing starts, because the figure is
    // about sleeping bodies.
    app.Frames(600);
    const auto awake = std::ranges::count_if(all, [](const RigidBody* one) { return !one->IsAsleep(); });
    for (auto* one : all)
        if (!one->IsAsleep())
            fprintf(stderr, "v %.3f w %.3f pos %.2f %.2f %.2f size %.2f %.2f %.2f\n", one->Velocity().Length(),
                    one->AngularVelocity().Length(), one->Position().X, one->Position().Y, one->Position().Z,
                    one->Find<Collider>()->Box().Size().X, one->Find<Collider>()->Box().Size().Y,
                    one->Find<Collider>()->Box().Size().Z);
    // Even one piece that is awake would change what is measured, so the benchmark gives up. The
    // lines printed above tell which pieces still move, how fast and of what size.
    if (awake > 0)
        return state.SkipWithError((std::to_string(awake) + " pieces do not come to rest").c_str());
    for (auto _ : state)
        step(app.Get<Physics>(), app);
}
BENCHMARK(RestingPieces)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600)
    ->Name(FIGURE("a step of 500 pieces at rest on a floor | 0.3 ms"));

static void Volumes(benchmark::State& state)
{
    TestApp app;
    std::vector<Object*> volumes;
    std::vector<Vector3> hull;
    // The 24 points lie on a ball of radius 0.6, and every part gets the same hull.
    for (int i = 0; i < 24; ++i)
        hull.push_back(Vector3(app.Chance.Float(-1, 1), app.Chance.Float(-1, 1), app.Chance.Float(-1, 1)).Unit() *
                       0.6f);
    for (int i = 0; i < 600; ++i)
    {
        // A grid of 25 by 24 places, 1.5 apart, is shared out by i % 3: 200 triggers, 200 hulls
        // and 200 boxes. A trigger is 2 long and so reaches past its own place to its neighbours.
        Vector3 at((i % 25) * 1.5f, 0, (i / 25) * 1.5f);
        if (i % 3 == 0)
        {
            Object& volume = box(app, at + Vector3(0, 0.4f, 0), {0.6f, 0.6f, 2});
            volume.Find<Collider>()->SetTrigger(true);
            volume.Add<Ears>();
            volumes.push_back(&volume);
        }
        else if (i % 3 == 1)
        {
            Object& part = app.World.Create("Part");
            part.SetPosition(at);
            part.Add<MeshCollider>().SetHull(hull);
        }
        else
            box(app, at, {1, 1, 1});
    }
    app.Frames(5);
    Physics& physics = app.Get<Physics>();
    int count = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        ++count;
        // Each volume goes forth for about 30 steps and back for 30, so it stays among its
        // neighbours however long the loop runs. It also turns by 3 degrees a step.
        for (Object* volume : volumes)
            volume->SetPose(volume->Position() + Vector3(count % 60 < 30 ? 0.05f : -0.05f, 0, 0),
                            Quaternion::FromEuler({0, count * 3.0f, 0}));
        state.ResumeTiming();
        step(physics, app);
    }
    int heard = 0;
    for (Object* volume : volumes)
        heard += volume->Find<Ears>()->Heard;
    // The calls per step, summed over all volumes. It shows whether the triggers met anything at
    // all; calls from the frames before the loop are in the sum too.
    state.counters["meetings"] = heard / double(count);
}
BENCHMARK(Volumes)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600)
    ->Name(FIGURE("a step of 200 moving volumes among 600 colliders | 1 ms"));

static void RobotParts(benchmark::State& state)
{
    TestApp app;
    app.Layers.SetMeet(8, 8, false); // parts do not collide with each other
    box(app, {0, -0.5f, 0}, {200, 1, 200});
    std::vector<Vector3> hull;
    for (int i = 0; i < 60; ++i)
        hull.push_back(Vector3(app.Chance.Float(-1, 1), app.Chance.Float(-1, 1), app.Chance.Float(-1, 1)).Unit() *
                       0.3f);
    std::vector<Object*> robots;
    for (int i = 0; i < 30; ++i)
    {
        Object& robot = app.World.Create("Robot");
        robot.SetPosition({(i % 6) * 1.5f, 0, (i / 6) * 1.5f});
        // The robot carries the one body for all its parts, and as it is kinematic its pose is set
        // by the loop and not by the solver.
        robot.Add<RigidBody>().SetKinematic(true);
        for (int part = 0; part < 15; ++part)
        {
            Object& limb = app.World.Create("Part", &robot);
            // Three parts side by side and five rows high: part 7 lies at 0.4, 0.8.
            limb.SetLocalPosition({part % 3 * 0.4f, part / 3 * 0.4f, 0});
            limb.SetLayer(8);
            MeshCollider& collider = limb.Add<MeshCollider>();
            collider.SetHull(hull);
            collider.SetTrigger(true);
        }
        Object& blade = box(app, {}, {0.1f, 0.1f, 2});
        // The blade was made at the origin, and keeping its local pose puts it at the robot's own
        // origin instead of the world's.
        blade.SetParent(&robot, Keep::LocalPose);
        blade.Find<Collider>()->SetTrigger(true);
        blade.Add<Ears>();
        robots.push_back(&robot);
    }
    Physics& physics = app.Get<Physics>();
    app.Frames(2);
    int count = 0;
    for (auto _ : state)
    {
        ++count;
        // Unlike in Volumes the timer runs on here, so posing the 450 parts and 30 blades is part
        // of the figure.
        for (Object* robot : robots)
            for (Object* part : robot->Children())
                part->SetLocalEuler({count * 2.0f, 0, 0});
        for (Object* robot : robots)
            robot->SetEuler({0, count * 3.0f, 0});
        step(physics, app);
    }
}
BENCHMARK(RobotParts)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("a step of 30 robots of 15 moving hulls and a blade | 1 ms"));

static void RebuildHull(benchmark::State& state)
{
    TestApp app;
    std::vector<Vector3> corners; // positions of the surface voxels of a ball
    for (int x = -8; x <= 8; ++x)
        for (int y = -8; y <= 8; ++y)
            for (int z = -8; z <= 8; ++z)
                if (int square = x * x + y * y + z * z; square <= 64 && square > 49)
                    corners.push_back(Vector3(x, y, z) * 0.05f);
    MeshCollider& chunk = app.World.Create("Chunk").Add<MeshCollider>();
    for (auto _ : state)
        chunk.SetHull(corners);
    state.counters["points"] = static_cast<double>(corners.size());
}
BENCHMARK(RebuildHull)
    ->Unit(benchmark::kMicrosecond)
    ->Name(FIGURE("a hull around the surface of a full chunk | 250 us"));

static void Capsules(benchmark::State& state)
{
    TestApp app;
    // Blocks 4 wide stand 4 apart, so they form a closed floor with its top at 0, made of many
    // colliders with seams between them.
    for (int i = 0; i < 900; ++i)
        box(app, {(i % 30) * 4.0f, -1, (i / 30) * 4.0f}, {4, 2, 4});
    for (int i = 0; i < 60; ++i)
        box(app, {(i % 8) * 16.0f, 2, (i / 8) * 16.0f}, {2, 4, 6});
    std::vector<CharacterCapsule*> all;
    for (int i = 0; i < 30; ++i)
    {
        Object& robot = app.World.Create("Robot");
        robot.SetPosition({10 + (i % 6) * 16.0f, 2.3f, 10 + (i / 6) * 16.0f});
        robot.Add<RigidBody>().SetKinematic(true);
        all.push_back(&robot.Add<CharacterCapsule>());
        for (int part = 0; part < 15; ++part)
            app.World.Create("Part", &robot).Add<BoxCollider>().SetTrigger(true);
    }
    Physics& physics = app.Get<Physics>();
    app.Frames(2);
    int count = 0;
    for (auto _ : state)
    {
        ++count;
        for (size_t i = 0; i < all.size(); ++i)
        {
            // Whole-number division keeps a heading for 60 rounds before it turns by 1.3 radians,
            // and i gives each robot its own. Robot 3 heads for (1 + 3) * 1.3 = 5.2 in rounds 60
            // to 119.
            float angle = (count / 60 + static_cast<int>(i)) * 1.3f;
            // The small step down presses the capsule to the ground while it moves sideways.
            all[i]->Move({std::sin(angle) * 0.2f, -0.1f, std::cos(angle) * 0.2f});
            benchmark::DoNotOptimize(physics.First(Cast::Along(all[i]->Position(), -Vector3::Up(), 5).Ball(0.9f)));
        }
    }
}
BENCHMARK(Capsules)->Unit(benchmark::kMillisecond)->Name(FIGURE("30 robots move and probe the ground | 0.5 ms"));

} // namespace tarnwick
