#pragma once
#include "engine/animation/AnimatorController.h"
#include "engine/base/Quaternion.h"
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;
class Animation;

/// The clock that an animator follows.
enum class AnimatorRate
{
    Tick,     ///< for robots and hazards: the same at any frame rate; interpolated between ticks
    Frame,    ///< for props, cameras, panels
    Unscaled, ///< for menus: continues during pause and slow motion
};

/// Plays the states of a controller on its object and everything below. On each update, it first raises all clip events
/// that were passed, in order, and then writes the new pose once. It writes only what the playing clips animate.
/// Anything that they no longer animate returns to its original value, and can then be written by others.
class Animator : public Component
{
public:
    /// May be replaced at any time. Parameters with the same name keep their values, and the new default state starts.
    std::shared_ptr<AnimatorController> Controller;
    AnimatorRate Rate = AnimatorRate::Frame;
    /// 0 freezes the pose; combined with Play and a start time, it shows the pose at that time. Disable the component
    /// to leave all bones to code.
    float Speed = 1;
    /// The number of seconds in which Play blends from the previous pose, so that nothing jumps. The states that are
    /// blended out raise no more events.
    float Softness = 0;

    static void Describe(TypeOf<Animator>& type);

    /// Starts a state at once, even if it is already the current one. `from` is measured in lengths of its clip and may
    /// be above 1; earlier events are skipped. States are identified by their short name, such as "Idle_Sword", or by
    /// path. If the controller has no such state, this is logged once and the layer's default state is played.
    void Play(std::string_view state, float from = 0, int layer = 0);
    /// Does the same, but blends over this many seconds. The states that are blended out still raise their events
    /// meanwhile.
    void CrossFade(std::string_view state, float seconds, float from = 0, int layer = 0);
    bool Has(std::string_view state, int layer = 0);
    /// Returns where the clip of a state raises its first event, 0..1. Infinite if it raises none, or loops.
    float FirstEvent(std::string_view state, int layer = 0);
    /// The full path of the current state, such as "Base Layer.Idle.Idle_Sword". During a cross-fade, it is the new
    /// state. Empty if there is none.
    const std::string& State(int layer = 0);
    /// True if this is the current state. Accepts a path or a short name.
    bool IsIn(std::string_view state, int layer = 0);
    /// How many times the current state's clip has been played: 1.5 is the middle of the second round.
    float Progress(int layer = 0);
    /// Jumps to another position in the clip without raising events. Meant for keeping two animators in step.
    void SetProgress(float progress, int layer = 0);

    /// Parameters. Those that the current controller does not declare are kept for the next one.
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1.0f : 0.0f); }
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetFloat(std::string_view name, float value);
    bool Bool(std::string_view name) { return Float(name) != 0; }
    int Int(std::string_view name) { return static_cast<int>(Float(name)); }
    /// Returns 0 if the parameter was neither set nor declared.
    float Float(std::string_view name);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Animation;
    struct Playing
    {
        int State;
        double At; // in lengths of its clip
        float Fade, Faded;
        bool IsSilent = false;
    };
    /// The current state is last. Before it are the states that are being faded out.
    using Stack = std::vector<Playing>;
    /// The original value of something, before any clip changed it. For rotations, Value holds the angles, to which
    /// clips can add.
    struct Rest
    {
        Ref<Object> Thing;
        ClipTarget Target;
        ClipValue Value;
        Quaternion Turn;
        bool Written = false;
    };
    /// A target of the controller that was found in the object tree.
    struct Bound
    {
        Object* Thing = nullptr;
        int Rest = -1;
        Ref<Component> Holder; // of a field
        const FieldInfo* Field = nullptr;
    };
    struct Seen
    {
        const Object* Parent;
        uint32_t Stamp;
    };
    struct Passed
    {
        float After;
        const ClipEvent* Event;
    };
    struct Mix
    {
        int First = -1, Second = -1; // clips of the controller
        float Part = 0;              // weight of the second
    };

    void sync();
    void restart();
    int find(std::string_view state, int layer);
    void start(std::string_view state, float seconds, float from, int layer);
    static void push(Stack& stack, const Playing& playing);
    float parameter(int index, float otherwise) const;
    Mix mix(const AnimatorController::State& state) const;
    float length(const Mix& mix) const;
    float rate(const AnimatorController::State& state) const;

    /// Called by Animation.
    void advance(Animation& animation, float seconds);
    void advance(const AnimatorController::Layer& layer, Stack& stack, float seconds, std::vector<Passed>& passed);
    void move(const AnimatorController::State& state, Playing& playing, float before, float seconds,
              std::vector<Passed>& passed);
    float timeUntil(const AnimatorController::Transition& transition, const AnimatorController::State& state,
                    const Playing& playing) const;
    bool holds(const AnimatorController::Transition& transition) const;
    void raise(Animation& animation, const ClipEvent& event);

    bool isBound() const;
    void bind(Animation& animation);
    Object* lookUp(const std::string& path);
    bool bindField(Animation& animation, const ClipTarget& target, Bound& bound);
    void pose(Animation& animation);
    void mixIn(Animation& animation, int clip, double at, float weight);
    ClipValue read(const Bound& bound, const ClipTarget& target) const;
    void write(const Bound& bound, const ClipTarget& target, const ClipValue& value);

    std::shared_ptr<AnimatorController> _controller; // the controller that all data below belongs to
    std::vector<Stack> _layers;
    std::vector<AnimatorController::Parameter> _parameters; // the controller's own come first, in its order
    std::vector<Bound> _bound;
    std::vector<Seen> _seen;
    std::vector<Rest> _rests;
    bool _isBound = false;
    bool _restarts = false; // when it becomes active again
    bool _isNew = true;     // has not shown a pose yet
};

} // namespace tarnwick
