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

/// Advances tweens, animators and legs at their moments of the frame, and loads clips and controllers.
class Animation : public System
{
public:
    explicit Animation(App& app);
    ~Animation() override;

    void OnTickAnimators() override;
    void OnAnimate() override;

    /// Used by the parts of this folder.
    void Add(Animator& animator) { _animators.push_back(&animator); }
    void Remove(Animator& animator);
    void Add(LegSolver& leg) { _legs.push_back(&leg); }
    void Remove(LegSolver& leg);
    Tweens& AllTweens() { return *_tweens; }
    void LogOnce(const std::string& text);
    /// Room to mix a pose in, shared by all animators: a place for each target of a controller.
    struct Room
    {
        std::vector<ClipValue> Sampled, Layer, Whole;
        std::vector<float> LayerWeights, Weights;
        void Clear(size_t targets);
    } Pose;

private:
    App& _app;
    std::vector<Animator*> _animators; // null where one has left during a walk
    std::vector<LegSolver*> _legs;
    std::unique_ptr<Tweens> _tweens;
    std::set<std::string> _logged;
};

} // namespace tarnwick
