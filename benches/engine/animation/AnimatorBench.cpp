/*
 * Times a tick of 100 animators that share one controller with two looping states, either in one
 * state or in a cross-fade between both. controllerOf makes the clips and names their targets, and
 * hundredAnimators gives every robot children with the same names. The loop calls OnTickAnimators
 * directly and runs no frame of the App, so that the figure holds just the tick and the reading of
 * the bones.
 */
#include "benches/Figure.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/world/App.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
std::shared_ptr<AnimatorController> controllerOf(int bones)
{
    auto controller = std::make_shared<AnimatorController>();
    controller->Layers.push_back({"Base Layer", {}, 0});
    for (int state = 0; state < 2; ++state)
    {
        auto clip = std::make_shared<AnimationClip>();
        clip->Loops = true;
        std::vector<ClipCurve> curves;
        AnimatorController::Clip used{clip, {}};
        for (int bone = 0; bone < bones; ++bone)
        {
            ClipCurve curve{{"Bone" + std::to_string(bone), ClipTarget::Kind::Rotation, {}}, false, {}};
            // Six keys at 0, 1/6 and so on to 5/6, whose first angle rises from 0 to 50.
            for (int key = 0; key < 6; ++key)
                curve.Keys.push_back({static_cast<float>(key) / 6, {10.0f * static_cast<float>(key), 5, 20}, {}});
            // Both clips move the same bones in the same order, so the first one fills the list
            // for both. Curve 7 of either clip has place 7, which is the target "Bone7".
            if (state == 0)
                controller->Targets.push_back(curve.Target);
            used.Places.push_back(static_cast<uint16_t>(bone));
            curves.push_back(std::move(curve));
        }
        clip->SetCurves(std::move(curves));
        controller->Clips.push_back(std::move(used));
        AnimatorController::State made;
        made.Name = made.Path = state ? "Run" : "Idle";
        // One clip and one state are added per round, so the number of the state is also the index
        // of its clip.
        made.Choices.push_back({state, 0});
        controller->Layers[0].States.push_back(std::move(made));
    }
    return controller;
}

void hundredAnimators(benchmark::State& state, bool fades)
{
    App app({.Seed = 1, .IsQuiet = true});
    App::Entered here(app);
    Animation& animation = app.Add<Animation>(app);
    auto controller = controllerOf(20);
    std::vector<Animator*> animators;
    for (int i = 0; i < 100; ++i)
    {
        Object& robot = app.World.Create("Robot");
        for (int bone = 0; bone < 20; ++bone)
            app.World.Create("Bone" + std::to_string(bone), &robot);
        Animator& animator = robot.Add<Animator>();
        animator.Rate = AnimatorRate::Tick;
        animator.Controller = controller;
        // The offsets run from 0 to 0.99, so that the robots are not all at the same point of the
        // clip.
        animator.Play("Idle", static_cast<float>(i) * 0.01f);
        // The fade is so long that it is still under way at the last tick, which keeps both states
        // in play throughout.
        if (fades)
            animator.CrossFade("Run", 1000000);
        animators.push_back(&animator);
    }
    for (auto _ : state)
    {
        animation.OnTickAnimators();
        for (Animator* animator : animators) // reads every bone, as the game does
            for (const Object* bone : animator->Self().Children())
                benchmark::DoNotOptimize(bone->ToWorld().Origin);
    }
}
} // namespace

static void Animators(benchmark::State& state) { hundredAnimators(state, false); }
BENCHMARK(Animators)->Unit(benchmark::kMillisecond)->Name(FIGURE("a tick of 100 animators with 20 bones | 0.5 ms"));

static void FadingAnimators(benchmark::State& state) { hundredAnimators(state, true); }
BENCHMARK(FadingAnimators)->Unit(benchmark::kMillisecond)->Name(FIGURE("the same in a cross-fade | 1 ms"));

} // namespace tarnwick
