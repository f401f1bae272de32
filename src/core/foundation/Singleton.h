#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

namespace detail
{
template <class T>
struct Registered
{
    Ref<T> Instance;
};
struct NoBase
{
};
/// What a singleton derives from in addition to `Bases`: nothing if one of them is already a component.
template <class... Bases>
using ComponentUnlessIn = std::conditional_t<(std::is_base_of_v<Component, Bases> || ...), NoBase, Component>;
} // namespace detail

/// Base of a scene's managers: `class LevelManager : public Singleton<LevelManager>`. The most recently created
/// component is the instance. It is never created on demand, and once destroyed it reads as null. Each App has its own
/// instance.
///
/// A manager can have further bases: a component class to build on, as in `Singleton<SceneTransitionManager,
/// GlobalListener>`, or an interface through which the ground layer reaches it (see Above).
template <class T, class... Bases>
class Singleton : public detail::ComponentUnlessIn<Bases...>, public Bases...
{
public:
    /// Managers start before all other components.
    static constexpr int StartStage = 0;

    /// While a scene ends, any manager may already be gone, so check for null then.
    static Found<T> Instance() { return App::Current().Kept<detail::Registered<T>>().Instance.Get(); }

    /// Overrides must call this first.
    void OnCreated() override
    {
        answerAs<T>(static_cast<T*>(this));
        (answerAs<Bases>(this), ...);
    }

private:
    template <class Role>
    static void answerAs(Role* self)
    {
        if constexpr (std::is_same_v<Role, T> || !std::is_base_of_v<Component, Role>)
            App::Current().Kept<detail::Registered<Role>>().Instance = self;
    }
};

/// Only for the ground layer, which cannot name the game's managers. Returns the manager that implements this interface
/// of the ground layer, or null. The game itself uses its managers' own names.
template <class Interface>
Found<Interface> Above()
{
    return App::Current().Kept<detail::Registered<Interface>>().Instance.Get();
}

} // namespace tarnwick
