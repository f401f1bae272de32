#pragma once
#include <ctime>

namespace tarnwick
{

/// The processor time of this thread, in seconds. Other programs hardly affect it.
inline double SecondsOfThread()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

} // namespace tarnwick
