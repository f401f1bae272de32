#include "benches/Figure.h"
#include "tests/support/game/Brawl.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
constexpr int players = 15;

void letThemMeet(Brawl& match)
{
    match.Network->Delay = 0.05;
    match.Fight(3);
}

void ServingAMatch(benchmark::State& state)
{
    Brawl match(players);
    letThemMeet(match);
    for (auto _ : state)
    {
        const double before = match.SecondsOfServer();
        match.Fight(1.0 / 60);
        state.SetIterationTime(match.SecondsOfServer() - before);
    }
}
BENCHMARK(ServingAMatch)
    ->Name(FIGURE("a server's tick in which 15 players fight | 2 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(900)
    ->UseManualTime();

/// The average of several fights, because some need a quarter more than others. ./bench prints nanoseconds in the
/// budget's unit.
void DataOfAMatch(benchmark::State& state)
{
    constexpr double seconds = 5;
    uint64_t fights = 0;
    for (auto _ : state)
    {
        Brawl match(players, ++fights);
        letThemMeet(match);
        const uint64_t before = match.BytesSent();
        match.Fight(seconds);
        state.SetIterationTime(static_cast<double>(match.BytesSent() - before) / 1000 / players / seconds * 1e-9);
    }
}
BENCHMARK(DataOfAMatch)
    ->Name(FIGURE("the data that it sends to each of them in a second | 24 KB"))
    ->Iterations(4)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
