#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class HideFromLevelEditor;
class LevelEditorCameraController;

/// Makes the editor's camera, and takes those parts of the arena out of its way that stand before it.
class LevelEditorCameraManager : public Singleton<LevelEditorCameraManager>
{
public:
    Ref<LevelEditorCameraController> CameraTemplate;
    /// The view runs along an axis only from so much of its direction on.
    float WallHidingZeroTolerance = 0;

    static void Describe(TypeOf<LevelEditorCameraManager>& type);

    /// When the editor starts.
    void CreateCamera();
    LevelEditorCameraController* GetCameraController() const { return _cameraController; }
    void FocusOnPosition(const Vector3& position) const;
    /// It is switched off while it stands in the camera's way.
    void TrackHideableArenaObject(HideFromLevelEditor& part);
    void OnLevelEditorCameraRotationChanged() const;

    /// While a scene ends this comes before anything of it is gone.
    void OnDisabled() override;

private:
    Ref<LevelEditorCameraController> _cameraController;
    std::vector<Ref<HideFromLevelEditor>> _hideableArenaObjects;
};

} // namespace tarnwick
