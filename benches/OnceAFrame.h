#pragma once
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace tarnwick
{

/// Times something that the game does once a frame at the most, with a frame's rest before each time. For writing
/// files: without rests a bench would tell how much the disk takes in, not how long a frame is held up. Needs
/// UseManualTime.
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
