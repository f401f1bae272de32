#include "level/light/ColorGradingSwapper.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Effects.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/light/LevelLightSettings.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

void ColorGradingSwapper::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LightSettingsRefreshed, this,
                                                     &ColorGradingSwapper::refresh);
    refresh();
}

void ColorGradingSwapper::refresh()
{
    if (_hasLutOverride)
        return;
    const LevelLightSettings& settings = LevelEditorLightManager::Instance()->GetActiveLightSettings();
    ColourGrading& effect = *Find<ColourGrading>();
    effect.Lookup = PlayerCameraManager::Instance()->GetColorGradingLutTexture(settings.CameraColorGrading);
    effect.Exposure = settings.CameraExposure;
    effect.Blend = 1 - settings.CameraColorBlend;
}

void ColorGradingSwapper::fixLook(ColorGradingLutTextureID look)
{
    _hasLutOverride = true;
    ColourGrading& effect = *Find<ColourGrading>();
    effect.Lookup = PlayerCameraManager::Instance()->GetColorGradingLutTexture(look);
    effect.Exposure = 1;
    effect.Blend = 0.33f;
}

void ColorGradingSwapper::SwapColorToDefault()
{
    _hasLutOverride = false;
    refresh();
}

void ColorGradingSwapper::SwapColorToGhostBlue() { fixLook(ColorGradingLutTextureID::GhostBlue); }

void ColorGradingSwapper::SwapColorToTimeSlowed() { fixLook(ColorGradingLutTextureID::TimeSlowed); }

} // namespace tarnwick
