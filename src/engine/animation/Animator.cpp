#include "engine/animation/Animator.h"
#include "engine/animation/Animation.h"
#include "engine/world/App.h"

namespace tarnwick
{

using Kind = ClipTarget::Kind;

namespace
{
constexpr size_t mostAtOnce = 6; // states of one layer that are blended at the same time
const std::string nothing;

ClipValue valueOf(const Quaternion& q) { return {q.X, q.Y, q.Z, q.W}; }
ClipValue valueOf(const Vector3& v) { return {v.X, v.Y, v.Z, 0}; }
float dot(const ClipValue& a, const ClipValue& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W; }
/// A quaternion and its negative are the same rotation, so the sign is chosen to match the sum.
void addPart(ClipValue& sum, const ClipValue& value, float part, Kind what)
{
    sum = sum + value * (what == Kind::Rotation && dot(sum, value) < 0 ? -part : part);
}
} // namespace

void Animator::Describe(TypeOf<Animator>& type)
{
    type.Field("Controller", &Animator::Controller);
    type.Field("Rate", &Animator::Rate);
    type.Field("Speed", &Animator::Speed).AtLeast(0);
    type.Field("Softness", &Animator::Softness).AtLeast(0);
}

void Animator::OnEnabled()
{
    if (std::exchange(_restarts, false))
        restart();
    if (Animation* animation = App::Current().Find<Animation>())
        animation->Add(*this);
}

void Animator::OnDisabled()
{
    _restarts = !Self().IsActive();
    if (Animation* animation = App::Current().Find<Animation>())
        animation->Remove(*this);
}

// --- States and parameters ---

void Animator::sync()
{
    if (Controller == _controller)
        return;
    _controller = Controller;
    _isBound = false;
    _layers.clear();
    if (!_controller)
        return;
    std::vector<AnimatorController::Parameter> known = std::move(_parameters);
    _parameters = _controller->Parameters;
    for (AnimatorController::Parameter& parameter : known)
    {
        auto same = std::find_if(_parameters.begin(), _parameters.end(),
                                 [&](const auto& p) { return p.Name == parameter.Name; });
        if (same == _parameters.end())
            _parameters.push_back(std::move(parameter));
        else
            same->Value = parameter.Value;
    }
    restart();
}

void Animator::restart()
{
    _isNew = true;
    _layers.clear();
    if (_controller)
        for (const AnimatorController::Layer& layer : _controller->Layers)
            _layers.push_back({{layer.Default, 0, 0, 0}});
}

int Animator::find(std::string_view state, int layer)
{
    sync();
    return layer >= 0 && layer < static_cast<int>(_layers.size())
               ? _controller->Layers[static_cast<size_t>(layer)].Find(state)
               : -1;
}

void Animator::start(std::string_view state, float seconds, float from, int layer)
{
    int found = find(state, layer);
    if (layer < 0 || layer >= static_cast<int>(_layers.size()))
        return;
    Stack& stack = _layers[static_cast<size_t>(layer)];
    if (found < 0)
    {
        if (Animation* animation = App::Current().Find<Animation>())
            animation->LogOnce("the controller '" + _controller->Path + "' has no state '" + std::string(state) + "'");
        found = _controller->Layers[static_cast<size_t>(layer)].Default;
        from = 0;
        if (stack.back().State == found)
            return;
    }
    _restarts = false;
    push(stack,
         {found, std::isfinite(from) ? std::max(from, 0.0f) : 0, seconds, 0}); // `from` may come from another player
}

void Animator::push(Stack& stack, const Playing& playing)
{
    if (playing.Fade <= 0)
        stack.clear();
    else if (stack.size() == mostAtOnce)
        stack.pop_back(); // the one that has faded in the least
    stack.push_back(playing);
}

void Animator::Play(std::string_view state, float from, int layer)
{
    sync(); // the stacks must belong to the current controller
    if (Softness > 0 && layer >= 0 && layer < static_cast<int>(_layers.size()))
        for (Playing& playing : _layers[static_cast<size_t>(layer)])
            playing.IsSilent = true;
    const bool wasSeen = !_rests.empty(); // otherwise there is no pose to blend from
    start(state, wasSeen ? Softness : 0, from, layer);
}

void Animator::CrossFade(std::string_view state, float seconds, float from, int layer)
{
    start(state, seconds, from, layer);
}

bool Animator::Has(std::string_view state, int layer) { return find(state, layer) >= 0; }

float Animator::FirstEvent(std::string_view state, int layer)
{
    const int found = find(state, layer);
    const int first =
        found < 0 ? -1 : mix(_controller->Layers[static_cast<size_t>(layer)].States[static_cast<size_t>(found)]).First;
    const AnimationClip* clip = first < 0 ? nullptr : _controller->Clips[static_cast<size_t>(first)].Played.get();
    return clip && !clip->Loops && !clip->Events.empty() ? clip->Events.front().Time / clip->Length
                                                         : std::numeric_limits<float>::infinity();
}

const std::string& Animator::State(int layer)
{
    sync();
    if (layer < 0 || layer >= static_cast<int>(_layers.size()))
        return nothing;
    size_t index = static_cast<size_t>(layer);
    return _controller->Layers[index].States[static_cast<size_t>(_layers[index].back().State)].Path;
}

bool Animator::IsIn(std::string_view state, int layer) { return AnimatorController::Means(state, State(layer)); }

float Animator::Progress(int layer)
{
    sync();
    bool isThere = layer >= 0 && layer < static_cast<int>(_layers.size());
    return isThere ? static_cast<float>(_layers[static_cast<size_t>(layer)].back().At) : 0;
}

void Animator::SetProgress(float progress, int layer)
{
    sync();
    if (layer >= 0 && layer < static_cast<int>(_layers.size()))
        _layers[static_cast<size_t>(layer)].back().At = progress;
}

void Animator::SetFloat(std::string_view name, float value)
{
    sync();
    for (AnimatorController::Parameter& parameter : _parameters)
        if (parameter.Name == name)
        {
            parameter.Value = value;
            return;
        }
    _parameters.push_back({std::string(name), value});
}

float Animator::Float(std::string_view name)
{
    sync();
    for (const AnimatorController::Parameter& parameter : _parameters)
        if (parameter.Name == name)
            return parameter.Value;
    return 0;
}

float Animator::parameter(int index, float otherwise) const
{
    return index < 0 ? otherwise : _parameters[static_cast<size_t>(index)].Value;
}

// --- Time ---

Animator::Mix Animator::mix(const AnimatorController::State& state) const
{
    const auto& choices = state.Choices;
    if (choices.empty())
        return {};
    float value = parameter(state.BlendBy, 0);
    size_t next = 0;
    while (next < choices.size() && choices[next].At <= value)
        ++next;
    if (next == 0 || next == choices.size())
        return {choices[next ? next - 1 : 0].Clip, -1, 0};
    return {choices[next - 1].Clip, choices[next].Clip, InverseLerp(choices[next - 1].At, choices[next].At, value)};
}

float Animator::length(const Mix& mix) const
{
    auto of = [&](int clip) { return clip < 0 ? 0 : _controller->Clips[static_cast<size_t>(clip)].Played->Length; };
    return mix.Second < 0 ? of(mix.First) : LerpUnclamped(of(mix.First), of(mix.Second), mix.Part);
}

/// Returns the rounds per second, or a negative value for a state without a clip, which ends at once.
float Animator::rate(const AnimatorController::State& state) const
{
    float whole = length(mix(state));
    return whole <= 0 ? -1 : std::max(0.0f, state.Speed * parameter(state.SpeedBy, 1)) / whole;
}

bool Animator::holds(const AnimatorController::Transition& transition) const
{
    using Test = AnimatorController::Condition::Test;
    return std::all_of(transition.When.begin(), transition.When.end(),
                       [&](const AnimatorController::Condition& condition)
                       {
                           float value = parameter(condition.Parameter, 0), other = condition.Value;
                           switch (condition.Is)
                           {
                           case Test::Equal:
                               return value == other;
                           case Test::NotEqual:
                               return value != other;
                           case Test::Greater:
                               return value > other;
                           case Test::Less:
                               return value < other;
                           case Test::AtLeast:
                               return value >= other;
                           default:
                               return value <= other;
                           }
                       });
}

float Animator::timeUntil(const AnimatorController::Transition& transition, const AnimatorController::State& state,
                          const Playing& playing) const
{
    float rounds = rate(state);
    if (transition.At < 0 || rounds < 0)
        return 0;
    if (rounds == 0)
        return std::numeric_limits<float>::infinity();
    double at = transition.At;
    if (_controller->Clips[static_cast<size_t>(state.Choices[0].Clip)].Played->Loops)
    {
        at += std::floor(playing.At);
        if (at <= playing.At)
            at += 1;
    }
    return static_cast<float>(std::max(0.0, (at - playing.At) / rounds));
}

/// Advances a state and records the events that it passes.
void Animator::move(const AnimatorController::State& state, Playing& playing, float before, float seconds,
                    std::vector<Passed>& passed)
{
    float rounds = rate(state);
    if (rounds < 0)
    {
        playing.At = std::max(playing.At, 1.0);
        return;
    }
    Mix mixed = mix(state);
    const AnimationClip& clip =
        *_controller->Clips[static_cast<size_t>(mixed.Part > 0.5f ? mixed.Second : mixed.First)].Played;
    double from = playing.At, to = from + static_cast<double>(seconds) * rounds;
    // The time until a transition at the end is subject to rounding. Events at the end must not be missed, and events
    // after it must not be raised yet.
    if (double end = std::round(to); end > from && std::abs(to - end) < 0.000001)
        to = end;
    bool ends = !clip.Loops && to >= 1;
    if (ends)
        to = std::max(from, 1.0);
    playing.At = to;
    if (from == to || playing.IsSilent)
        return;
    for (const ClipEvent& event : clip.Events)
    {
        double at = static_cast<double>(event.Time) / clip.Length;
        if (clip.Loops)
            at += std::max(0.0, std::ceil(from - at));
        // An event at the very end belongs to a clip that stops there. In a loop, it belongs to the next round.
        for (; at < to || (ends && at == to); at += 1)
        {
            if (at >= from)
                passed.push_back({before + static_cast<float>((at - from) / rounds), &event});
            if (!clip.Loops)
                break;
        }
    }
}

void Animator::advance(const AnimatorController::Layer& layer, Stack& stack, float seconds, std::vector<Passed>& passed)
{
    // If there are more than a few transitions in one step, they form a cycle.
    float before = 0;
    for (int count = 0; count < 8; ++count)
    {
        const AnimatorController::State& state = layer.States[static_cast<size_t>(stack.back().State)];
        const AnimatorController::Transition* next = nullptr;
        float until = std::max(0.0f, seconds - before);
        // Due to rounding, a loop that lasts a whole number of steps may end slightly after a step. `move` then
        // advances to the exact end.
        constexpr float rounding = 0.00001f;
        for (const AnimatorController::Transition& transition : state.Transitions)
            if (float wait = timeUntil(transition, state, stack.back());
                (next ? wait < until : wait <= until + rounding) && holds(transition))
                next = &transition, until = wait;
        for (Playing& playing : stack)
        {
            move(layer.States[static_cast<size_t>(playing.State)], playing, before, until, passed);
            playing.Faded += until;
        }
        for (size_t i = stack.size(); i-- > 1;)
            if (stack[i].Faded >= stack[i].Fade)
            {
                stack.erase(stack.begin(), stack.begin() + static_cast<ptrdiff_t>(i));
                break;
            }
        if (!next)
            return;
        before += until;
        push(stack, {next->To, 0, next->Fade, 0});
    }
}

void Animator::advance(Animation& animation, float seconds)
{
    sync();
    if (!_controller)
        return;
    seconds *= Speed;
    std::vector<Passed> passed;
    if (seconds > 0)
        for (size_t i = 0; i < _layers.size(); ++i)
            advance(_controller->Layers[i], _layers[i], seconds, passed);
    if (!passed.empty())
    {
        std::stable_sort(passed.begin(), passed.end(),
                         [](const Passed& a, const Passed& b) { return a.After < b.After; });
        std::shared_ptr<AnimatorController> kept = _controller; // an event handler may replace it
        for (const Passed& event : passed)
        {
            raise(animation, *event.Event);
            if (!IsAlive() || !Self().IsActive())
                return;
        }
        sync();
    }
    if (_controller && IsActiveAndEnabled())
        pose(animation);
}

void Animator::raise(Animation& animation, const ClipEvent& event)
{
    App& app = App::Current();
    bool isKnown = false;
    for (Component* component : Self().Components())
    {
        const MethodInfo* method = component->Type().FindMethod(event.Method);
        if (!method || !method->ClipsMayCall)
            continue;
        isKnown = true;
        if (!component->IsActiveAndEnabled())
            continue;
        app.World.Guard(*component, event.Method.c_str(),
                        [&] { method->Call(app.Types, dynamic_cast<void*>(component), event.Argument); });
        return;
    }
    if (!isKnown)
        animation.LogOnce("no component of '" + Self().Path() + "' handles the clip event '" + event.Method + "'");
}

// --- Pose ---

bool Animator::isBound() const
{
    // Checked from the top down: while a parent still has the same children, those are alive and can be checked next.
    return _isBound && std::all_of(_seen.begin(), _seen.end(),
                                   [](const Seen& seen) { return seen.Parent->ChildrenStamp() == seen.Stamp; });
}

Object* Animator::lookUp(const std::string& path)
{
    Object* found = &Self();
    for (size_t from = 0; found && from < path.size();)
    {
        if (std::none_of(_seen.begin(), _seen.end(), [&](const Seen& seen) { return seen.Parent == found; }))
            _seen.push_back({found, found->ChildrenStamp()});
        size_t slash = std::min(path.find('/', from), path.size());
        found = found->ChildNamed(std::string_view(path).substr(from, slash - from));
        from = slash + 1;
    }
    return found;
}

void Animator::bind(Animation& animation)
{
    _isBound = true;
    _seen.clear();
    _bound.clear();
    std::vector<Rest> before = std::move(_rests);
    _rests.clear();
    for (const ClipTarget& target : _controller->Targets)
    {
        Bound& bound = _bound.emplace_back();
        bound.Thing = lookUp(target.Path);
        if (!bound.Thing || (target.What == Kind::Field && !bindField(animation, target, bound)))
        {
            bound.Thing = nullptr;
            continue;
        }
        auto known = std::find_if(before.begin(), before.end(),
                                  [&](const Rest& rest) {
                                      return rest.Thing.Get() == bound.Thing && rest.Target.What == target.What &&
                                             rest.Target.Field == target.Field;
                                  });
        bound.Rest = static_cast<int>(_rests.size());
        if (known != before.end())
        {
            _rests.push_back(std::move(*known));
            known->Thing = nullptr;
        }
        else
            _rests.push_back({*bound.Thing, target, read(bound, target), bound.Thing->LocalRotation(), false});
    }
    // Targets that a previous controller animated, but this one does not, are reset. Their original values are kept in
    // case that controller returns.
    for (Rest& rest : before)
        if (rest.Thing)
        {
            Bound bound{rest.Thing.Get(), 0, {}, nullptr};
            if (rest.Written && rest.Thing->IsBelow(Self()) &&
                (rest.Target.What != Kind::Field || bindField(animation, rest.Target, bound)))
                write(bound, rest.Target, rest.Target.What == Kind::Rotation ? valueOf(rest.Turn) : rest.Value);
            rest.Written = false;
            _rests.push_back(std::move(rest));
        }
}

bool Animator::bindField(Animation& animation, const ClipTarget& target, Bound& bound)
{
    size_t dot = target.Field.find('.');
    const TypeInfo* type = App::Current().Types.Find(std::string_view(target.Field).substr(0, dot));
    for (Component* component : bound.Thing->Components())
        if (type && component->Type().Is(*type))
        {
            bound.Holder = component;
            bound.Field = component->Type().FindField(std::string_view(target.Field).substr(dot + 1));
            const TypeKey keys[] = {KeyOf<float>(), KeyOf<bool>(), KeyOf<Vector2>(), KeyOf<Vector3>(), KeyOf<Colour>()};
            if (bound.Field && std::find(std::begin(keys), std::end(keys), bound.Field->Type->Key) != std::end(keys))
                return true;
        }
    animation.LogOnce("'" + bound.Thing->Path() + "' has no '" + target.Field + "' that a clip can animate");
    return false;
}

namespace
{
/// Calls `visit` with the numbers that a field consists of.
template <class Visit>
void visitField(const FieldInfo& field, Component& component, Visit&& visit)
{
    void* whole = dynamic_cast<void*>(&component);
    if (auto* number = field.As<float>(whole))
        visit(number, 1);
    else if (auto* two = field.As<Vector2>(whole))
        visit(&two->X, 2);
    else if (auto* three = field.As<Vector3>(whole))
        visit(&three->X, 3);
    else if (auto* colour = field.As<Colour>(whole))
        visit(&colour->R, 4);
    else if (auto* flag = field.As<bool>(whole))
    {
        float number = *flag ? 1.0f : 0.0f;
        visit(&number, 1);
        *flag = number > 0.5f;
    }
}
} // namespace

ClipValue Animator::read(const Bound& bound, const ClipTarget& target) const
{
    ClipValue value;
    switch (target.What)
    {
    case Kind::Position:
        return valueOf(bound.Thing->LocalPosition());
    case Kind::Rotation:
        return valueOf(bound.Thing->LocalEuler());
    case Kind::Scale:
        return valueOf(bound.Thing->LocalScale());
    case Kind::Active:
        return {bound.Thing->IsActiveSelf() ? 1.0f : 0.0f};
    case Kind::Field:
        visitField(*bound.Field, *bound.Holder,
                   [&](float* numbers, int count) { std::copy_n(numbers, count, &value.X); });
    }
    return value;
}

void Animator::write(const Bound& bound, const ClipTarget& target, const ClipValue& value)
{
    switch (target.What)
    {
    case Kind::Position:
        return bound.Thing->SetLocalPosition({value.X, value.Y, value.Z});
    case Kind::Rotation:
        return bound.Thing->SetLocalRotation({value.X, value.Y, value.Z, value.W});
    case Kind::Scale:
        return bound.Thing->SetLocalScale({value.X, value.Y, value.Z});
    case Kind::Active:
        return bound.Thing->SetActive(value.X > 0.5f);
    case Kind::Field:
        if (bound.Holder)
            visitField(*bound.Field, *bound.Holder,
                       [&](float* numbers, int count) { std::copy_n(&value.X, count, numbers); });
    }
}

void Animator::mixIn(Animation& animation, int clip, double at, float weight)
{
    if (clip < 0 || weight <= 0)
        return;
    auto& room = animation.Pose;
    const AnimatorController::Clip& used = _controller->Clips[static_cast<size_t>(clip)];
    double round = used.Played->Loops ? at - std::floor(at) : std::min(at, 1.0);
    for (uint16_t place : used.Places)
        room.Sampled[place] =
            _bound[place].Rest < 0 ? ClipValue() : _rests[static_cast<size_t>(_bound[place].Rest)].Value;
    used.Played->Sample(static_cast<float>(round) * used.Played->Length, used.Places, room.Sampled.data());
    for (uint16_t place : used.Places)
    {
        Kind what = _controller->Targets[place].What;
        ClipValue value = room.Sampled[place];
        if (what == Kind::Rotation)
            value = valueOf(Quaternion::FromEuler({value.X, value.Y, value.Z}));
        addPart(room.Layer[place], value, weight, what);
        room.LayerWeights[place] += weight;
    }
}

void Animator::pose(Animation& animation)
{
    if (!isBound())
        bind(animation);
    _isNew = false;
    auto& room = animation.Pose;
    size_t count = _bound.size();
    room.Clear(count);
    for (size_t i = 0; i < _layers.size(); ++i)
    {
        float left = 1;
        for (size_t k = _layers[i].size(); k-- > 0 && left > 0;)
        {
            const Playing& playing = _layers[i][k];
            float in = k == 0 || playing.Fade <= 0 ? 1 : Clamp01(playing.Faded / playing.Fade);
            in *= in * (3 - 2 * in); // fades begin and end softly
            Mix mixed = mix(_controller->Layers[i].States[static_cast<size_t>(playing.State)]);
            mixIn(animation, mixed.First, playing.At, left * in * (1 - mixed.Part));
            mixIn(animation, mixed.Second, playing.At, left * in * mixed.Part);
            left *= 1 - in;
        }
        // A layer overrides those below, but only for targets that its clips animate.
        for (size_t place = 0; place < count; ++place)
        {
            float weight = std::min(room.LayerWeights[place], 1.0f);
            if (weight <= 0)
                continue;
            ClipValue below = room.Whole[place] * (1 - weight);
            room.Whole[place] = room.Layer[place];
            addPart(room.Whole[place], below, 1, _controller->Targets[place].What);
            room.Weights[place] = weight + room.Weights[place] * (1 - weight);
            room.Layer[place] = {};
            room.LayerWeights[place] = 0;
        }
    }
    std::vector<std::pair<Ref<Object>, bool>> switched;
    for (size_t place = 0; place < count; ++place)
    {
        const Bound& bound = _bound[place];
        if (!bound.Thing)
            continue;
        const ClipTarget& target = _controller->Targets[place];
        Rest& rest = _rests[static_cast<size_t>(bound.Rest)];
        float weight = room.Weights[place];
        if (weight <= 0 && !rest.Written)
            continue;
        ClipValue value = room.Whole[place];
        bool turns = target.What == Kind::Rotation;
        if (weight < 0.9999f)
            addPart(value, turns ? valueOf(rest.Turn) : rest.Value, 1 - weight, target.What);
        if (turns && weight > 0)
            if (float square = dot(value, value); std::abs(square - 1) > 0.00001f)
                value = square > 0 ? value * (1 / std::sqrt(square)) : valueOf(rest.Turn);
        rest.Written = weight > 0;
        if (target.What != Kind::Active)
            write(bound, target, value);
        else if (bool on = value.X > 0.5f; on != bound.Thing->IsActiveSelf())
            switched.emplace_back(*bound.Thing, on);
    }
    // This comes last, because it calls other code, which may change anything here.
    for (const auto& [thing, on] : switched)
        if (thing)
            thing->SetActive(on);
}

} // namespace tarnwick
