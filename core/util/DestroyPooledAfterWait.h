#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Gives a pooled instance back after a while. Its pool must set AddPoolReference.
class DestroyPooledAfterWait : public Component
{
public:
    /// In game time; replaces a countdown that is under way.
    void StartCountdown(float countdown);
    void StopCountdown() { _timeToDestroy = -1; }
    void OnFrame() override;

private:
    double _timeToDestroy = -1;
};

} // namespace tarnwick
