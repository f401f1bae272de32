#include "level/light/SkyBoxManager.h"
#include "engine/render/Environment.h"
#include "level/light/LevelLightSettings.h"

namespace tarnwick
{

void SkyBoxManager::Describe(TypeOf<SkyBoxManager>& type)
{
    type.Field("Chapter3AmbientColor", &SkyBoxManager::Chapter3AmbientColor);
    type.Field("Chapter2FogEndDistance", &SkyBoxManager::Chapter2FogEndDistance);
    type.Field("Chapter2FogStartDistance", &SkyBoxManager::Chapter2FogStartDistance);
    type.Field("LevelConfigurableSkyboxes", &SkyBoxManager::LevelConfigurableSkyboxes);
}

std::shared_ptr<Material> SkyBoxManager::skyFor(const LevelLightSettings& settings)
{
    const auto index = static_cast<size_t>(settings.SkyboxIndex);
    const std::shared_ptr<Material>& listed =
        LevelConfigurableSkyboxes.at(index < LevelConfigurableSkyboxes.size() ? index : 0);
    if (settings.SkyboxIndex == LevelLightSettings::GradientSkybox)
    {
        if (!_gradientSkybox)
            _gradientSkybox = listed->Copy();
        _gradientSkybox->SetColour("_Color1", settings.SkyColor);
        _gradientSkybox->SetColour("_Color2", settings.HorizonColor);
        _gradientSkybox->SetColour("_Color3", settings.GroundColor);
        _gradientSkybox->SetNumber("_Exponent1", settings.SkyTopExponent);
        _gradientSkybox->SetNumber("_Exponent2", settings.SkyBottomExponent);
        _gradientSkybox->SetNumber("_Intensity", settings.SkyIntensity);
        return _gradientSkybox;
    }
    if (settings.SkyboxIndex == LevelLightSettings::ProceduralSkybox)
    {
        if (!_customSkybox)
            _customSkybox = listed->Copy();
        _customSkybox->SetNumber("_SunSize", settings.SunSize);
        _customSkybox->SetNumber("_SunSizeConvergence", settings.SunSizeConvergence);
        _customSkybox->SetNumber("_AtmosphereThickness", settings.AtmosphereThickness);
        _customSkybox->SetColour("_SkyTint", settings.SkyTint);
        _customSkybox->SetColour("_GroundColor", settings.GroundTint);
        _customSkybox->SetNumber("_Exposure", settings.SkyExposure);
        return _customSkybox;
    }
    return listed;
}

void SkyBoxManager::RefreshSkyboxAmbientLightAndFog(const LevelLightSettings& lightSettings)
{
    Environment& environment = *Find<Environment>();
    environment.AmbientFromSky = lightSettings.AmbientUsesSkybox;
    if (!lightSettings.AmbientUsesSkybox)
        environment.AmbientColour = lightSettings.AmbientColor;
    if (std::shared_ptr<Material> sky = skyFor(lightSettings); sky != _currentSkybox)
        environment.Sky = _currentSkybox = sky;
    environment.FogEnabled = lightSettings.FogEnabled;
    environment.FogEnd = lightSettings.FogEndDistance;
    environment.FogStart = lightSettings.FogStartDistance;
    environment.FogColour = lightSettings.FogColor;
}

void SkyBoxManager::SetSkyboxToChapter3Indoors()
{
    Environment& environment = *Find<Environment>();
    environment.AmbientFromSky = true;
    environment.Sky = LevelConfigurableSkyboxes.at(0);
}

void SkyBoxManager::SetChapter3IntroSkybox()
{
    Environment& environment = *Find<Environment>();
    environment.AmbientFromSky = false;
    environment.AmbientColour = Chapter3AmbientColor;
}

void SkyBoxManager::SetChapter2EscapeFog()
{
    Environment& environment = *Find<Environment>();
    environment.FogEnd = Chapter2FogEndDistance;
    environment.FogStart = Chapter2FogStartDistance;
}

} // namespace tarnwick
