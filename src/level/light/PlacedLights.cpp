#include "level/light/PlacedLights.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/SharedMaterialManager.h"
#include "presentation/effects/DestroyAfterWait.h"

namespace tarnwick
{

void LevelEditorPointLight::Describe(TypeOf<LevelEditorPointLight>& type)
{
    const IncludeInLevelEditor amount{.MinValue = 0, .CanBeAnimated = true};
    type.Field("Range", &LevelEditorPointLight::Range).IncludeInLevelEditor(amount);
    type.Field("Intensity", &LevelEditorPointLight::Intensity).IncludeInLevelEditor(amount);
    type.Field("Color", &LevelEditorPointLight::Color).IncludeInLevelEditor();
    type.Field("UseShadows", &LevelEditorPointLight::UseShadows).IncludeInLevelEditor();
    type.Field("PointLight", &LevelEditorPointLight::PointLight);
    type.Field("RangePreviewSphereTemplate", &LevelEditorPointLight::RangePreviewSphereTemplate);
}

void LevelEditorPointLight::OnStarted()
{
    if (const MeshRenderer* bulb = Find<MeshRenderer>())
        _originalMaterial = bulb->Material;
    _lastRenderedRange = Range;
    updateLightToMatchValues();
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (!placed)
        return;
    if (!LevelEditorScreenshotManager::IsTakingScreenshots())
        placed->AddFloatValueAnimationChangedListener({this, &LevelEditorPointLight::onAnimatedFloatValueChanged});
    if (!GameModeManager::IsInLevelEditor())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                            &LevelEditorPointLight::updateLightToMatchValues);
    events.AddEventListener(GlobalEvents::LevelEditorSelectionChanged, this,
                            &LevelEditorPointLight::onSelectionChanged);
}

void LevelEditorPointLight::updateLightToMatchValues()
{
    PointLight->Range = Range;
    PointLight->Intensity = Intensity;
    PointLight->Colour = Color;
    PointLight->ShadowStrength = UseShadows ? 1 : 0;
    if (std::exchange(_lastRenderedRange, Range) != Range)
        flashRange();
    if (!_originalMaterial)
        return;
    // Removes the selection's look while the material changes. Otherwise, deselecting the lamp would restore the old
    // colour.
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    const bool isSelected = placed && placed->IsCurrentlySelected();
    if (isSelected)
        placed->ChangeToNotSelectedVisuals();
    Find<MeshRenderer>()->Material =
        SharedMaterialManager::Instance()->GetSharedEmissiveMaterial(_originalMaterial, Color, 2, 1);
    if (isSelected)
        placed->ChangeToSelectionVisuals();
}

void LevelEditorPointLight::onSelectionChanged()
{
    if (Find<ObjectPlacedInLevel>()->IsCurrentlySelected())
        flashRange();
}

void LevelEditorPointLight::flashRange()
{
    if (!_rangePreviewSphere)
        _rangePreviewSphere = App::Current().World.Instantiate(*RangePreviewSphereTemplate);
    _rangePreviewSphere->SetPosition(Position());
    _rangePreviewSphere->SetLocalScale(Vector3::One() * (2 * Range));
    _rangePreviewSphere->Find<DestroyAfterWait>()->SetWaitTime(1);
}

void LevelEditorPointLight::onAnimatedFloatValueChanged(const std::string& fieldName)
{
    if (fieldName == "Range")
        PointLight->Range = Range;
    else if (fieldName == "Intensity")
        PointLight->Intensity = Intensity;
}

void LevelEditorSpotLight::Describe(TypeOf<LevelEditorSpotLight>& type)
{
    type.Base<LevelEditorPointLight>();
    type.Field("SpotAngle", &LevelEditorSpotLight::SpotAngle)
        .IncludeInLevelEditor({.MinValue = 1, .MaxValue = 179, .CanBeAnimated = true});
}

void LevelEditorSpotLight::updateLightToMatchValues()
{
    LevelEditorPointLight::updateLightToMatchValues();
    PointLight->SpotAngle = SpotAngle;
}

void LevelEditorSpotLight::onAnimatedFloatValueChanged(const std::string& fieldName)
{
    if (fieldName == "SpotAngle")
        PointLight->SpotAngle = SpotAngle;
    else
        LevelEditorPointLight::onAnimatedFloatValueChanged(fieldName);
}

} // namespace tarnwick
