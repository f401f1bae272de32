/*
 * Destroys the object in the first frame after a deadline, which OnStarted sets through
 * SetWaitTime; a later call of SetWaitTime replaces it.
 */
#include "presentation/effects/DestroyAfterWait.h"
#include "engine/world/App.h"

namespace tarnwick
{

void DestroyAfterWait::Describe(TypeOf<DestroyAfterWait>& type) { type.Field("WaitTime", &DestroyAfterWait::WaitTime); }

void DestroyAfterWait::SetWaitTime(float waitTime)
{
    WaitTime = waitTime;
    _timeToDestroy = Time().Now + waitTime;
}

void DestroyAfterWait::OnFrame()
{
    if (Time().Now > _timeToDestroy)
        Self().Destroy();
}

} // namespace tarnwick
