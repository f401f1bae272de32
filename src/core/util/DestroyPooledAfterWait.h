#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Returns a pooled instance to its pool after a delay. The pool must have AddPoolReference set.
class DestroyPooledAfterWait : public Component
{
public:
    /// In game time. Replaces a running countdown.
    void StartCountdown(float countdown);
    void StopCountdown() { _timeToDestroy = -1; }
    void OnFrame() override;

private:
    double _timeToDestroy = -1;
};

} // namespace tarnwick
