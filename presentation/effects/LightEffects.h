#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Brings the light on its object up from nothing whenever it appears.
class Light_FadeIn_Intensity : public Component
{
public:
    /// So much a frame.
    float speed = 0.05f;

    static void Describe(TypeOf<Light_FadeIn_Intensity>& type);
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    float _maxIntensity = 0;
};

/// Lets the light on its object wander between two strengths.
class Light_Flicker : public Component
{
public:
    float minLightIntensity = 1, maxLightIntensity = 3;
    /// The most that it changes in a frame.
    float smoothDrift = 0.3f;

    static void Describe(TypeOf<Light_Flicker>& type);
    void OnEnabled() override { _currentIntensity = maxLightIntensity; }
    void OnFrame() override;

private:
    float _currentIntensity = 0;
};

} // namespace tarnwick
