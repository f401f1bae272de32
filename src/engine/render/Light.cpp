#include "engine/render/Light.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Light::Describe(TypeOf<Light>& type)
{
    type.Field("Kind", &Light::Kind);
    type.Field("Colour", &Light::Colour).Animatable();
    type.Field("Intensity", &Light::Intensity).Animatable();
    type.Field("Range", &Light::Range).AtLeast(0).Animatable();
    type.Field("SpotAngle", &Light::SpotAngle).Range(1, 179).Animatable();
    type.Field("ShadowStrength", &Light::ShadowStrength).Range(0, 1).Animatable();
    type.Field("IsBrief", &Light::IsBrief);
}

float Light::HalfCone() const { return std::clamp(SpotAngle, 1.0f, 179.0f) * 0.5f * DegreesToRadians; }

float Light::WorthFrom(const Vector3& eye) const
{
    const float remote = 1 + Distance(eye, Position()) / Range;
    return Intensity / (remote * remote);
}

void Light::OnEnabled() { Enlist(Shown::Here().Lights, *this); }

void Light::OnDisabled() { Strike(Shown::Here().Lights, *this); }

} // namespace tarnwick
