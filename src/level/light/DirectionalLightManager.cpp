#include "level/light/DirectionalLightManager.h"
#include "core/input/TweenMover.h"
#include "engine/render/Light.h"
#include "level/light/LevelLightSettings.h"

namespace tarnwick
{

void DirectionalLightManager::Describe(TypeOf<DirectionalLightManager>& type)
{
    type.Field("DirectionalLight", &DirectionalLightManager::DirectionalLight);
    type.Field("DirectionalLightTweener", &DirectionalLightManager::DirectionalLightTweener);
}

void DirectionalLightManager::RefreshDirectionalLight(const LevelLightSettings& levelLightSettings)
{
    Light* sun = DirectionalLight;
    if (!sun)
        return;
    sun->Self().SetActive(levelLightSettings.EnableDirectionalLight);
    if (!levelLightSettings.EnableDirectionalLight)
        return;
    sun->Colour = levelLightSettings.DirectionalColor;
    sun->Intensity = levelLightSettings.DirectionalIntensity;
    sun->ShadowStrength = levelLightSettings.DirectionalShadowStrength;
    sun->Self().SetLocalEuler({levelLightSettings.DirectionalRotationX, levelLightSettings.DirectionalRotationY, 0});
}

void DirectionalLightManager::SetShadowStrengthTo(float shadowStrength)
{
    DirectionalLight->ShadowStrength = shadowStrength;
}

void DirectionalLightManager::TweenArenaLightIntensityTo(float value, const TweenHash& tweenHash)
{
    DirectionalLightTweener->LightIntensityTo(value, tweenHash);
}

void DirectionalLightManager::TweenArenaShadowStrengthTo(float value, const TweenHash& tweenHash)
{
    DirectionalLightTweener->LightShadowStrengthTo(value, tweenHash);
}

} // namespace tarnwick
