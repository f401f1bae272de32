#pragma once
#include "engine/world/Ref.h"
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace tarnwick
{

class Component;

/// What a routine is waiting for.
struct Wait
{
    enum class Kind : uint8_t
    {
        Nothing,
        GameTime,
        RealTime,
        NextFrame,
        EndOfFrame,
        PhysicsStep,
        Condition
    };
    Kind For = Kind::Nothing;
    double Seconds = 0;
    std::function<bool()> Condition;

    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) noexcept
    {
        handle.promise().Root->Pending = std::move(*this);
    }
    void await_resume() const noexcept {}
};
/// Waits for game time. Ends in the first frame whose clock has reached it.
inline Wait Seconds(double seconds) { return {Wait::Kind::GameTime, seconds, {}}; }
/// Waits for real time, which keeps running in pause and slow motion.
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealTime, seconds, {}}; }
inline Wait NextFrame() { return {Wait::Kind::NextFrame, 0, {}}; }
/// Resumes after drawing, when doomed objects are gone.
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0, {}}; }
inline Wait AfterPhysicsStep() { return {Wait::Kind::PhysicsStep, 0, {}}; }
/// Checks the condition once per frame.
inline Wait Until(std::function<bool()> condition) { return {Wait::Kind::Condition, 0, std::move(condition)}; }

/// A coroutine that runs over several frames: `co_await Seconds(2)`, `co_await NextFrame()`, `co_await other()`. It
/// does nothing until it is started (Component::Start) or advanced by hand. Its parameters are copied. A lambda used as
/// a routine must not capture anything, because its captures are gone after the first wait.
class Routine
{
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;
    /// Shared by a routine and the routines that it awaits.
    struct RootState
    {
        Handle Innermost;
        Wait Pending;
    };
    struct promise_type
    {
        RootState Own;
        RootState* Root = &Own;
        Handle Caller;
        std::exception_ptr Error;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Finish
        {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(Handle handle) noexcept
            {
                promise_type& promise = handle.promise();
                if (!promise.Caller)
                    return std::noop_coroutine();
                promise.Root->Innermost = promise.Caller;
                return promise.Caller;
            }
            void await_resume() noexcept {}
        };
        Finish final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { Error = std::current_exception(); }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine()
    {
        if (_handle)
            _handle.destroy();
    }

    bool IsDone() const { return !_handle || _handle.done(); }
    /// Runs to the next wait, without checking whether the current one is over. Returns false if the routine has ended.
    /// Throws what the routine threw.
    bool Advance();
    /// What it is waiting for.
    Wait& Pending() const { return _handle.promise().Own.Pending; }

    /// Awaiting a routine runs it as part of this one.
    auto operator co_await() &&
    {
        struct Awaiter
        {
            Handle Inner;
            bool await_ready() const noexcept { return !Inner || Inner.done(); }
            Handle await_suspend(Handle caller) noexcept
            {
                promise_type& promise = Inner.promise();
                promise.Caller = caller;
                promise.Root = caller.promise().Root;
                promise.Root->Innermost = Inner;
                return Inner;
            }
            void await_resume() const
            {
                if (Inner && Inner.promise().Error)
                    std::rethrow_exception(Inner.promise().Error);
            }
        };
        return Awaiter{_handle};
    }

private:
    explicit Routine(Handle handle) : _handle(handle) { handle.promise().Own.Innermost = handle; }
    Handle _handle;
};

/// A handle to a started routine, for stopping it.
class Running
{
public:
    /// Ends the routine and releases what it holds. Safe to call after it has ended, and from inside the routine
    /// itself.
    void Stop();
    bool IsRunning() const;

private:
    friend class Routines;
    struct State;
    std::weak_ptr<State> _state;
};

/// Runs routines and delayed calls for one App.
class Routines
{
public:
    Routines();
    ~Routines();
    /// Runs the routine at once up to its first wait. If it has an owner, it ends when the owner is destroyed or the
    /// owner's object is deactivated.
    Running Start(Routine routine, Component* owner = nullptr);
    void StopAll(Component& owner);
    /// Ends all routines and drops all delayed calls.
    void Clear();
    /// Calls `call` once, in the first frame whose game time is past the delay. If it has an owner, the call is dropped
    /// when the owner is destroyed.
    void After(double seconds, std::function<void()> call, Component* owner = nullptr);

    /// Called by App::Frame.
    void RunDue(Wait::Kind moment);
    size_t Count() const;

private:
    void resume(const std::shared_ptr<Running::State>& state);
    bool isDue(Running::State& state, Wait::Kind moment);

    struct Delayed;
    std::vector<std::shared_ptr<Running::State>> _running;
    std::vector<Delayed> _delayed;
};

} // namespace tarnwick
