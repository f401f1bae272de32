#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Spins its object about its own axes.
class Rotator : public Component
{
public:
    /// Degrees a second.
    Vector3 RotationSpeed;
    /// Each axis gets any speed up to that, either way.
    bool IsRandom = false;
    /// Longer than 1: it begins turned by up to so many degrees, either way.
    Vector3 RandomStartRotation;

    static void Describe(TypeOf<Rotator>& type);
    void SetRotationSpeed(const Vector3& newSpeed) { _rotationSpeed = newSpeed; }

    void OnCreated() override;
    void OnFrame() override;

private:
    Vector3 _rotationSpeed;
};

} // namespace tarnwick
