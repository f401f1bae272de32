#pragma once
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BladeCutArea;

/// Shoots up out of the floor, cuts what is above it and sinks back. How high it is follows from the server's clock and
/// the moment at which it set off. It has a BladeCutArea beside it, and switches itself off when it is down again.
class FloorSpike : public Component
{
public:
    /// Its lowest and highest place, above the one where it started.
    float MinY = 0, MaxY = 0;
    /// Seconds of the thrust, and of sinking back.
    float UpTime = 0, DownTime = 0;
    /// What it sets on fire, and how.
    tarnwick::FireType FireType = tarnwick::FireType::None;

    static void Describe(TypeOf<FloorSpike>& type);

    /// In server time; it may lie ahead.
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
