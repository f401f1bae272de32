#include "benches/Figure.h"
#include "tests/support/game/Brawl.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
constexpr int players = 15;

/// Measures the server's time for a match. Each iteration plays for this many seconds.
void ServingAMatch(benchmark::State& state, double seconds)
{
    Brawl match(players);
    match.Network->Delay = 0.05;
    match.Fight(3); // until the players have met
    const uint64_t sent = match.BytesSent();
    for (auto _ : state)
    {
        const double before = match.SecondsOfServer();
        match.Fight(seconds);
        state.SetIterationTime(match.SecondsOfServer() - before);
    }
    state.SetLabel(std::to_string(static_cast<double>(match.BytesSent() - sent) / players /
                                  (static_cast<double>(state.iterations()) * seconds)) +
                   " bytes a second to each");
}
BENCHMARK_CAPTURE(ServingAMatch, Tick, 1.0 / 60)
    ->Name(FIGURE("a server's tick in which 15 players fight | 2 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(900)
    ->UseManualTime();
BENCHMARK_CAPTURE(ServingAMatch, Second, 1.0)
    ->Name(FIGURE("a server's processor time in a second of that fight | 150 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(15)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
