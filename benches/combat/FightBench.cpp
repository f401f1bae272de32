/*
 * Measures what fighting robots cost: thirty in a bare arena, without and with a window, and ten
 * in an endless-mode arena at two quality levels. Battle refills the slots of dead fighters before
 * each measured step, so the load does not fade as robots fall. The show spawns its ten only once,
 * prepares them with drawing switched off, and then measures a fixed number of frames. Benchmarks
 * that need a window end with an error where no virtual screen can start.
 */
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "benches/Figure.h"
#include "core/settings/BrassmothQualityLevels.h"
#include "core/util/WorldQueries.h"
#include "engine/render/Renderer.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/SparringFloor.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Thirty robots of all families in two teams, watched by an invulnerable player. Dead robots are replaced, and their
/// remains stay on the floor.
class Battle
{
public:
    explicit Battle(EngineOptions options = {}) : Arena(options)
    {
        Arena.Player->MakeImmuneToDamage();
        Reinforce();
        Arena.RunFor(2);
    }

    SparringFloor Arena;
    int Deaths = 0;

    void Reinforce()
    {
        const EnemyType kinds[] = {EnemyType::Swordsman2, EnemyType::Swordsman4, EnemyType::Hammer2, EnemyType::Spear3,
                                   EnemyType::KickBot2};
        for (int i = 0; i < static_cast<int>(_fighters.size()); ++i)
        {
            Ref<FirstPersonMover>& fighter = _fighters[static_cast<size_t>(i)];
            if (fighter && fighter->IsAlive())
                continue;
            // Adds 0 while the slots are filled for the first time, and 1 for each fighter
            // replaced after that.
            Deaths += _hasBegun;
            // Thirty steps of 12 degrees close a circle of radius 22 around (0, 0, 32), so nobody
            // starts nearer than 10 to the origin.
            const Vector3 out = WorldQueries::GetDirectionFromYRotation(12.0f * static_cast<float>(i));
            fighter = Arena.Spawn(kinds[i % 5], Vector3(0, 0, 32) + out * 22);
            // Five kinds against two teams: slots 0 and 5 hold the same kind on opposite sides, so
            // neither team has a kind to itself.
            fighter->IsPlayerTeam = i % 2 == 0;
        }
        _hasBegun = true;
    }

    void Run(benchmark::State& state)
    {
        for (auto _ : state)
        {
            // Inside the measured loop, so the cost of spawning replacements counts too.
            Reinforce();
            Arena.Frames();
        }
        state.counters["deaths"] = Deaths;
        // Without a death the figure would describe robots that merely stand around, so that is a
        // failure, as is any error of the arena.
        if (Deaths == 0 || !Arena.Errors.empty())
            state.SkipWithError(Arena.Errors.empty() ? "no robot has fought" : Arena.Errors[0].c_str());
    }

private:
    std::array<Ref<FirstPersonMover>, 30> _fighters;
    bool _hasBegun = false;
};

void TicksOfABattle(benchmark::State& state) { Battle().Run(state); }
BENCHMARK(TicksOfABattle)
    ->Name(FIGURE("a tick of 30 robots that fight one another | 2.5 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

void FramesOfABattle(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    Battle({.Window = true, .Width = 1280, .Height = 720}).Run(state);
}
BENCHMARK(FramesOfABattle)
    ->Name(FIGURE("a frame of that fight, 1280 × 720 | 33 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();

/// The same fight in an arena of endless mode, with audience, screens and city, as the player sees it.
void framesOfTheShow(benchmark::State& state, int quality)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    Gameplay game({}, {.Window = true, .Width = 1280, .Height = 720});
    // Two seconds of fighting and the ride are only preparation; drawing them would just make the
    // benchmark slower to start.
    game.EachFrame = [&] { game.Get<Renderer>().SkipsFrames = true; };
    UseLevelList({"Crucible|Bronze|endless/Crucible||||LevelEditor"});
    game.StartEndless();
    game.RideUp();
    CharacterTracker::Instance()->GetPlayerRobot()->MakeImmuneToDamage();
    for (int i = 0; i < 10; ++i)
    {
        const EnemyType kinds[] = {EnemyType::Swordsman2, EnemyType::Hammer2, EnemyType::Spear3};
        const Vector3 place = WorldQueries::GetDirectionFromYRotation(36.0f * static_cast<float>(i)) * 20;
        const Found<Object> fighter(EnemyFactory::Instance()->SpawnEnemy(kinds[i % 3], place, {}));
        fighter->Find<FirstPersonMover>()->IsPlayerTeam = i % 2 == 0;
    }
    game.RunFor(2);
    game.Get<Renderer>().SkipsFrames = false;
    game.Get<Renderer>().SetQuality(quality);
    // Has to go before the next frame: it would set SkipsFrames again, and the measured frames
    // would draw nothing.
    game.EachFrame = {};
    game.Frames(20); // the first frames compile the shaders, which takes a second
    for (auto _ : state)
        game.Frames();
    // Of the last frame only, not an average.
    state.counters["triangles"] = game.Get<Renderer>().LastFrame().Triangles;
}

void FramesOfTheShow(benchmark::State& state) { framesOfTheShow(state, BrassmothQualityLevels::Good); }
BENCHMARK(FramesOfTheShow)
    ->Name(FIGURE("a frame of ten that fight in the arena with its whole show, 1280 × 720 | 16.7 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();

void FastFramesOfTheShow(benchmark::State& state) { framesOfTheShow(state, BrassmothQualityLevels::Fast); }
BENCHMARK(FastFramesOfTheShow)
    ->Name(FIGURE("the same in the lowest quality | 8 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(240)
    ->UseRealTime();
} // namespace

} // namespace tarnwick
