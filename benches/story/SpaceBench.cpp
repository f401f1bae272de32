/*
 * Times one tick of a space battle whose load is topped up before each tick. The constructor puts
 * eleven ships around the player and lets them fight for a while. Run then refills the missiles
 * and shots with the clock stopped, and lets it run again for the tick. The ships take turns at
 * firing what is added. What is in flight is read from the pools of the two managers, so no tally
 * is kept here.
 */
#include "benches/Figure.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/BulletProjectile.h"
#include "core/util/WorldQueries.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "tests/support/game/SpaceYard.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Twelve ships of all kinds in two teams, with at least 300 shots and missiles in the air at any time.
class SpaceBattle
{
public:
    SpaceBattle()
    {
        // Neither the player nor the ships may die, or the load would shrink while it is measured.
        Space.Player->MakeImmuneToDamage();
        const EnemyType kinds[] = {EnemyType::BattleCruiser,           EnemyType::BattleCruiserGatling,
                                   EnemyType::BattleCruiserSniper,     EnemyType::BattleCruiserRam,
                                   EnemyType::RobotFighterShipGatling, EnemyType::RobotFighterShipLaser,
                                   EnemyType::BattleCruiserMissiles,   EnemyType::AntiMissileEscortShip};
        for (int i = 0; i < 11; ++i)
        {
            const Vector3 out = WorldQueries::GetDirectionFromYRotation(33.0f * static_cast<float>(i));
            // Ship 8, for example, is a BattleCruiser again (8 % 8 = 0), stands at 264 degrees and
            // 80 units up (8 % 3 = 2), and is on the player's team.
            _ships.emplace_back(Space.Spawn(kinds[i % 8], out * 260 + Vector3(0, i % 3 * 40.0f, 0), true));
            _ships.back()->IsPlayerTeam = i % 2 == 0;
            _ships.back()->MakeImmuneToDamage();
        }
        Space.RunFor(2);
    }

    void Run(benchmark::State& state)
    {
        // Starts well above the 430 that fill() aims at, so that the ticks themselves set the
        // minimum.
        size_t least = 1000;
        for (auto _ : state)
        {
            state.PauseTiming();
            fill();
            state.ResumeTiming();
            Space.Frames();
            least = std::min(least, count());
        }
        state.counters["in flight"] = static_cast<double>(least);
        if (!Space.Errors.empty())
            state.SkipWithError(Space.Errors[0].c_str());
    }

    SpaceYard Space;

private:
    static size_t missiles()
    {
        return SpaceCombatManager::Instance()->BattleCruiserMissilePool.GetAllActiveObjects().size();
    }
    static size_t count()
    {
        const ProjectileManager& guns = *ProjectileManager::Instance();
        return static_cast<size_t>(guns.BattlecruiserGatlingGunProjectilePool.GetNumActiveObjects() +
                                   guns.AntiMissileProjectilePool.GetNumActiveObjects()) +
               missiles();
    }
    void fill()
    {
        // Missiles come first because count() includes them: with 20 in the air, the loop below
        // adds at most 410 shots.
        while (missiles() < 20)
        {
            BattleCruiserController& ship = next();
            SpaceCombatManager::Instance()->SpawnMissile(ship, ship.Self()).LaunchMissile();
        }
        while (count() < 430) // some end in this tick
        {
            BattleCruiserController& ship = next();
            ProjectileManager::Instance()->CreateBattleCruiserGatlingGunProjectile(
                ship.Position() + ship.Forward() * 30, ship.Forward(), ship);
        }
    }
    // Goes on where the last call stopped, also from one tick to the next. There must be at least
    // one ship, or the remainder would divide by zero.
    BattleCruiserController& next() { return *_ships[_turn++ % _ships.size()]; }

    std::vector<Ref<BattleCruiserController>> _ships;
    size_t _turn = 0;
};

void TicksInSpace(benchmark::State& state) { SpaceBattle().Run(state); }
BENCHMARK(TicksInSpace)
    ->Name(FIGURE("a tick of 12 ships that fight, with 300 shots and missiles | 3 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);
} // namespace

} // namespace tarnwick
