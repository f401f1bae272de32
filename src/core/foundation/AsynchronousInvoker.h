#pragma once
#include <functional>
#include <mutex>

namespace tarnwick
{

/// Counts down releases. Thread-safe.
class AsynchronousInvokerBase
{
public:
    /// Throws std::invalid_argument if `maxCount` is less than 1.
    explicit AsynchronousInvokerBase(int maxCount);

protected:
    /// Returns true only for the last expected release.
    bool TryRelease();

private:
    int _maxCount;
    std::mutex _lock;
};

/// Calls its callback on the last of `maxCount` releases, on the thread of that release and with its arguments.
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
