/*
 * Waits until the stored time has passed, then stops the countdown before giving the instance
 * back, so that a reused one starts idle.
 */
#include "core/util/DestroyPooledAfterWait.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/world/App.h"

namespace tarnwick
{

void DestroyPooledAfterWait::StartCountdown(float countdown) { _timeToDestroy = Time().Now + countdown; }

void DestroyPooledAfterWait::OnFrame()
{
    if (_timeToDestroy <= 0 || Time().Now <= _timeToDestroy)
        return;
    StopCountdown();
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
}

} // namespace tarnwick
