/*
 * Starts routines on one shared component and counts them, so that the component can be destroyed
 * when the last one calls CleanUpRunnerIfDone.
 */
#include "core/foundation/StaticRoutineRunner.h"

namespace tarnwick
{

namespace
{
struct Runner
{
    Ref<StaticRoutineRunner> Component;
    int RoutinesRunning = 0;
};
} // namespace

Running StaticRoutineRunner::StartStaticRoutine(Routine routine)
{
    App& app = App::Current();
    Runner& runner = app.Kept<Runner>();
    if (!runner.Component)
    {
        runner.Component = app.World.Create("StaticRoutineRunner").Add<StaticRoutineRunner>();
        runner.RoutinesRunning = 0; // those of the previous scene ended with it
    }
    ++runner.RoutinesRunning;
    return runner.Component->Start(std::move(routine));
}

void StaticRoutineRunner::CleanUpRunnerIfDone()
{
    Runner& runner = App::Current().Kept<Runner>();
    // With two routines started, the first call takes the count from 2 to 1 and the runner stays;
    // the second reaches 0.
    if (--runner.RoutinesRunning == 0 && runner.Component)
        runner.Component->Self().DestroyNow();
}

} // namespace tarnwick
