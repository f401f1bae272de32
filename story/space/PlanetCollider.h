#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A ball that no ship can enter; their flight asks for it.
class PlanetCollider : public Component
{
public:
    /// At scale 1.
    float UnscaledRadius = 0;
    /// How fast a ship is thrown out.
    float PushbackVelocity = 0;

    static void Describe(TypeOf<PlanetCollider>& type);
    /// Below zero until its first frame.
    float GetCollisionRadius() const { return UnscaledRadius * _maxScale; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    float _maxScale = -1;
};

/// Turns about itself.
class PlanetRotate : public Component
{
public:
    /// Of all planets.
    static constexpr float GlobalSpeedup = 1;
    /// In degrees; the second in degrees a second.
    Vector3 InitialOrientation, RotationOrientation, CurrentOrientation;

    static void Describe(TypeOf<PlanetRotate>& type);
    void OnFrame() override;
};

} // namespace tarnwick
