#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A light at the position of its object. Only one sun shines at a time: the active one with the highest intensity.
class Light : public Component
{
public:
    enum class Form
    {
        /// Shines everywhere, along its forward direction.
        Sun,
        Point,
        /// A cone along its forward direction.
        Spot
    };
    Form Kind = Form::Point;
    tarnwick::Colour Colour = tarnwick::Colour::White();
    float Intensity = 1;
    float Range = 25;
    /// The angle of the whole cone, in degrees.
    float SpotAngle = 40;
    /// 0 for no shadows, 1 for black ones. Of all lamps, only the two strongest visible ones cast shadows.
    float ShadowStrength = 0;
    /// For a lamp that only flashes up. On large objects, it never replaces other lamps.
    bool IsBrief = false;

    /// For a spot light: the angle from the centre to the edge, in radians.
    float HalfCone() const;
    /// For a lamp: how important it is for a viewer at this position.
    float WorthFrom(const Vector3& eye) const;

    static void Describe(TypeOf<Light>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
