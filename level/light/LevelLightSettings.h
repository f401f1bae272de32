#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// A level's sun, sky, fog and grading. LevelEditorLightManager chooses among those that are in the scene.
class LevelLightSettings : public Component, public IDropdownOptions, public ICustomHideFields
{
public:
    /// The two skies that take their looks from here.
    static constexpr int ProceduralSkybox = 1, GradientSkybox = 3;

    /// An override counts only while this is set.
    bool IsActive = false;

    bool EnableDirectionalLight = false;
    /// Degrees: how high the sun stands, and where it shines to.
    float DirectionalRotationX = 0, DirectionalRotationY = 0;
    Colour DirectionalColor = Colour::Clear();
    float DirectionalIntensity = 0, DirectionalShadowStrength = 0;

    bool AmbientUsesSkybox = false;
    Colour AmbientColor = Colour::Clear();

    /// Among SkyBoxManager::LevelConfigurableSkyboxes.
    int SkyboxIndex = 0;
    float SunSize = 0, SunSizeConvergence = 1, AtmosphereThickness = 0;
    Colour SkyTint = Colour::Clear(), GroundTint = Colour::Clear();
    float SkyExposure = 0;
    Colour SkyColor = Colour::Clear(), HorizonColor = Colour::Clear(), GroundColor = Colour::Clear();
    float SkyTopExponent = 0, SkyBottomExponent = 0, SkyIntensity = 0;

    bool FogEnabled = true;
    Colour FogColor = Colour::Clear();
    float FogStartDistance = 0, FogEndDistance = 0;

    /// Among PlayerCameraManager::LutTextures, and how much of it shows.
    int CameraColorGrading = 0;
    float CameraColorBlend = 0.666f;
    float CameraExposure = 1;

    /// It takes the place of the level's own while it is active.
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
