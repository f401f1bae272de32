#include "editor/LevelEditorCameraManager.h"
#include "editor/EditorVisibility.h"
#include "editor/LevelEditorCameraController.h"

namespace tarnwick
{

void LevelEditorCameraManager::Describe(TypeOf<LevelEditorCameraManager>& type)
{
    type.Field("CameraTemplate", &LevelEditorCameraManager::CameraTemplate);
    type.Field("WallHidingZeroTolerance", &LevelEditorCameraManager::WallHidingZeroTolerance);
}

void LevelEditorCameraManager::CreateCamera() { _cameraController = App::Current().World.Instantiate(*CameraTemplate); }

void LevelEditorCameraManager::TrackHideableArenaObject(HideFromLevelEditor& part)
{
    _hideableArenaObjects.emplace_back(part);
}

void LevelEditorCameraManager::OnDisabled()
{
    if (_cameraController)
        _cameraController->SavePlacement();
}

void LevelEditorCameraManager::FocusOnPosition(const Vector3& position) const
{
    if (_cameraController)
        _cameraController->FocusOnPosition(position);
}

void LevelEditorCameraManager::OnLevelEditorCameraRotationChanged() const
{
    if (!_cameraController)
        return;
    const Vector3 ahead = _cameraController->Forward();
    const auto along = [&](float way) { return std::abs(way) < WallHidingZeroTolerance ? 0 : way > 0 ? 1 : -1; };
    const int x = along(ahead.X), z = along(ahead.Z);
    for (HideFromLevelEditor* part : _hideableArenaObjects)
        if (part)
            part->Self().SetActive(!(part->HideForViewDirectionZ != 0 && part->HideForViewDirectionZ == z) &&
                                   !(part->HideForViewDirectionX != 0 && part->HideForViewDirectionX == x));
}

} // namespace tarnwick
