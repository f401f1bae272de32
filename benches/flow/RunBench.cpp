/*
 * Measures whole stretches of the game as a player meets them: waiting times, longest frames and
 * the peak of memory. The benchmarks play inside the loop and hand over their own number with
 * SetIterationTime, so setting up a game does not count by itself. Waits are played in real time
 * by secondsUntil, longest frames are taken from the thread's time or from a Pilot, and memory
 * comes from peakMemory. Those that open a window first ask for a virtual screen, and those that
 * fly a Pilot stop at its first error.
 */
#include "ai/CharacterTracker.h"
#include "benches/Figure.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/base/ThreadTime.h"
#include "engine/render/Renderer.h"
#include "flow/GameFlowManager.h"
#include "game/Game.h"
#include "level/document/LevelEditorDataManager.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/FullEditor.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/pilot/PilotEditor.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "tests/support/game/pilot/PilotStory.h"
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <thread>

namespace tarnwick
{

namespace
{
const EngineOptions inAWindow{.Window = true, .Width = 1280, .Height = 720};

/// Plays in real time until the condition is met, and returns the seconds that a player would have waited. TestApp's
/// fixed frames would not do, because the game then loads a fixed amount per frame.
double secondsUntil(TestApp& app, const std::function<bool()>& condition)
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::microseconds frame(16667);
    app.Time.FixedFrame = 0;
    const Clock::time_point start = Clock::now();
    Clock::time_point last = start;
    while (!condition())
    {
        // Waits until one frame after the last one began. If that moment has already passed, the
        // call returns at once, so a slow frame is followed by the next without a pause.
        std::this_thread::sleep_until(last + frame);
        // Takes the old time and stores the new one in a single step. The game is given the real
        // length, so after a frame of 40 ms the next one gets 0.04 and not 1/60.
        const Clock::time_point before = std::exchange(last, Clock::now());
        app.Frame(std::chrono::duration<double>(last - before).count());
    }
    return std::chrono::duration<double>(Clock::now() - start).count();
}

/// Measures the time until the level behind the menu has been drawn. Nothing of the scene has been loaded before.
void ToTheTitleScreen(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    for (auto _ : state)
    {
        TestApp app(inAWindow);
        AddGame(app);
        app.World.LoadScene("Logo");
        app.Frames(2);
        app.World.LoadScene("Gameplay");
        int drawn = 0;
        state.SetIterationTime(secondsUntil(app,
                                            [&]
                                            {
                                                const GameFlowManager* game = GameFlowManager::Instance();
                                                // The counter rises only when the title screen is
                                                // already there, because && stops at the first
                                                // false. The seventh such check ends the wait, so
                                                // six frames have run since the title screen was
                                                // first seen.
                                                return game && game->IsOnTitleScreen() && ++drawn > 6;
                                            }));
    }
}
BENCHMARK(ToTheTitleScreen)
    ->Name(FIGURE("from the logo's end to the title screen | 1 s"))
    ->Iterations(3)
    ->UseManualTime();

void ToTheConstruction(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    for (auto _ : state)
    {
        Gameplay game({}, inAWindow);
        game.RunFor(0.3);
        GameFlowManager::Instance()->StartEndlessModeGame();
        state.SetIterationTime(secondsUntil(game, [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); }));
    }
}
BENCHMARK(ToTheConstruction)
    ->Name(FIGURE("from a mode's card to the construction | 1 s"))
    ->Iterations(3)
    ->UseManualTime();

