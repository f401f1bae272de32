#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/world/System.h"
#include <functional>
#include <memory>
#include <set>
#include <vector>

namespace tarnwick
{

class Animator;
class LegSolver;
class Tweens;

/// Updates tweens, animators and legs at their points of the frame, and registers the loaders for clips and
/// controllers.
class Animation : public System
{
public:
    explicit Animation(App& app);
    ~Animation() override;

    void OnTickAnimators() override;
    void OnAnimate() override;

    /// Only for the classes of this folder.
    void Add(Animator& animator) { _animators.push_back(&animator); }
    void Remove(Animator& animator);
    void Add(LegSolver& leg) { _legs.push_back(&leg); }
    void Remove(LegSolver& leg);
    Tweens& AllTweens() { return *_tweens; }
    void LogOnce(const std::string& text);
    /// Buffers for blending a pose, shared by all animators. There is one slot for each target of a controller.
    struct Room
    {
        std::vector<ClipValue> Sampled, Layer, Whole;
        std::vector<float> LayerWeights, Weights;
        void Clear(size_t targets);
    } Pose;

private:
    App& _app;
    std::vector<Animator*> _animators; // null for those that left during an update
    std::vector<LegSolver*> _legs;
    std::unique_ptr<Tweens> _tweens;
    std::set<std::string> _logged;
};

} // namespace tarnwick
