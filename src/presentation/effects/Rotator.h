#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Rotates its object around its own axes.
class Rotator : public Component
{
public:
    /// Degrees per second.
    Vector3 RotationSpeed;
    /// If true, each axis gets a random speed up to that value, in either direction.
    bool IsRandom = false;
    /// If longer than 1, the object starts with a random rotation of up to that many degrees, in either direction.
    Vector3 RandomStartRotation;

    static void Describe(TypeOf<Rotator>& type);
    void SetRotationSpeed(const Vector3& newSpeed) { _rotationSpeed = newSpeed; }

    void OnCreated() override;
    void OnFrame() override;

private:
    Vector3 _rotationSpeed;
};

} // namespace tarnwick
