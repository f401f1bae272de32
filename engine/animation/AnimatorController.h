#pragma once
#include "engine/animation/AnimationClip.h"
#include <memory>
#include <string_view>

namespace tarnwick
{

/// Says which clips an Animator plays when: layers of named states, transitions and parameters. Shared by all animators
/// that use it and never changed by them; compare controllers by identity. Read from .animator files; see
/// docs/animation.md.
class AnimatorController : public Asset
{
public:
    struct Parameter
    {
        std::string Name;
        float Value = 0; // of a bool 0 or 1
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
        /// Seconds of cross-fade.
        float Fade = 0;
        /// Only where the clip is that far, 0..1; below zero at any time.
        float At = -1;
        /// All must hold.
        std::vector<Condition> When;
    };
    /// A clip with the places of its targets among those of the controller.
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
        /// Parameters by index; below zero none.
        int SpeedBy = -1, BlendBy = -1;
        /// Indices into Clips. With several, each with the value of BlendBy at which it plays alone, ascending.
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
        /// The state of that name, short ("Idle_Sword"), or longer up to the full path; below zero for none.
        int Find(std::string_view state) const;
    };

    std::vector<Parameter> Parameters;
    /// Later ones lie on top: what their clips move, those below do not.
    std::vector<Layer> Layers;
    std::vector<Clip> Clips;
    /// All that the clips move.
    std::vector<ClipTarget> Targets;

    /// Whether a name, short or longer, stands for the state with that path.
    static bool Means(std::string_view name, std::string_view path);
    /// By the clip's own name; null when it has none such.
    const AnimationClip* FindClip(std::string_view name) const;
};

} // namespace tarnwick
