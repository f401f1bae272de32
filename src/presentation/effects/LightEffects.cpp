/*
 * Drives the intensity of the Light on the same object, which must exist while these components
 * run. The fade climbs from 0 to the intensity that OnEnabled found. The flicker takes a random
 * walk that starts at its upper limit.
 */
#include "presentation/effects/LightEffects.h"
#include "engine/render/Light.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Light_FadeIn_Intensity::Describe(TypeOf<Light_FadeIn_Intensity>& type)
{
    type.Field("speed", &Light_FadeIn_Intensity::speed);
}

void Light_FadeIn_Intensity::OnEnabled() { _maxIntensity = std::exchange(Find<Light>()->Intensity, 0.0f); }

void Light_FadeIn_Intensity::OnDisabled()
{
    // Otherwise the next fade would end where this one was interrupted.
    if (Light* light = Find<Light>())
        light->Intensity = _maxIntensity;
}

void Light_FadeIn_Intensity::OnFrame()
{
    // With the default speed this adds 3 per second, so a light of 3 takes one second. The last
    // step may end slightly above the maximum.
    if (Light& light = *Find<Light>(); light.Intensity < _maxIntensity)
        light.Intensity += speed * 60 * Time().Delta; // for frames of 1/60 s
}

void Light_Flicker::Describe(TypeOf<Light_Flicker>& type)
{
    type.Field("minLightIntensity", &Light_Flicker::minLightIntensity);
    type.Field("maxLightIntensity", &Light_Flicker::maxLightIntensity);
    type.Field("smoothDrift", &Light_Flicker::smoothDrift);
}

void Light_Flicker::OnFrame()
{
    // With the defaults, 3 can be followed by 2.7 to 3, and 2 by 1.7 to 2.3.
    _currentIntensity = Shown::Here().Chance.Float(std::max(_currentIntensity - smoothDrift, minLightIntensity),
                                                   std::min(_currentIntensity + smoothDrift, maxLightIntensity));
    Find<Light>()->Intensity = _currentIntensity;
}

} // namespace tarnwick
