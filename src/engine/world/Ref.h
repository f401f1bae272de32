#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace tarnwick
{

/// Thrown when a reference is used that is null or whose target is gone. The code that runs callbacks catches and logs
/// it.
class MissingReference : public std::runtime_error
{
public:
    explicit MissingReference(const char* what = "a null reference was used") : std::runtime_error(what) {}
};

class Living;

/// The part of a Living that outlives it, as long as references to it exist.
struct Life
{
    Living* Target;
    /// Never reused, so maps stay correct and in a stable order even if their keys are gone.
    uint64_t Number;
    uint32_t References = 0;
    bool Alive = true;
    /// While a tree is being copied: the copy of the target.
    Living* Copy = nullptr;
};

/// Anything a Ref can refer to: objects and components. For the game it is gone once OnDestroyed has run. Its memory is
/// freed at the end of the frame, so callers further up the stack can still touch it safely.
class Living
{
public:
    Living() = default;
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living();

    Life* Lives() const;
    Life* LifeIfAny() const { return _life; }
    bool IsAlive() const { return _alive; }

protected:
    void EndLife();

private:
    mutable Life* _life = nullptr;
    bool _alive = true;
};

void Release(Life* life);

/// A reference to an object or component, or to an interface that one implements. It reads as null once its target is
/// gone, and using it then throws MissingReference. Use it for members, captures, lists and anything that is kept
/// across a callback, a wait or a frame.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) { set(target); }
    Ref(T& target) { set(&target); }
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : _target(other._target), _life(other._life)
    {
        hold();
    }
    Ref(const Ref& other) : _target(other._target), _life(other._life) { hold(); }
    Ref(Ref&& other) noexcept : _target(other._target), _life(other._life)
    {
        other._target = nullptr, other._life = nullptr;
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(_target, other._target);
        std::swap(_life, other._life);
        return *this;
    }
    ~Ref()
    {
        if (_life && --_life->References == 0)
            Release(_life);
    }

    /// The target, or null if there is none.
    T* Get() const { return _life && _life->Alive ? _target : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        T* target = Get();
        if (!target)
            throw MissingReference();
        return *target;
    }
    /// 0 for null; otherwise a number that no other target ever has.
    uint64_t Number() const { return _life ? _life->Number : 0; }

    /// Compares identities, even after the target is gone. To check whether there is a target, write `if (ref)`.
    friend bool operator==(const Ref& a, const Ref& b) { return a._life == b._life; }
    friend auto operator<=>(const Ref& a, const Ref& b) { return a.Number() <=> b.Number(); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }
    template <class U>
    requires std::is_convertible_v<U*, const T*>
    friend bool operator==(const Ref& a, U* b) { return a.Get() == b; }

private:
    template <class U>
    friend class Ref;
    void hold() const
    {
        if (_life)
            ++_life->References;
    }
    void set(T* target)
    {
        if (!target)
            return;
        const Living* living;
        if constexpr (std::is_base_of_v<Living, T>)
            living = target;
        else
            living = dynamic_cast<const Living*>(target);
        if (!living || !living->IsAlive())
            return;
        _target = target;
        _life = living->Lives();
        hold();
    }

    T* _target = nullptr;
    Life* _life = nullptr;
};

/// The result of a search, or null. Use it at once; to keep it, store it in a Ref.
template <class T>
class Found
{
public:
    Found() = default;
    Found(T* target) : _target(target) {}
    operator T*() const { return _target; }
    template <class U>
    requires(std::is_convertible_v<T*, U*>) operator Ref<U>() const { return Ref<U>(_target); }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!_target)
            throw MissingReference("something that was looked up does not exist");
        return *_target;
    }

private:
    T* _target = nullptr;
};

} // namespace tarnwick

template <class T>
struct std::hash<tarnwick::Ref<T>>
{
    size_t operator()(const tarnwick::Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Number()); }
};
