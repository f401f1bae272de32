#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// A level's sun, sky, fog and colour grading. LevelEditorLightManager chooses among the settings in the scene.
class LevelLightSettings : public Component, public IDropdownOptions, public ICustomHideFields
{
public:
    /// The skyboxes whose look is defined by the fields below.
    static constexpr int ProceduralSkybox = 1, GradientSkybox = 3;

    /// Override settings apply only while this is set.
    bool IsActive = false;

    bool EnableDirectionalLight = false;
    /// Degrees: the height of the sun, and the direction in which it shines.
    float DirectionalRotationX = 0, DirectionalRotationY = 0;
    Colour DirectionalColor = Colour::Clear();
    float DirectionalIntensity = 0, DirectionalShadowStrength = 0;

    bool AmbientUsesSkybox = false;
    Colour AmbientColor = Colour::Clear();

    /// Index into SkyBoxManager::LevelConfigurableSkyboxes.
    int SkyboxIndex = 0;
    float SunSize = 0, SunSizeConvergence = 1, AtmosphereThickness = 0;
    Colour SkyTint = Colour::Clear(), GroundTint = Colour::Clear();
    float SkyExposure = 0;
    Colour SkyColor = Colour::Clear(), HorizonColor = Colour::Clear(), GroundColor = Colour::Clear();
    float SkyTopExponent = 0, SkyBottomExponent = 0, SkyIntensity = 0;

    bool FogEnabled = true;
    Colour FogColor = Colour::Clear();
    float FogStartDistance = 0, FogEndDistance = 0;

    /// Index into PlayerCameraManager::LutTextures, and how much of that look is applied.
    int CameraColorGrading = 0;
    float CameraColorBlend = 0.666f;
    float CameraExposure = 1;

    /// Replaces the level's own settings while it is active.
    bool IsOverrideSettings = false;

    static void Describe(TypeOf<LevelLightSettings>& type);
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    void RestrictLightSettingsVariables();

    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string&) override { return true; }
    bool HasDropDownForValue(const std::string& fieldName) override;
    bool ShouldHideField(const std::string& fieldName) override;
};

} // namespace tarnwick
