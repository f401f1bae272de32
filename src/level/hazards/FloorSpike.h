#pragma once
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BladeCutArea;

/// Shoots up out of the floor, cuts whatever is above it and sinks back. Its height follows from the server's clock and
/// its start time. It needs a BladeCutArea on the same object, and deactivates itself once it is down again.
class FloorSpike : public Component
{
public:
    /// The lowest and highest position, relative to where it started.
    float MinY = 0, MaxY = 0;
    /// Seconds that it takes to shoot up, and to sink back.
    float UpTime = 0, DownTime = 0;
    /// The kind of fire that it starts on whatever it cuts.
    tarnwick::FireType FireType = tarnwick::FireType::None;

    static void Describe(TypeOf<FloorSpike>& type);

    /// `startTime` is in server time and may be in the future.
    void StabUpWithStartTime(float startTime);
    void SetLocalStartPositionY(float value) { _localStartPositionY = value; }

    void OnCreated() override;
    void OnPhysicsStep() override;

private:
    void setHeight(float height);

    float _startTime = 0;
    bool _wasSpikingUp = false;
    Ref<BladeCutArea> _bladeCutArea;
    float _localStartPositionY = 0;
};

} // namespace tarnwick
