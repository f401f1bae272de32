#pragma once
#include "engine/world/Ref.h"
#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

namespace tarnwick
{

namespace detail
{
/// Logs the exception being handled, with the trail of running callbacks.
void LogFailure();
} // namespace detail

/// A target and one of its methods. Two callbacks with the same target and method are equal, so a listener can be
/// removed with a newly built one. If the target is Living, the callback does nothing once the target is gone. A lambda
/// fits too, but equals only its own copies.
template <class... Args>
class Callback
{
public:
    Callback() = default;
    template <class T, class C>
    requires std::is_base_of_v<C, T> Callback(T* target, void (C::*method)(Args...)) : _plain(static_cast<C*>(target))
    {
        static_assert(sizeof(method) <= sizeof(_method));
        if constexpr (std::is_base_of_v<Living, T>)
            _owner = static_cast<Living*>(target), _owned = true;
        std::memcpy(_method, &method, sizeof(method));
        _call = [](const Callback& self, Args... args)
        {
            void (C::*call)(Args...);
            std::memcpy(&call, self._method, sizeof(call));
            (static_cast<C*>(self._plain)->*call)(std::forward<Args>(args)...);
        };
    }
    template <class F>
    requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Callback>) Callback(F call)
    {
        _function = std::make_shared<std::function<void(Args...)>>(std::move(call));
        _plain = _function.get();
        _call = [](const Callback& self, Args... args) { (*self._function)(std::forward<Args>(args)...); };
    }
    /// A lambda that is no longer called once `owner` is gone.
    template <class F>
    Callback(Living& owner, F call) : Callback(std::move(call))
    {
        _owner = owner, _owned = true;
    }

    /// True unless the callback is empty or its owner is gone.
    explicit operator bool() const { return _call && (!_owned || _owner.Get()); }
    void operator()(Args... args) const
    {
        if (*this)
            _call(*this, std::forward<Args>(args)...);
    }
    bool operator==(const Callback& o) const
    {
        return _plain == o._plain && _owner == o._owner && std::memcmp(_method, o._method, sizeof(_method)) == 0;
    }
    Living* Owner() const { return _owner.Get(); }

private:
    void* _plain = nullptr;
    char _method[2 * sizeof(void*)] = {};
    void (*_call)(const Callback&, Args...) = nullptr;
    Ref<Living> _owner;
    bool _owned = false;
    std::shared_ptr<std::function<void(Args...)>> _function;
};

/// A list of callbacks. Calling the signal calls, in order, every listener that was there when the call began and has
/// not been removed since. If a listener throws, the exception is logged and the others are still called. Listeners may
/// be added and removed during the call.
template <class... Args>
class Signal
{
public:
    void Add(Callback<Args...> listener)
    {
        // Clean up here as well: some signals are rarely called, while scenes keep adding listeners.
        if (_listeners.size() == _listeners.capacity())
            forgetDead();
        _listeners.push_back(std::move(listener));
    }
    template <class T, class C>
    void Add(T* target, void (C::*method)(Args...))
    {
        Add(Callback<Args...>(target, method));
    }
    /// Removes one registration, the latest.
    void Remove(const Callback<Args...>& listener)
    {
        for (size_t i = _listeners.size(); i-- > 0;)
            if (_listeners[i] == listener)
            {
                _listeners.erase(_listeners.begin() + static_cast<ptrdiff_t>(i));
                return;
            }
    }
    template <class T, class C>
    void Remove(T* target, void (C::*method)(Args...))
    {
        Remove(Callback<Args...>(target, method));
    }
    void Clear() { _listeners.clear(); }
    bool IsEmpty() const { return _listeners.empty(); }
    size_t Count() const { return _listeners.size(); }

    void operator()(Args... args)
    {
        if (_listeners.empty())
            return;
        forgetDead();
        auto listeners = _listeners;
        for (const Callback<Args...>& listener : listeners)
        {
            try
            {
                if (std::find(_listeners.begin(), _listeners.end(), listener) != _listeners.end())
                    listener(args...);
            }
            catch (...)
            {
                detail::LogFailure();
            }
        }
    }

private:
    void forgetDead()
    {
        std::erase_if(_listeners, [](const Callback<Args...>& listener) { return !listener; });
    }

    std::vector<Callback<Args...>> _listeners;
};

} // namespace tarnwick