/// The most time that the game's main thread spends on one frame, including those that build levels.
void LongestFrameOfARun(benchmark::State& state)
{
    constexpr int levels = 6;
    for (auto _ : state)
    {
        Gameplay game;
        double longest = 0, last = SecondsOfThread();
        // Called once per frame, it takes the time since the call before: from 2.000 to 2.012
        // gives 0.012. As last is set before StartEndless, the work of starting falls into the
        // first span.
        game.EachFrame = [&]
        {
            const double now = SecondsOfThread();
            longest = std::max(longest, now - std::exchange(last, now));
        };
        game.StartEndless();
        for (int level = 0; level < levels; ++level)
            game.PlayLevel();
        state.SetIterationTime(longest);
    }
}
BENCHMARK(LongestFrameOfARun)
    ->Name(FIGURE("the longest frame of six levels of endless mode, without a screen | 16.7 ms"))
    ->Iterations(1)
    ->UseManualTime();

/// The same for the start of the chapters with the largest levels, from the title screen on.
void LongestFrameOfChapters(benchmark::State& state)
{
    for (auto _ : state)
    {
        double longest = 0;
        // Each chapter gets an app of its own, so none profits from what the app before it had
        // loaded. The longest frame of all three is reported.
        for (const char* chapter : {"3", "4", "5"})
        {
            TestApp app;
            Pilot pilot(app, {.Which = chapter});
            AddGame(app);
            // The story has to be saved before the scene is loaded and the pilot starts a chapter
            // from it.
            SaveStoryToGoOnWith(app, pilot.Orders);
            app.World.LoadScene("Gameplay");
            pilot.Fly(
                [](Pilot& each)
                {
                    StartChapter(each);
                    each.WaitFor("the level", [] { return !GameFlowManager::Instance()->IsAsyncLoadingInProgress(); });
                    // Flies on after loading has ended, so that the first frames of the level
                    // itself can count as the longest too.
                    each.Wait(2);
                });
            // A flight with errors may have ended early and would give too good a figure. After
            // SkipWithError the function must leave the loop, which this return does.
            if (!pilot.Errors.empty())
                return state.SkipWithError(pilot.Errors[0].c_str());
            longest = std::max(longest, pilot.SecondsOfLongestFrame());
        }
        state.SetIterationTime(longest);
    }
}
BENCHMARK(LongestFrameOfChapters)
    ->Name(FIGURE("the longest frame while chapters 3 to 5 start, without a screen | 16.7 ms"))
    ->Iterations(1)
    ->UseManualTime();

/// The same for the first opening of each menu, and for the editor with its playtest.
void LongestFrameOf(benchmark::State& state, void (*mode)(Pilot&))
{
    for (auto _ : state)
    {
        TestApp app;
        Pilot pilot(app, {.Unhurt = true});
        AddGame(app);
        SaveFinishedStory(app);
        app.World.LoadScene("Gameplay");
        pilot.Fly(mode);
        if (!pilot.Errors.empty())
            return state.SkipWithError(pilot.Errors[0].c_str());
        state.SetIterationTime(pilot.SecondsOfLongestFrame());
    }
}
// The captured function arrives as the parameter mode, so menus and editor share one body and
// differ only in what the pilot flies.
BENCHMARK_CAPTURE(LongestFrameOf, menus, FlyMenus)
    ->Name(FIGURE("the longest frame while all menus are opened, without a screen | 16.7 ms"))
    ->Iterations(1)
    ->UseManualTime();
BENCHMARK_CAPTURE(LongestFrameOf, editor, FlyEditor)
    ->Name(FIGURE("the longest frame of the editor and a playtest, without a screen | 16.7 ms"))
    ->Iterations(1)
    ->UseManualTime();

/// The most memory that the process has used, including the software rasteriser's. ./bench prints nanoseconds in the
/// budget's unit.
double peakMemory()
{
    // Linux gives ru_maxrss in kilobytes. 409,600 KB become 400 MB and then 400e-9 seconds, which
    // prints as 400 ns. The mark belongs to the whole process and does not fall, so whatever ran
    // earlier in the same process counts as well.
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024 * 1e-9;
}

