#include "ai/AISwordsmanController.h"
#include "benches/Figure.h"
#include "core/util/WorldQueries.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/SparringFloor.h"

namespace tarnwick
{

namespace
{
/// Thirty enemies of all families around an invulnerable player. The game keeps running between the timed parts, so
/// they search, strike and make room as often as in a real fight.
void DecisionsOfThirty(benchmark::State& state)
{
    SparringFloor ring;
    ring.Player->MakeImmuneToDamage();
    const EnemyType kinds[] = {EnemyType::Swordsman2, EnemyType::Swordsman4, EnemyType::Hammer3,
                               EnemyType::Spear3,     EnemyType::KickBot2,   EnemyType::Sprinter1};
    std::vector<Ref<AIController>> controllers;
    for (int i = 0; i < 30; ++i)
    {
        const Vector3 place = WorldQueries::GetDirectionFromYRotation(12.0f * static_cast<float>(i)) * 25;
        FirstPersonMover& enemy = ring.Spawn(kinds[i % 6], place);
        enemy.MakeImmuneToDamage();
        controllers.emplace_back(enemy.GetAIController());
    }
    ring.RunFor(2);
    for (auto _ : state)
    {
        // The enemies now see the new tick for the first time, so timers that are due run inside the measured time.
        ring.Time.Now += ring.Time.Step;
        const auto start = std::chrono::steady_clock::now();
        for (AIController* ai : controllers)
            ai->OnPhysicsStep();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        ring.Time.Now -= ring.Time.Step;
        ring.Frames();
    }
}
BENCHMARK(DecisionsOfThirty)
    ->Name(FIGURE("the decisions of 30 enemies in a tick | 0.3 ms"))
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(600)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
