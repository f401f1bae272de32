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
/// What a singleton derives from besides `Bases`: nothing when a component is among them.
template <class... Bases>
using ComponentUnlessIn = std::conditional_t<(std::is_base_of_v<Component, Bases> || ...), NoBase, Component>;
} // namespace detail

/// Base of the managers of a scene: `class LevelManager : public Singleton<LevelManager>`. The component created last
/// is the instance; none is ever created on demand, and a destroyed one reads as none. Each App has its own.
///
/// A manager may have further bases: a component class to build on, `Singleton<SceneTransitionManager,
/// GlobalListener>`, or an interface through which the ground asks it something (see Above).
template <class T, class... Bases>
class Singleton : public detail::ComponentUnlessIn<Bases...>, public Bases...
{
public:
    /// Managers start before everybody else.
    static constexpr int StartStage = 0;

    /// While a scene ends any manager may be gone already: test before use.
    static Found<T> Instance() { return App::Current().Kept<detail::Registered<T>>().Instance.Get(); }

    /// A manager that overrides this calls it first.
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

/// For the ground alone, which cannot name the game's managers: the one that answers to an interface of the ground's,
/// or none. The game calls its managers by their own names.
template <class Interface>
Found<Interface> Above()
{
    return App::Current().Kept<detail::Registered<Interface>>().Instance.Get();
}

} // namespace tarnwick
