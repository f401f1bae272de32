/*
 * Measures what projectiles add to a frame, as the difference between frames with and without
 * them. Rain sets up robots that neither act nor die, so the scene stays the same throughout. The
 * benchmark first averages frames without projectiles, then tops up the number in flight before
 * each measured frame and subtracts that average. The order matters: a shot before the average is
 * taken would raise it and hide part of the cost.
 */
#include "benches/Figure.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/BulletProjectile.h"
#include "core/util/WorldQueries.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/SparringFloor.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Thirty invulnerable robots, with arrows and bullets raining through them from all sides.
class Rain
{
public:
    Rain()
    {
        Floor.Player->MakeImmuneToDamage();
        for (int i = 0; i < 30; ++i)
        {
            // Three rings of radius 8, 13 and 18: robot 4 has 4 % 3 = 1 and stands at 13.
            const float ring = 8.0f + 5.0f * static_cast<float>(i % 3);
            FirstPersonMover& robot = Floor.Spawn(
                EnemyType::Swordsman1, WorldQueries::GetDirectionFromYRotation(12.0f * static_cast<float>(i)) * ring);
            robot.DisableAI();
            robot.MakeImmuneToDamage();
        }
        Floor.RunFor(1);
    }

    SparringFloor Floor;

    int CountFlying() const
    {
        return static_cast<int>(std::ranges::count_if(Floor.World.All<Projectile>(),
                                                      [](const Projectile* one) { return one->IsFlying(); }));
    }
    // Does nothing for a count of zero or less. The alternation starts anew with each call, so a
    // count of 3 gives two arrows and one bullet.
    void Shoot(int count)
    {
        ProjectileManager& projectiles = *ProjectileManager::Instance();
        for (int i = 0; i < count; ++i)
        {
            const float yaw = Chance().Float(0, 360);
            const Vector3 way = WorldQueries::GetDirectionFromYRotation(yaw);
            // Starts 45 behind the centre, outside the widest ring, and flies back across the
            // middle.
            const Vector3 from = way * -45 + Vector3(0, Chance().Float(1, 4), 0);
            if (i % 2 == 0)
                projectiles.CreateInactiveArrow(false).StartFlying(from, way, false, nullptr, false, Time().ServerFrame,
                                                                   0);
            else
                projectiles.CreateVozadizaraBullet(from, way, nullptr, Floor.Player->Self());
        }
    }
};

double secondsOfAFrame(Rain& rain)
{
    const auto start = std::chrono::steady_clock::now();
    rain.Floor.Frames();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void TicksOfARain(benchmark::State& state)
{
    constexpr int projectiles = 200, framesToCompare = 240;
    Rain rain;
    double dry = 0;
    for (int i = 0; i < framesToCompare; ++i)
        dry += secondsOfAFrame(rain) / framesToCompare;
    int64_t flying = 0;
    for (auto _ : state)
    {
        // Only replaces what has landed: with 188 still flying, it shoots 12. This happens outside
        // the measured time.
        rain.Shoot(projectiles - rain.CountFlying());
        flying += rain.CountFlying();
        // A frame can be faster than the dry average, and the difference negative; such a frame
        // counts as a nanosecond.
        state.SetIterationTime(std::max(1e-9, secondsOfAFrame(rain) - dry));
    }
    state.counters["in the air"] = static_cast<double>(flying) / static_cast<double>(state.iterations());
    if (!rain.Floor.Errors.empty())
        state.SkipWithError(rain.Floor.Errors[0].c_str());
}
BENCHMARK(TicksOfARain)
    ->Name(FIGURE("what 200 arrows and bullets add to a tick among 30 robots | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
