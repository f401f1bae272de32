#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Sky, ambient light and fog of a scene. The one that was enabled last counts.
class Environment : public Component
{
public:
    /// With one of the sky shaders. Values changed on it show at once.
    std::shared_ptr<Material> Sky;
    bool AmbientFromSky = true;
    Colour AmbientColour{0.25f, 0.28f, 0.35f};
    float AmbientIntensity = 1;
    bool FogEnabled = false;
    Colour FogColour{0.1f, 0.12f, 0.16f};
    float FogStart = 60, FogEnd = 300;
    float FogDensity = 0.003f;
    enum class Thickening
    {
        /// From FogStart to FogEnd.
        Linear,
        /// By FogDensity, from the eye on.
        Exponential
    };
    Thickening FogMode = Thickening::Linear;

    static void Describe(TypeOf<Environment>& type);
    /// Null when the scene has none.
    static Environment* Current();

    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
