#pragma once
#include "engine/animation/AnimatorController.h"
#include "engine/base/Quaternion.h"
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;
class Animation;

/// What an animator's time follows.
enum class AnimatorRate
{
    Tick,     ///< robots and hazards: the same at any frame rate, drawn between ticks
    Frame,    ///< props, cameras, panels
    Unscaled, ///< menus: goes on in pause and slow motion
};

/// Plays the states of a controller on its object and what lies below. Each time it advances, it first raises every
/// clip event that was passed, in order, and then writes the new pose once. It writes only what the playing clips move;
/// what they leave off goes back to how it stood at first, and is then free for others to write.
class Animator : public Component
{
public:
    /// May be exchanged at any time: parameters of the same name keep their values, and the new default state starts.
    std::shared_ptr<AnimatorController> Controller;
    AnimatorRate Rate = AnimatorRate::Frame;
    /// 0 holds the pose: with Play from a moment, that of this moment. Switched off, it leaves all bones to code.
    float Speed = 1;
    /// Seconds in which Play leaves the pose before it behind, so that nothing jumps. What is left raises no more
    /// events.
    float Softness = 0;

    static void Describe(TypeOf<Animator>& type);

    /// Starts a state at once, also when it is the current one. `from` counts in lengths of its clip and may pass 1;
    /// the events before it are skipped. States are named in short, "Idle_Sword", or by path. A name that the
    /// controller does not have is logged once, and the layer's default state is played.
    void Play(std::string_view state, float from = 0, int layer = 0);
    /// The same, blended over so many seconds. What is left behind still raises its events meanwhile.
    void CrossFade(std::string_view state, float seconds, float from = 0, int layer = 0);
    bool Has(std::string_view state, int layer = 0);
    /// The full path of the current state, "Base Layer.Idle.Idle_Sword"; during a cross-fade the one that comes. Empty
    /// without any.
    const std::string& State(int layer = 0);
    /// Whether that is the current state, by path or in short.
    bool IsIn(std::string_view state, int layer = 0);
    /// How often the current state's clip has been played: 1.5 is in the middle of the second round.
    float Progress(int layer = 0);
    /// Goes elsewhere in it and raises no events on the way: so that two animators keep in step.
    void SetProgress(float progress, int layer = 0);

    /// Parameters. Those that this controller does not know are kept for the next.
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1.0f : 0.0f); }
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetFloat(std::string_view name, float value);
    bool Bool(std::string_view name) { return Float(name) != 0; }
    int Int(std::string_view name) { return static_cast<int>(Float(name)); }
    /// 0 for one that nobody has set or declared.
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
    /// The current state last, those that it fades out before it.
    using Stack = std::vector<Playing>;
    /// How something stood before any clip moved it. Rotations also as angles, which clips may add to.
    struct Rest
    {
        Ref<Object> Thing;
        ClipTarget Target;
        ClipValue Value;
        Quaternion Turn;
        bool Written = false;
    };
    /// A target of the controller, found in the object tree.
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
        float Part = 0;              // of the second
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

    std::shared_ptr<AnimatorController> _controller; // the one that all below belongs to
    std::vector<Stack> _layers;
    std::vector<AnimatorController::Parameter> _parameters; // the controller's first, in its order
    std::vector<Bound> _bound;
    std::vector<Seen> _seen;
    std::vector<Rest> _rests;
    bool _isBound = false;
    bool _restarts = false; // when it is active again
    bool _isNew = true;     // has not been seen in a pose yet
};

} // namespace tarnwick
