#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Runs routines for code that has no component to run them on. They live in an object of the current scene, which is
/// made when it is needed and ends with the scene.
class StaticRoutineRunner : public Component
{
public:
    static Running StartStaticRoutine(Routine routine);
    static void StopStaticRoutine(Running& routine) { routine.Stop(); }
    /// Routines that want the runner gone once nobody uses it call this as their last step.
    static void CleanUpRunnerIfDone();
};

} // namespace tarnwick
