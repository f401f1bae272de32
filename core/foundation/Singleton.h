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
} // namespace detail

/// Base of the managers of a scene: `class LevelManager : public Singleton<LevelManager>`. The component created last
/// is the instance; none is ever created on demand, and a destroyed one reads as none. Each App has its own. A manager
/// may also answer for interfaces by which lower folders know it: `Singleton<GameFlowManager, RunningGame>`; see
/// Neighbour.
template <class T, class... Interfaces>
class Singleton : public Component, public Interfaces...
{
public:
    /// Managers start before everybody else.
    static constexpr int StartStage = 0;

    /// While a scene ends any manager may be gone already: test before use.
    static Found<T> Instance() { return App::Current().Kept<detail::Registered<T>>().Instance.Get(); }

    /// A manager that overrides this calls it first.
    void OnCreated() override
    {
        App& app = App::Current();
        app.Kept<detail::Registered<T>>().Instance = static_cast<T*>(this);
        ((app.Kept<detail::Registered<Interfaces>>().Instance = static_cast<Interfaces*>(this)), ...);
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
