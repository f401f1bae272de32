#include "engine/world/Routine.h"
#include "engine/world/App.h"

namespace tarnwick
{

bool Routine::Advance()
{
    if (IsDone())
        return false;
    RootState& root = _handle.promise().Own;
    root.Pending = {};
    root.Innermost.resume();
    if (!_handle.done())
        return true;
    if (_handle.promise().Error)
        std::rethrow_exception(std::exchange(_handle.promise().Error, nullptr));
    return false;
}

struct Running::State
{
    Routine Body;
    Ref<Component> Owner;
    bool IsOwned = false;
    bool IsStopped = false;
    bool IsInside = false; // its own code is running, so it must not be destroyed yet
    double DueAt = 0;
    int64_t FromFrame = 0;
    std::string_view OwnerType = "App";

    void Stop()
    {
        IsStopped = true;
        if (!IsInside)
            Body = {};
    }
};

struct Routines::Delayed
{
    double DueAt;
    std::function<void()> Call;
    Ref<Component> Owner;
    bool IsOwned;
};

void Running::Stop()
{
    if (auto state = _state.lock())
        state->Stop();
    _state.reset();
}

bool Running::IsRunning() const
{
    auto state = _state.lock();
    return state && !state->IsStopped;
}

Routines::Routines() = default;
Routines::~Routines() = default;

void Routines::resume(const std::shared_ptr<Running::State>& state)
{
    App& app = App::Current();
    state->IsInside = true;
    bool goesOn = false;
    app.Guard(state->OwnerType, "routine", [&] { goesOn = state->Body.Advance(); });
    state->IsStopped |= !goesOn;
    state->IsInside = false;
    if (state->IsStopped)
    {
        state->Body = {};
        return;
    }
    const Wait& wait = state->Body.Pending();
    state->FromFrame = app.Time.FrameCount;
    if (wait.For == Wait::Kind::GameTime)
        state->DueAt = app.Time.Now + wait.Seconds;
    else if (wait.For == Wait::Kind::RealTime)
        state->DueAt = app.Time.UnscaledNow + wait.Seconds;
}

Running Routines::Start(Routine routine, Component* owner)
{
    Running handle;
    if (routine.IsDone() || (owner && !owner->Self().IsActive()))
        return handle;
    auto state = std::make_shared<Running::State>();
    state->Body = std::move(routine);
    if (owner)
    {
        state->Owner = owner;
        state->IsOwned = true;
        state->OwnerType = owner->Type().Name;
        owner->_hasRoutines = true;
    }
    handle._state = state;
    _running.push_back(state);
    resume(state);
    return handle;
}

void Routines::StopAll(Component& owner)
{
    if (!std::exchange(owner._hasRoutines, false))
        return;
    for (size_t i = 0; i < _running.size(); ++i)
        if (_running[i]->IsOwned && _running[i]->Owner == &owner)
            std::shared_ptr(_running[i])->Stop(); // releasing what it holds may stop or start others
}

void Routines::Clear()
{
    // What the routines hold may start others when it is released.
    for (int round = 0; round < 100 && Count() > 0; ++round)
    {
        for (const std::shared_ptr<Running::State>& state : std::exchange(_running, {}))
            state->Stop();
        std::exchange(_delayed, {}).clear();
    }
}

void Routines::After(double seconds, std::function<void()> call, Component* owner)
{
    _delayed.push_back({Time().Now + seconds, std::move(call), owner, owner != nullptr});
}

bool Routines::isDue(Running::State& state, Wait::Kind moment)
{
    Clocks& time = Time();
    Wait& wait = state.Body.Pending();
    if (moment != Wait::Kind::NextFrame)
        return wait.For == moment;
    switch (wait.For)
    {
    case Wait::Kind::GameTime:
        return time.Now >= state.DueAt && time.FrameCount > state.FromFrame;
    case Wait::Kind::RealTime:
        return time.UnscaledNow >= state.DueAt && time.FrameCount > state.FromFrame;
    case Wait::Kind::Nothing:
    case Wait::Kind::NextFrame:
        return time.FrameCount > state.FromFrame;
    case Wait::Kind::Condition:
    {
        // The condition is the routine's own code: it may throw, or stop the routine that it belongs to.
        bool isMet = false;
        state.IsInside = true;
        bool hasAnswered = App::Current().Guard(state.OwnerType, "routine", [&] { isMet = wait.Condition(); });
        state.IsInside = false;
        if (!hasAnswered || state.IsStopped)
            state.Stop();
        return isMet && !state.IsStopped;
    }
    default:
        return false;
    }
}

void Routines::RunDue(Wait::Kind moment)
{
    App& app = App::Current();
    if (moment == Wait::Kind::NextFrame && !_delayed.empty())
    {
        // Removed before they are called, because a call may add others, and a failed one must not be repeated.
        std::vector<Delayed> due;
        std::erase_if(_delayed,
                      [&](Delayed& delayed)
                      {
                          bool isOver = app.Time.Now > delayed.DueAt || (delayed.IsOwned && !delayed.Owner.Get());
                          if (isOver)
                              due.push_back(std::move(delayed));
                          return isOver;
                      });
        std::stable_sort(due.begin(), due.end(), [](const Delayed& a, const Delayed& b) { return a.DueAt < b.DueAt; });
        for (Delayed& delayed : due)
            if (!delayed.IsOwned)
                app.Guard("App", "delayed call", delayed.Call);
            else if (delayed.Owner)
                app.World.Guard(*delayed.Owner, "delayed call", delayed.Call);
    }
    size_t count = _running.size();
    for (size_t i = 0; i < count; ++i)
    {
        std::shared_ptr<Running::State> state = _running[i];
        if (!state->IsStopped && state->IsOwned && !state->Owner.Get())
            state->Stop();
        if (!state->IsStopped && !state->IsInside && isDue(*state, moment))
            resume(state);
    }
    std::erase_if(_running, [](const auto& state) { return state->IsStopped && !state->IsInside; });
}

size_t Routines::Count() const { return _running.size() + _delayed.size(); }

} // namespace tarnwick
