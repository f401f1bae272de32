#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Destroys its object some seconds after its start.
class DestroyAfterWait : public Component
{
public:
    float WaitTime = 0;

    static void Describe(TypeOf<DestroyAfterWait>& type);
    /// Counts from the time of the call.
    void SetWaitTime(float waitTime);
    void OnStarted() override { SetWaitTime(WaitTime); }
    void OnFrame() override;

private:
    double _timeToDestroy = 0;
};

} // namespace tarnwick
