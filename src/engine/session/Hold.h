#pragma once
#include <utility>

namespace tarnwick
{

/// A counted reference to an event or a command. The object returns to its pool when nobody holds it any more. To keep
/// one beyond the call that passed it to you, store a Hold.
template <class T>
class Hold
{
public:
    Hold() = default;
    Hold(T* target) : _target(target)
    {
        if (_target)
            AddHold(*_target);
    }
    Hold(T& target) : Hold(&target) {}
    Hold(const Hold& other) : Hold(other._target) {}
    Hold(Hold&& other) noexcept : _target(std::exchange(other._target, nullptr)) {}
    Hold& operator=(Hold other) noexcept
    {
        std::swap(_target, other._target);
        return *this;
    }
    ~Hold()
    {
        if (_target)
            DropHold(*_target);
    }

    T* Get() const { return _target; }
    T* operator->() const { return _target; }
    T& operator*() const { return *_target; }
    explicit operator bool() const { return _target != nullptr; }
    friend bool operator==(const Hold& a, const Hold& b) { return a._target == b._target; }

private:
    T* _target = nullptr;
};

} // namespace tarnwick
