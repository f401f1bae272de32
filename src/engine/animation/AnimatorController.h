#pragma once
#include "engine/animation/AnimationClip.h"
#include <memory>
#include <string_view>

namespace tarnwick
{

/// Defines which clips an Animator plays and when: layers of named states, transitions and parameters. It is shared by
/// all animators that use it, and they never change it; compare controllers by identity. Read from .animator files; see
/// docs/animation.md.
class AnimatorController : public Asset
{
public:
    struct Parameter
    {
        std::string Name;
        float Value = 0; // for a bool, 0 or 1
    };
    struct Condition
    {
        enum class Test : uint8_t
        {
            Equal,
            NotEqual,
            Greater,
            Less,
            AtLeast,
            AtMost
        };
        int Parameter = 0;
        Test Is = Test::NotEqual;
        float Value = 0;
    };
    struct Transition
    {
        int To = 0;
        /// Duration of the cross-fade in seconds.
        float Fade = 0;
        /// If not below zero, the transition is only taken when the clip reaches this position, 0..1.
        float At = -1;
        /// All of them must be true.
        std::vector<Condition> When;
    };
    /// A clip, and the index of each of its targets in the controller's Targets.
    struct Clip
    {
        std::shared_ptr<AnimationClip> Played;
        std::vector<uint16_t> Places;
    };
    struct State
    {
        std::string Name;
        /// "Base Layer.Idle.Idle_Sword"
        std::string Path;
        float Speed = 1;
        /// Indices of parameters; below zero for none.
        int SpeedBy = -1, BlendBy = -1;
        /// Indices into Clips. If there are several, they are sorted by `At`: the value of the BlendBy parameter at
        /// which only this clip plays.
        struct Choice
        {
            int Clip = 0;
            float At = 0;
        };
        std::vector<Choice> Choices;
        std::vector<Transition> Transitions;
    };
    struct Layer
    {
        std::string Name;
        std::vector<State> States;
        int Default = 0;
        /// Returns the state with this name, or a value below zero. The name may be short ("Idle_Sword"), or any longer
        /// part up to the full path.
        int Find(std::string_view state) const;
    };

    std::vector<Parameter> Parameters;
    /// Later layers override earlier ones, but only for targets that their clips animate.
    std::vector<Layer> Layers;
    std::vector<Clip> Clips;
    /// Everything that the clips animate.
    std::vector<ClipTarget> Targets;

    /// True if a name, short or longer, refers to the state with this path.
    static bool Means(std::string_view name, std::string_view path);
};

} // namespace tarnwick
