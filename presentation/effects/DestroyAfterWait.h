#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Ends its object some time after it has started.
class DestroyAfterWait : public Component
{
public:
    /// Seconds of game time.
    float WaitTime = 0;

    static void Describe(TypeOf<DestroyAfterWait>& type);
    /// Counted from now.
    void SetWaitTime(float waitTime);

    void OnStarted() override { SetWaitTime(WaitTime); }
    void OnFrame() override;

private:
    double _timeToDestroy = 0;
};

} // namespace tarnwick
