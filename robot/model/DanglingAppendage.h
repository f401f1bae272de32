#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A tail, an aerial, a tie: it swings about its z axis when it is moved sideways, and comes to hang straight again.
class DanglingAppendage : public Component
{
public:
    /// Degrees for a unit of movement.
    float ZRotationPerMoveX = 0;
    float MinZRotation = 0, MaxZRotation = 0;
    /// The share of the way back that it goes in a second.
    float DownRotationPerSec = 0;

    static void Describe(TypeOf<DanglingAppendage>& type);

    void OnStarted() override { _lastPosition = Position(); }
    void OnFrame() override;

private:
    Vector3 _lastPosition;
};

} // namespace tarnwick
