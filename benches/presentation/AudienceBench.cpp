#include "benches/Figure.h"
#include "engine/render/Renderer.h"
#include "presentation/audience/AudienceManager.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/Gameplay.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <new>

namespace
{
thread_local size_t allocations = 0;
} // namespace

// Counts all allocations of this program, because the audience must not allocate anything. Not inlined, since the
// compiler would otherwise warn about the call to free.
[[gnu::noinline]] void* operator new(size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size > 0 ? size : 1))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace tarnwick
{

namespace
{
/// Every spectator looks at the player or an enemy, or talks, and is passed to the renderer. Drawing is not included.
void FrameOfTheAudience(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    Gameplay game({}, {.Window = true, .Width = 320, .Height = 180});
    game.EachFrame = [&] { game.Get<Renderer>().SkipsFrames = true; };
    game.StartEndless();
    game.RideUp();
    game.Get<Renderer>().SkipsFrames = false;
    AudienceManager& audience = *AudienceManager::Instance();
    size_t robots = 0;
    for (const AudienceBotMatrixList& list : audience.MatrixLists())
        robots += list.StartMatricies().size();
    size_t allocated = 0;
    const auto secondsOfFrame = [&]
    {
        game.Frames();
        const size_t before = allocations;
        const auto start = std::chrono::steady_clock::now();
        audience.OnLateFrame();
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        allocated += allocations - before;
        return passed.count();
    };
    for (int i = 0; i < 3; ++i) // by then it has allocated everything it needs
        secondsOfFrame();
    allocated = 0;
    for (auto _ : state)
        state.SetIterationTime(secondsOfFrame());
    if (robots < 2800)
        state.SkipWithError("there are empty seats");
    else if (allocated > 0)
        state.SkipWithError("it allocates memory");
}
BENCHMARK(FrameOfTheAudience)
    ->Name(FIGURE("a frame of the audience of 2,900 | 0.5 ms"))
    ->Iterations(200)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
