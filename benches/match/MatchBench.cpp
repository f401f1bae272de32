#include "benches/Figure.h"
#include "tests/support/game/Brawl.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
void ServingAMatch(benchmark::State& state)
{
    constexpr int players = 15;
    constexpr double tick = 1.0 / 60;
    Brawl match(players);
    match.Network->Delay = 0.05;
    match.Fight(3); // until they have met
    const uint64_t sent = match.BytesSent();
    for (auto _ : state)
    {
        const double before = match.SecondsOfServer();
        match.Fight(tick);
        state.SetIterationTime(match.SecondsOfServer() - before);
    }
    state.SetLabel(std::to_string(static_cast<double>(match.BytesSent() - sent) / players /
                                  (static_cast<double>(state.iterations()) * tick)) +
                   " bytes a second to each");
}
BENCHMARK(ServingAMatch)
    ->Name(FIGURE("a server's tick in which 15 players fight | 2 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(900)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
