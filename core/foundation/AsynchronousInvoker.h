#pragma once
#include <functional>
#include <mutex>

namespace tarnwick
{

/// Counts releases down, on whatever thread they come.
class AsynchronousInvokerBase
{
public:
    /// Throws std::invalid_argument for less than one.
    explicit AsynchronousInvokerBase(int maxCount);

protected:
    /// True for the last release that is expected, and only once.
    bool TryRelease();

private:
    int _maxCount;
    std::mutex _lock;
};

/// Calls back at the last of so many releases, with the arguments of that one, on its thread.
template <class... A>
class AsynchronousInvoker : public AsynchronousInvokerBase
{
public:
    AsynchronousInvoker(int maxCount, std::function<void(A...)> onLastRelease)
        : AsynchronousInvokerBase(maxCount), _onRelease(std::move(onLastRelease))
    {
    }
    void Release(A... arguments)
    {
        if (TryRelease() && _onRelease)
            _onRelease(std::forward<A>(arguments)...);
    }

private:
    std::function<void(A...)> _onRelease;
};

} // namespace tarnwick
