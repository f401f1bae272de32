#include "benches/Figure.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "tests/support/game/DuelGround.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// A hundred hazards of all kinds that move, burn and pulse.
void TicksOfHazards(benchmark::State& state)
{
    DuelGround ground;
    const char* const kinds[] = {"SawBlade", "SpikeTrap", "FireJet",  "Lava",      "FireArea",
                                 "JumpPad",  "Magnet",    "Conveyor", "LaserZone", "MindSpaceSawBlade"};
    for (int i = 0; i < 100; ++i)
        ground.World.Instantiate(*ground.Resources.Template(std::string("LevelObjects/Hazards/") + kinds[i % 10]),
                                 Vector3(static_cast<float>(i % 10) * 16, 0, static_cast<float>(i / 10) * 16));
    ground.Frames(2);
    DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    ground.RunFor(1);
    for (auto _ : state)
        ground.Frames();
    // entities: two kinds of saws, spikes and magnets, ten of each
    if (TheSession().Entities().size() != 40 || !ground.Errors.empty())
        state.SkipWithError(ground.Errors.empty() ? "hazards are missing" : ground.Errors[0].c_str());
}
BENCHMARK(TicksOfHazards)
    ->Name(FIGURE("a tick of 100 hazards | 0.5 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1200);
} // namespace

} // namespace tarnwick
