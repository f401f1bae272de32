#pragma once
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace tarnwick
{

/// Times something that the game does at most once per frame, and pauses for a frame before each run. Use it for
/// writing files: without the pauses, a bench would measure how much the disk can take, not how long a frame is held
/// up. Needs UseManualTime.
template <class Work>
void TimeOnceAFrame(benchmark::State& state, Work work)
{
    using namespace std::chrono;
    for (auto _ : state)
    {
        std::this_thread::sleep_for(milliseconds(16));
        const auto start = steady_clock::now();
        work();
        state.SetIterationTime(duration<double>(steady_clock::now() - start).count());
    }
}

} // namespace tarnwick
