#include "level/light/LevelEditorLightManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/TransformUtils.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "engine/render/Light.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/light/DirectionalLightManager.h"
#include "level/light/LevelLightSettings.h"
#include "level/light/SkyBoxManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "modes/MatchLeader.h"

namespace tarnwick
{

namespace
{
bool isOfMainLevel(const LevelLightSettings& settings)
{
    return TransformUtils::IsParentOf(settings.Self(), LevelManager::Instance()->GetCurrentLevelTransform());
}

/// True while players practise in an additional level. Players who join later load it too, but never see it.
bool isMainLevelWaiting()
{
    const MatchLeader* match = MatchLeader::Instance();
    return GameModeManager::ShouldPickAdditionallyLoadedLightSettingsOverMainLightSettings() &&
           !(match && match->IsMatchStarted());
}
} // namespace

void LevelEditorLightManager::Describe(TypeOf<LevelEditorLightManager>& type)
{
    type.Field("ResourcePathToLightSettings", &LevelEditorLightManager::ResourcePathToLightSettings);
}

void LevelEditorLightManager::OnStarted()
{
    for (Event<> name : {GlobalEvents::LevelEditorLevelOpened, GlobalEvents::LevelSpawned})
        GlobalEventManager::Instance()->AddEventListener(name, this, &LevelEditorLightManager::onLevelCame);
    RefreshLightInScene(false);
}

void LevelEditorLightManager::onLevelCame()
{
    DelegateScheduler::Instance()->Schedule({*this, [this] { RefreshLightInScene(true); }}, 0.1);
}

void LevelEditorLightManager::OnFrame()
{
    if (std::exchange(_refreshLightSettingsNextFrame, false))
        RefreshLightInScene(false);
}

void LevelEditorLightManager::AddLightSettingInScene(LevelLightSettings& lightSettings)
{
    _lightSettingsInScene.push_back(lightSettings);
    RefreshLightInScene(true);
}

void LevelEditorLightManager::RemoveLightSettingInScene(LevelLightSettings& lightSettings)
{
    if (std::erase(_lightSettingsInScene, Ref(lightSettings)) > 0)
        RefreshLightInScene(true);
}

LevelLightSettings& LevelEditorLightManager::choose() const
{
    std::vector<LevelLightSettings*> candidates;
    for (LevelLightSettings* settings : _lightSettingsInScene)
        if (settings && settings->Self().IsActive() && (!settings->IsOverrideSettings || settings->IsActive))
            candidates.push_back(settings);
    if (candidates.size() == 1)
        return *candidates.front();
    LevelLightSettings* taken = &GetDefaultLightSettings();
    for (LevelLightSettings* settings : candidates)
    {
        if (settings->IsOverrideSettings)
            return *settings;
        if (isOfMainLevel(*settings) != isMainLevelWaiting())
            taken = settings;
    }
    return *taken;
}

void LevelEditorLightManager::RefreshLightInScene(bool onlyRefreshForNewLightSettings)
{
    LevelLightSettings& settings = choose();
    if (onlyRefreshForNewLightSettings && &settings == _selectedLightSettings &&
        &settings != &GetDefaultLightSettings())
        return;
    _selectedLightSettings = settings;
    settings.RestrictLightSettingsVariables();
    DirectionalLightManager::Instance()->RefreshDirectionalLight(settings);
    SkyBoxManager::Instance()->RefreshSkyboxAmbientLightAndFog(settings);
    DispatchEvent(GlobalEvents::LightSettingsRefreshed);
}

LevelLightSettings& LevelEditorLightManager::GetActiveLightSettings()
{
    if (!_selectedLightSettings)
        _selectedLightSettings = choose();
    return *_selectedLightSettings;
}

LevelLightSettings& LevelEditorLightManager::GetDefaultLightSettings() const
{
    return *Found(App::Current().Resources.Template<LevelLightSettings>(ResourcePathToLightSettings));
}

void LevelEditorLightManager::SwitchToMainLevelLightSettings()
{
    for (const LevelLightSettings* settings : _lightSettingsInScene)
        if (settings && !isOfMainLevel(*settings))
            settings->Self().SetActive(false);
    RefreshLightInScene(false);
}

void LevelEditorLightManager::OnLightSettingsButtonClickedInLevelEditor()
{
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    auto own = std::ranges::find_if(_lightSettingsInScene,
                                    [](const auto& settings) { return settings && !settings->IsOverrideSettings; });
    ObjectPlacedInLevel* placed = nullptr;
    if (own != _lightSettingsInScene.end())
        placed = (*own)->Find<ObjectPlacedInLevel>();
    else
    {
        placed = placement.CreateObjectFromTemplatePath(ResourcePathToLightSettings);
        if (!placed)
            return;
        LevelLightSettings& settings = *placed->Find<LevelLightSettings>();
        const Light& sun = *DirectionalLightManager::Instance()->DirectionalLight;
        settings.EnableDirectionalLight = !LevelEditorDataManager::Instance()->IsCurrentLevelHidingTheArena();
        settings.DirectionalColor = sun.Colour;
        settings.DirectionalIntensity = sun.Intensity;
        settings.DirectionalRotationX = sun.Self().LocalEuler().X;
        settings.DirectionalRotationY = sun.Self().LocalEuler().Y;
        placed->SetTunableValuesToObjectsCurrentState();
    }
    placement.DeselectEverything();
    LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::DragFreely);
    placement.Select(*placed, true);
}

} // namespace tarnwick
