#pragma once

namespace tarnwick
{

bool RunApart(const char* file);

} // namespace tarnwick

#define TARNWICK_APART_FLAG(number) TARNWICK_APART_NAME(number)
#define TARNWICK_APART_NAME(number) runsApart##number

/// The tests of a file run one after the other in one process. With this line, each of them gets its own process. Use
/// it for tests that change something global to the process, such as the environment or a library's settings, and for
/// slow tests, which then run in parallel.
#define EACH_TEST_RUNS_APART static const bool TARNWICK_APART_FLAG(__COUNTER__) = ::tarnwick::RunApart(__FILE__)
