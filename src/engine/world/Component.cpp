/*
 * Passes a component's wishes on to the App: enabling, frame steps and destruction go to World,
 * routines and delays to Routines with this component as their owner.
 */
#include "engine/world/App.h"

namespace tarnwick
{

Component::~Component() = default;

void Component::SetEnabled(bool enabled)
{
    if (_enabled == enabled)
        return;
    _enabled = enabled;
    // Before OnCreated has been started, only the flag is stored.
    if (IsAlive() && _created)
        App::Current().World.refresh(*this);
}

void Component::EndFrameSteps()
{
    _wantsFrames = false;
    App::Current().World.unlist(*this, static_cast<int>(World::Step::Frame));
}

void Component::Destroy()
{
    if (!IsAlive() || _doomed)
        return;
    // The flag keeps a second Destroy from queueing the component twice.
    _doomed = true;
    App::Current().World._doomedComponents.emplace_back(this);
}

void Component::DestroyNow()
{
    if (IsAlive())
        App::Current().World.end(*this);
}

Running Component::Start(Routine routine) { return App::Current().Routines.Start(std::move(routine), this); }

void Component::StopRoutines() { App::Current().Routines.StopAll(*this); }

void Component::After(double seconds, std::function<void()> call)
{
    App::Current().Routines.After(seconds, std::move(call), this);
}

} // namespace tarnwick
