/*
 * Times frames of the level editor while its animation timeline is under load. Each benchmark
 * builds its own LongAnimation, which opens the panel, fills one animation with keys and runs
 * frames until the editor has settled. The timed loop then gives one input per iteration and runs
 * a frame, so that the editor's reaction is part of the figure. The input comes through the mouse,
 * through TheAnimations or as a global event.
 */
#include "benches/Figure.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "flow/GameFlowManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "tests/support/game/MenusApp.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// The editor with an animation of one minute that moves 100 objects, each by 50 keyframes.
struct LongAnimation
{
    MenusApp Game;
    LevelEditorAnimationPanel* Panel = nullptr;

    LongAnimation()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        Panel = MenusApp::Element("LevelEditorUI/Animation").Find<LevelEditorAnimationPanel>();
        Panel->OnToggleButtonClicked();
        Panel->CreateNewAnimation();
        for (int i = 0; i < 100; ++i)
        {
            const int id = LevelEditorObjectPlacementManager::Instance()
                               ->CreateObjectFromTemplatePath("LevelObjects/Blocks/Block")
                               ->UniqueIndex;
            // Only Y changes from key to key, from 0 to 6, while X and Z give each object its own
            // place. The last key lies at 49 * 36 = 1764.
            for (int key = 0; key < 50; ++key)
                TheAnimations().GetSelectedAnimation()->AddOrUpdateVector3Keyframe(
                    id, AnimatedPropertyType::Position,
                    {static_cast<float>(i % 10) * 8, static_cast<float>(key % 7), static_cast<float>(i) * 0.8f},
                    key * 36);
        }
        // The keys went straight into the animation and not through the panel, so the timeline has
        // to be told to take it up again.
        Panel->Timeline->OnSelectedAnimationChanged();
        Game.Frames(30);
    }
    Rect Keys() const { return Panel->Timeline->KeyframeTrackHolderBG->OnScreen(); }
};

void ScrollingATimeline(benchmark::State& state)
{
    LongAnimation long_;
    MenusApp& game = long_.Game;
    // TurnWheel takes no position, so the pointer has to rest over the tracks before the loop
    // begins.
    game.MoveMouse({long_.Keys().X + 200, long_.Keys().Y + 60});
    int frame = 0;
    for (auto _ : state)
    {
        // The direction changes every 30 frames (1 to 29 give -1, 30 to 59 give 1), so that the
        // view does not stay at one end.
        game.Get<Input>().TurnWheel(++frame / 30 % 2 ? 1 : -1);
        game.Frames();
    }
}
BENCHMARK(ScrollingATimeline)
    ->Name(FIGURE("a frame in which 100 tracks with 5,000 keys are scrolled | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

void ScrubbingATimeline(benchmark::State& state)
{
    LongAnimation long_;
    MenusApp& game = long_.Game;
    const Rect keys = long_.Keys();
    // The press lands just outside the track area, at a smaller Y, and the button stays down for
    // the whole loop.
    game.MoveMouse({keys.X + 20, keys.Y - 10}), game.Frames();
    game.HoldMouse(), game.Frames();
    int frame = 0;
    for (auto _ : state)
    {
        // The offset grows by 7 a frame and wraps: frame 85 gives 595, frame 86 gives 2.
        game.MoveMouse({keys.X + 20 + static_cast<float>(++frame * 7 % 600), keys.Y - 10});
        game.Frames();
    }
    // Frame 0 after the loop is taken as a drag that did not take hold, so that idle frames are
    // not reported as scrubbing.
    if (TheAnimations().GetSelectedAnimation()->GetCurrentFrame() == 0)
        state.SkipWithError("nothing was scrubbed");
}
BENCHMARK(ScrubbingATimeline)
    ->Name(FIGURE("a frame in which they are scrubbed, and 100 objects move | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

void DraggingAnAnimatedObject(benchmark::State& state)
{
    LongAnimation long_;
    const ObjectPlacedInLevel& one = *LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().back();
    for (auto _ : state)
    {
        // Writes the key that a drag would write, without the mouse. The object itself stays where
        // it is.
        TheAnimations().AddOrUpdatePositionKeyframe(one);
        long_.Game.Frames();
    }
}
BENCHMARK(DraggingAnAnimatedObject)
    ->Name(FIGURE("a frame in which one of them is dragged | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

void SortingTracks(benchmark::State& state)
{
    LongAnimation long_;
    for (auto _ : state)
    {
        DispatchEvent(GlobalEvents::LevelEditorAnimationTrackOrderChanged);
        long_.Game.Frames();
    }
}
BENCHMARK(SortingTracks)
    ->Name(FIGURE("a frame in which their rows are made anew | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);
} // namespace

} // namespace tarnwick
