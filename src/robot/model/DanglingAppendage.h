#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A tail, an aerial or a tie. It swings about its z axis when it is moved sideways, and then settles back to hang
/// straight.
class DanglingAppendage : public Component
{
public:
    /// Degrees per unit of movement.
    float ZRotationPerMoveX = 0;
    float MinZRotation = 0, MaxZRotation = 0;
    /// Fraction of the way back that it covers per second.
    float DownRotationPerSec = 0;

    static void Describe(TypeOf<DanglingAppendage>& type);

    void OnStarted() override { _lastPosition = Position(); }
    void OnFrame() override;

private:
    Vector3 _lastPosition;
};

} // namespace tarnwick
