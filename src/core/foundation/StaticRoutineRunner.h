#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Runs routines for code that has no component to run them on. They run on an object of the current scene, which is
/// created on demand and ends with the scene.
class StaticRoutineRunner : public Component
{
public:
    static Running StartStaticRoutine(Routine routine);
    static void StopStaticRoutine(Running& routine) { routine.Stop(); }
    /// Call this as the last step of a routine to remove the runner if no other routine uses it.
    static void CleanUpRunnerIfDone();
};

} // namespace tarnwick
