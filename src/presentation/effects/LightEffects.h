#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Fades in the light on its object whenever the object appears.
class Light_FadeIn_Intensity : public Component
{
public:
    /// Increase per frame.
    float speed = 0.05f;

    static void Describe(TypeOf<Light_FadeIn_Intensity>& type);
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    float _maxIntensity = 0;
};

/// Varies the light on its object between two intensities.
class Light_Flicker : public Component
{
public:
    float minLightIntensity = 1, maxLightIntensity = 3;
    /// Maximum change per frame.
    float smoothDrift = 0.3f;

    static void Describe(TypeOf<Light_Flicker>& type);
    void OnEnabled() override { _currentIntensity = maxLightIntensity; }
    void OnFrame() override;

private:
    float _currentIntensity = 0;
};

} // namespace tarnwick
