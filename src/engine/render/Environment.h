#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Sky, ambient light and fog of a scene. If there are several, the one that was enabled last is used.
class Environment : public Component
{
public:
    /// Uses one of the sky shaders. Changes to its values take effect immediately.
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
        /// Between FogStart and FogEnd.
        Linear,
        /// Starts at the camera, with FogDensity.
        Exponential
    };
    Thickening FogMode = Thickening::Linear;

    static void Describe(TypeOf<Environment>& type);
    /// Null if the scene has none.
    static Environment* Current();

    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
