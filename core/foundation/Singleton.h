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
/// A manager may have further bases: interfaces by which lower folders know it, `Singleton<GameFlowManager,
/// RunningGame>` (see Neighbour), or a component class to build on, `Singleton<SceneTransitionManager,
/// GlobalListener>`.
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

/// The manager of a higher folder, seen through the interface that this folder offers to lower ones. While there is
/// none, the interface's own neutral answers hold.
template <class Interface>
Interface& Neighbour()
{
    App& app = App::Current();
    if (Interface* there = app.Kept<detail::Registered<Interface>>().Instance)
        return *there;
    return app.Kept<Interface>();
}

} // namespace tarnwick
