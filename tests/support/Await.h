#pragma once
#include <chrono>
#include <thread>

namespace tarnwick
{

/// Repeats `step` until the condition is true. Use it to wait for threads, other programs and connections. Returns
/// false after a minute, because on a busy machine everything takes long.
template <class Condition, class Step>
bool Await(const Condition& condition, const Step& step)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition())
    {
        if (std::chrono::steady_clock::now() > end)
            return false;
        step();
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    return true;
}

} // namespace tarnwick
