#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Turns its object towards a target, fast at first and then more slowly.
class CameraRotateToTarget : public Component
{
public:
    Ref<Object> Target;

    void OnFrame() override
    {
        if (!Target)
            return;
        const Vector3 angles = Self().LocalEuler();
        const float left = DeltaAngle(angles.Y, YawOf(Target->Position() - Position()));
        Self().SetLocalEuler({angles.X, angles.Y + left * Time().Delta * 5, angles.Z});
    }
};

} // namespace tarnwick