void MemoryOfARun(benchmark::State& state)
{
    constexpr int levels = 12;
    if (!HasVirtualScreen())
        return state.SkipWithError("cannot start a virtual screen");
    for (auto _ : state)
    {
        Gameplay game({}, inAWindow);
        int frames = 0;
        // Only every 60th frame is drawn, which keeps twelve levels short while the renderer's
        // memory still enters the peak.
        game.EachFrame = [&] { game.Get<Renderer>().SkipsFrames = ++frames % 60 != 0; };
        game.StartEndless();
        for (int level = 0; level < levels; ++level)
            game.PlayLevel();
        state.SetIterationTime(peakMemory());
    }
}
BENCHMARK(MemoryOfARun)
    ->Name(FIGURE("memory over twelve levels of endless mode | 400 MB"))
    ->Iterations(1)
    ->UseManualTime();

/// The chapter that needs the most.
void MemoryOfTheLastChapter(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
    for (auto _ : state)
    {
        TestApp app(inAWindow);
        // The same orders go to the pilot and to the saved story, so that both speak of the same
        // chapter.
        const PilotOrders orders{.Which = "5", .Unhurt = true, .OnlyDraws = true};
        Pilot pilot(app, orders);
        AddGame(app);
        SaveStoryToGoOnWith(app, orders);
        app.World.LoadScene("Gameplay");
        pilot.Fly(FlyStory);
        if (!pilot.Errors.empty())
            return state.SkipWithError(pilot.Errors[0].c_str());
        state.SetIterationTime(peakMemory());
    }
}
BENCHMARK(MemoryOfTheLastChapter)
    ->Name(FIGURE("memory over the last chapter of the story | 400 MB"))
    ->Iterations(1)
    ->UseManualTime();

void leaveForTitleScreen(TestApp& app)
{
    // Holds the manager of the scene that is being left. The wait below asks for the title screen
    // only once that object is gone, so the answer comes from its successor, and Instance() is not
    // used before then.
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    app.RunUntil([&] { return !before && GameFlowManager::Instance()->IsOnTitleScreen(); });
    app.RunFor(1);
}

/// No mode may keep the memory of those before it.
void MemoryOfModesInTurn(benchmark::State& state)
{
    if (!HasVirtualScreen())
        return state.SkipWithError("no virtual screen can be started here");
    for (auto _ : state)
    {
        TestApp app(inAWindow);
        AddGame(app);
        const PilotOrders battle{.Which = "5", .Levels = 1, .Unhurt = true, .OnlyDraws = true};
        SaveStoryToGoOnWith(app, battle);
        app.World.LoadScene("Gameplay");
        const PilotOrders run{.Levels = 2, .Unhurt = true, .OnlyDraws = true};
        // The story comes first and endless mode second, in one app. The run names no chapter, and
        // its empty Which is what selects FlyEndless below.
        for (const PilotOrders& orders : {battle, run})
        {
            Pilot pilot(app, orders);
            pilot.Fly(orders.Which.empty() ? FlyEndless : FlyStory);
            if (!pilot.Errors.empty())
                return state.SkipWithError(pilot.Errors[0].c_str());
            // Makes the renderer draw each frame again, whatever the flight has left set, before
            // the title screen comes up.
            app.Get<Renderer>().SkipsFrames = false;
            leaveForTitleScreen(app);
        }
        OpenFullEditor(app, LevelEditorLevelData::MostObjects, 100, 8);
        LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
        // The level has to be saved before it can be loaded from its path. Loading it again brings
        // the reading of a large level, and the replacing of the one that is open, into the peak.
        levels.SaveLevel();
        app.RunFor(1);
        levels.LoadOrCreateAndLoadLevel(levels.GetCurrentlyEditedLevelPath());
        app.RunFor(1);
        // One number stands for all modes. Memory that an earlier mode still held would add to the
        // need of a later one and raise the peak.
        state.SetIterationTime(peakMemory());
    }
}
BENCHMARK(MemoryOfModesInTurn)
    ->Name(FIGURE("memory over story, endless mode and an editor with 10,000 objects in turn | 400 MB"))
    ->Iterations(1)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
