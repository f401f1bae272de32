/*
 * Measures the level editor at work on a large level: idle, selecting, duplicating, dragging and
 * saving. Each benchmark opens its own LargeLevel and acts on the same 200 objects from it through
 * the editor's managers or through simulated input. Duplicating and dragging also check their
 * outcome, so that a command which had no effect is reported as an error and not as a fast result.
 */
#include "benches/Figure.h"
#include "benches/OnceAFrame.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/base/ThreadTime.h"
#include "engine/render/Camera.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/support/game/FullEditor.h"
#include "tests/support/game/MenusApp.h"
#include <benchmark/benchmark.h>

using namespace tarnwick;

namespace
{

/// The whole game, with a level of 2,000 blocks, crates and columns open in its editor. Nothing is drawn.
struct LargeLevel
{
    MenusApp Game;
    LevelEditorObjectPlacementManager::Objects Some;

    LargeLevel()
    {
        const LevelEditorObjectPlacementManager::Objects all = OpenFullEditor(Game, 2000, 50, 12);
        // The 200 objects from index 900 up to 1099, taken from the middle of the list.
        Some.assign(all.begin() + 900, all.begin() + 1100);
    }
    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    // Where the middle of the object appears on the screen, for pointing the mouse at it. The
    // depth is dropped.
    Vector2 On(const ObjectPlacedInLevel& placed) const
    {
        const Camera& eye = *LevelEditorCameraManager::Instance()->GetCameraController()->Camera;
        const Vector3 pixel = eye.ToPixels(placed.GetCenterOfBoundsPosition());
        return {pixel.X, pixel.Y};
    }
};

void frameWithNothingToDo(benchmark::State& state)
{
    LargeLevel level;
    for (auto _ : state)
        level.Game.Frames();
}
BENCHMARK(frameWithNothingToDo)
    ->Name(FIGURE("a frame of the editor with 2,000 objects, none of them touched"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

void selecting(benchmark::State& state)
{
    LargeLevel level;
    for (auto _ : state)
    {
        state.PauseTiming();
        LargeLevel::Placement().DeselectEverything();
        // Lets the work that follows deselecting happen while the clock is stopped; otherwise it
        // would fall into the measured frame.
        level.Game.Frames();
        state.ResumeTiming();
        LargeLevel::Placement().SelectAll(level.Some);
        level.Game.Frames();
    }
}
BENCHMARK(selecting)
    ->Name(FIGURE("the frame in which 200 of 2,000 objects are selected | 8 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(30);

/// Key presses, so that each frame contains everything that the game does in it.
void copying(benchmark::State& state)
{
    for (auto _ : state)
    {
        // A new level for each run, as the duplicates of the last one would make it larger.
        // Opening it is not measured.
        LargeLevel level;
        LargeLevel::Placement().SelectAll(level.Some);
        // Settles the selection first, so that its cost does not count as part of duplicating.
        level.Game.Frames(3);
        level.Game.Hold(Key::LeftControl);
        level.Game.Press(Key::D);
        double longest = 0;
        for (int frame = 0; frame < 10; ++frame)
        {
            const double before = SecondsOfThread();
            level.Game.Frames();
            // Keeps the worst of ten frames, because a single stutter is what a player notices and
            // an average would hide it.
            longest = std::max(longest, SecondsOfThread() - before);
        }
        // The 2,000 from before and one copy of each of the 200 selected.
        if (LargeLevel::Placement().GetAllObjectsInLevel().size() != 2200)
            state.SkipWithError("nothing was duplicated");
        state.SetIterationTime(longest);
    }
}
BENCHMARK(copying)
    ->Name(FIGURE("the longest frame while 200 of 2,000 objects are duplicated | 16.7 ms"))
    ->UseManualTime()
    ->Iterations(3);

void dragging(benchmark::State& state)
{
    LargeLevel level;
    LargeLevel::Placement().SelectAll(level.Some);
    level.Game.Frames(3);
    // Finds an object that is on the screen.
    const ObjectPlacedInLevel* held = nullptr;
    // Keeps to a region well inside the picture, which leaves room for the pointer to move. The
    // last object that fits is taken.
    for (const ObjectPlacedInLevel* placed : level.Some)
        if (const Vector2 at = level.On(*placed); at.X > 500 && at.X < 700 && at.Y > 200 && at.Y < 500)
            held = placed;
    if (!held)
        return state.SkipWithError("no object is visible");
    Vector2 pointer = level.On(*held);
    // The button goes down on the object, and the frames after it let the editor begin the drag.
    level.Game.MoveMouse(pointer), level.Game.HoldMouse(), level.Game.Frames(3);
    if (!LargeLevel::Placement().IsDraggingObjectsFreely())
        return state.SkipWithError("nothing is dragged");
    const float before = held->Position().X;
    for (auto _ : state)
    {
        // One pixel to the right per frame, so the objects have to move anew in each; 60 frames
        // make 60 pixels.
        level.Game.MoveMouse(pointer += Vector2(1, 0));
        level.Game.Frames();
    }
    // The pointer moves even if the drag has ended, so only the object's own position proves that
    // the frames did the work.
    if (std::abs(held->Position().X - before) < 1)
        state.SkipWithError("nothing has moved");
}
BENCHMARK(dragging)
    ->Name(FIGURE("a frame in which 200 of 2,000 objects are dragged | 8 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

void saving(benchmark::State& state)
{
    LargeLevel level;
    float way = 0;
    TimeOnceAFrame(state,
                   [&]
                   {
                       // Moves one object to a new place, x = 1, 2, 3 and so on, and announces the
                       // change, so that no two saves have the same content. Both steps are within
                       // the measured time.
                       level.Some.front()->Self().SetPosition({way += 1, 0, 0});
                       DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
                       LevelEditorDataManager::Instance()->SaveLevel();
                   });
}
BENCHMARK(saving)
    ->Name(FIGURE("saving a level of 2,000 objects | 50 ms"))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(15);

} // namespace
