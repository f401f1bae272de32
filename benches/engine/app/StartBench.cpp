#include "benches/Figure.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>

namespace
{

/// Runs a new process from start to end. Most of the time goes into loading the libraries.
void startUp(benchmark::State& state)
{
    std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("empty_program");
    char* arguments[] = {program.data(), nullptr};
    for (auto _ : state)
    {
        pid_t child;
        int status = -1;
        if (posix_spawn(&child, program.c_str(), nullptr, nullptr, arguments, environ) == 0)
            waitpid(child, &status, 0);
        if (status != 0)
        {
            state.SkipWithError("the empty program has failed");
            break;
        }
    }
}
BENCHMARK(startUp)->Name(FIGURE("start-up of the empty program | 0.1 s"))->UseRealTime()->Iterations(20);

} // namespace
