#include "level/light/LevelLightSettings.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "flow/GameModeManager.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/light/SkyBoxManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

void LevelLightSettings::Describe(TypeOf<LevelLightSettings>& type)
{
    using Self = LevelLightSettings;
    const IncludeInLevelEditor animated{.CanBeAnimated = true}, showsOthers{.ChangesFieldVisibility = true};
    const auto between = [](float least, float most)
    { return IncludeInLevelEditor{.MinValue = least, .MaxValue = most, .CanBeAnimated = true}; };
    type.Field("IsActive", &Self::IsActive).IncludeInLevelEditor(animated);
    type.Field("EnableDirectionalLight", &Self::EnableDirectionalLight).IncludeInLevelEditor(showsOthers);
    type.Field("DirectionalRotationX", &Self::DirectionalRotationX).IncludeInLevelEditor(animated);
    type.Field("DirectionalRotationY", &Self::DirectionalRotationY).IncludeInLevelEditor(animated);
    type.Field("DirectionalColor", &Self::DirectionalColor).IncludeInLevelEditor();
    type.Field("DirectionalIntensity", &Self::DirectionalIntensity).IncludeInLevelEditor(between(0, 100));
    type.Field("DirectionalShadowStrength", &Self::DirectionalShadowStrength).IncludeInLevelEditor(between(0, 1));
    type.Field("AmbientUsesSkybox", &Self::AmbientUsesSkybox).IncludeInLevelEditor(showsOthers);
    type.Field("AmbientColor", &Self::AmbientColor).IncludeInLevelEditor();
    type.Field("SkyboxIndex", &Self::SkyboxIndex).IncludeInLevelEditor(showsOthers);
    type.Field("SunSize", &Self::SunSize).IncludeInLevelEditor(between(0, 1));
    type.Field("SunSizeConvergence", &Self::SunSizeConvergence).IncludeInLevelEditor(between(1, 10));
    type.Field("AtmosphereThickness", &Self::AtmosphereThickness).IncludeInLevelEditor(between(0, 5));
    type.Field("SkyTint", &Self::SkyTint).IncludeInLevelEditor();
    type.Field("GroundTint", &Self::GroundTint).IncludeInLevelEditor();
    type.Field("SkyExposure", &Self::SkyExposure).IncludeInLevelEditor(between(0, 8));
    type.Field("SkyColor", &Self::SkyColor).IncludeInLevelEditor();
    type.Field("HorizonColor", &Self::HorizonColor).IncludeInLevelEditor();
    type.Field("GroundColor", &Self::GroundColor).IncludeInLevelEditor();
    type.Field("SkyTopExponent", &Self::SkyTopExponent).IncludeInLevelEditor(between(0, 100));
    type.Field("SkyBottomExponent", &Self::SkyBottomExponent).IncludeInLevelEditor(between(0, 100));
    type.Field("SkyIntensity", &Self::SkyIntensity).IncludeInLevelEditor(between(0, 10));
    type.Field("FogEnabled", &Self::FogEnabled).IncludeInLevelEditor(showsOthers);
    type.Field("FogColor", &Self::FogColor).IncludeInLevelEditor();
    type.Field("FogStartDistance", &Self::FogStartDistance).IncludeInLevelEditor(animated);
    type.Field("FogEndDistance", &Self::FogEndDistance).IncludeInLevelEditor(animated);
    type.Field("CameraColorGrading", &Self::CameraColorGrading).IncludeInLevelEditor();
    type.Field("CameraColorBlend", &Self::CameraColorBlend).IncludeInLevelEditor(between(0, 1));
    type.Field("CameraExposure", &Self::CameraExposure).IncludeInLevelEditor(between(0, 1000));
    type.Field("IsOverrideSettings", &Self::IsOverrideSettings);
}

void LevelLightSettings::OnStarted()
{
    LevelEditorLightManager& lights = *LevelEditorLightManager::Instance();
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (placed && GameModeManager::IsInLevelEditor())
    {
        placed->AddValueChangedListener({lights, [&lights](const std::string&) { lights.RefreshLightInScene(false); }});
        if (!IsOverrideSettings)
            placed->MakeObjectUnDeletable();
        lights.RefreshLightInScene(false);
    }
    if (placed && !LevelEditorScreenshotManager::IsTakingScreenshots())
    {
        const ObjectPlacedInLevel::FieldListener refresh(lights, [&lights](const std::string&)
                                                         { lights.RefreshLightInSceneNextFrame(); });
        placed->AddFloatValueAnimationChangedListener(refresh);
        placed->AddBoolValueAnimationChangedListener(refresh);
    }
    lights.AddLightSettingInScene(*this);
}

void LevelLightSettings::OnEnabled()
{
    if (IsOverrideSettings)
        LevelEditorLightManager::Instance()->RefreshLightInSceneNextFrame();
}

void LevelLightSettings::OnDisabled()
{
    // Otherwise, the light of a section would remain after the section has been hidden.
    if (LevelEditorLightManager* lights = LevelEditorLightManager::Instance(); lights && IsOverrideSettings)
        lights->RefreshLightInSceneNextFrame();
}

void LevelLightSettings::OnDestroyed()
{
    if (LevelEditorLightManager* lights = LevelEditorLightManager::Instance(); lights && !lights->IsDoomed())
        lights->RemoveLightSettingInScene(*this);
}

void LevelLightSettings::RestrictLightSettingsVariables()
{
    SunSizeConvergence = std::clamp(SunSizeConvergence, 1.0f, 10.0f);
}

bool LevelLightSettings::HasDropDownForValue(const std::string& fieldName)
{
    return fieldName == "SkyboxIndex" || fieldName == "CameraColorGrading";
}

std::vector<DropdownOptionData> LevelLightSettings::GetDropdownOptions(const std::string& fieldName)
{
    std::vector<DropdownOptionData> options;
    if (fieldName == "CameraColorGrading")
    {
        for (const ColorGradingLutTextureDescription& look : PlayerCameraManager::Instance()->LutTextures)
            options.push_back({EnumName(look.TextureID)});
        return options;
    }
    for (const auto& sky : SkyBoxManager::Instance()->LevelConfigurableSkyboxes)
        options.push_back({options.empty()                      ? "Default"
                           : options.size() == ProceduralSkybox ? "Procedural"
                           : options.size() == GradientSkybox   ? "Gradient"
                           : sky                                ? sky->Path.substr(sky->Path.rfind('/') + 1)
                                                                : ""});
    return options;
}

bool LevelLightSettings::ShouldHideField(const std::string& fieldName)
{
    const auto isOneOf = [&](std::initializer_list<std::string_view> names)
    { return std::ranges::count(names, fieldName) > 0; };
    if (isOneOf({"FogColor", "FogStartDistance", "FogEndDistance"}))
        return !FogEnabled;
    if (isOneOf({"SunSize", "SunSizeConvergence", "SkyTint", "GroundTint", "SkyExposure", "AtmosphereThickness"}))
        return SkyboxIndex != ProceduralSkybox;
    if (isOneOf({"SkyColor", "HorizonColor", "GroundColor", "SkyTopExponent", "SkyBottomExponent", "SkyIntensity"}))
        return SkyboxIndex != GradientSkybox;
    if (fieldName.starts_with("Directional"))
        return !EnableDirectionalLight;
    if (fieldName == "AmbientColor")
        return AmbientUsesSkybox;
    return fieldName == "IsActive" && !IsOverrideSettings;
}

} // namespace tarnwick
