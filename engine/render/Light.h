#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A light where its object is. One sun shines at a time: the active one of the highest intensity.
class Light : public Component
{
public:
    enum class Form
    {
        /// From everywhere along its forward direction.
        Sun,
        Point,
        /// A cone along its forward direction.
        Spot
    };
    Form Kind = Form::Point;
    tarnwick::Colour Colour = tarnwick::Colour::White();
    float Intensity = 1;
    float Range = 25;
    /// The whole cone, in degrees.
    float SpotAngle = 40;
    /// 0 casts none, 1 black ones. Of lamps, only the two strongest in sight cast any.
    float ShadowStrength = 0;

    /// Of a spot light, in radians: from its middle to the edge.
    float HalfCone() const;
    /// Of a lamp: how much it matters to who looks from there.
    float WorthFrom(const Vector3& eye) const;

    static void Describe(TypeOf<Light>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
