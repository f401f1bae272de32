#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A sphere that ships cannot enter. The ships check it during their flight.
class PlanetCollider : public Component
{
public:
    /// At scale 1.
    float UnscaledRadius = 0;
    /// The speed at which a ship is pushed out.
    float PushbackVelocity = 0;

    static void Describe(TypeOf<PlanetCollider>& type);
    /// Negative until its first frame.
    float GetCollisionRadius() const { return UnscaledRadius * _maxScale; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    float _maxScale = -1;
};

/// Rotates a planet around its own axis.
class PlanetRotate : public Component
{
public:
    /// A factor for all planets.
    static constexpr float GlobalSpeedup = 1;
    /// In degrees. RotationOrientation is in degrees per second.
    Vector3 InitialOrientation, RotationOrientation, CurrentOrientation;

    static void Describe(TypeOf<PlanetRotate>& type);
    void OnFrame() override;
};

} // namespace tarnwick
