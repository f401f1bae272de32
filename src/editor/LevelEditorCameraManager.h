#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class HideFromLevelEditor;
class LevelEditorCameraController;

/// Creates the editor's camera, and hides the parts of the arena that block its view.
class LevelEditorCameraManager : public Singleton<LevelEditorCameraManager>
{
public:
    Ref<LevelEditorCameraController> CameraTemplate;
    /// Components of the view direction that are smaller than this count as 0.
    float WallHidingZeroTolerance = 0;

    static void Describe(TypeOf<LevelEditorCameraManager>& type);

    /// Called when the editor starts.
    void CreateCamera();
    LevelEditorCameraController* GetCameraController() const { return _cameraController; }
    void FocusOnPosition(const Vector3& position) const;
    /// Registers a part that is hidden while it blocks the view.
    void TrackHideableArenaObject(HideFromLevelEditor& part);
    void OnLevelEditorCameraRotationChanged() const;

    /// Saves the view here, because at the end of a scene this is called before any object has been destroyed.
    void OnDisabled() override;

private:
    Ref<LevelEditorCameraController> _cameraController;
    std::vector<Ref<HideFromLevelEditor>> _hideableArenaObjects;
};

} // namespace tarnwick
