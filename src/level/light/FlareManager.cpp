#include "level/light/FlareManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void FlareInstance::Describe(TypeOf<FlareInstance>& type)
{
    type.Field("PreviewInEditor", &FlareInstance::PreviewInEditor).IncludeInLevelEditor();
    type.Field("Flare", &FlareInstance::Flare);
}

void FlareInstance::OnEnabled() { FlareManager::Instance()->OnInstanceEnabled(*this); }

void FlareInstance::OnDisabled()
{
    if (FlareManager* flares = FlareManager::Instance())
        flares->OnInstanceDisable(*this);
}

void FlareInstance::OnStarted()
{
    refreshVisibility({});
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->AddValueChangedListener({this, &FlareInstance::refreshVisibility});
}

void FlareInstance::refreshVisibility(const std::string&)
{
    Flare->Self().SetActive(PreviewInEditor || !GameModeManager::IsInLevelEditor());
}

void FlareManager::Describe(TypeOf<FlareManager>& type)
{
    type.Field("FlareSetupTemplate", &FlareManager::FlareSetupTemplate);
}

void FlareManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerCameraEnabled, this, &FlareManager::pointAt);
    events.AddEventListener(GlobalEvents::LevelEditorCameraViewportRefreshed, this, &FlareManager::pointAtMainCamera);
}

void FlareManager::OnInstanceEnabled(FlareInstance& flareInstance)
{
    _flaresInScene.insert(flareInstance);
    if (!_flareSetup)
    {
        _flareSetup = App::Current().World.Instantiate(*FlareSetupTemplate, Placement(Self()));
        _flareBatch = _flareSetup->FindBelow<FlareBatch>(Look::Everywhere);
        pointAtMainCamera();
    }
    _flareSetup->SetActive(true);
}

void FlareManager::pointAt(Camera* camera)
{
    if (_flareBatch && camera)
        _flareBatch->SwitchCamera(*camera);
}

void FlareManager::pointAtMainCamera() { pointAt(Camera::Main()); }

} // namespace tarnwick
