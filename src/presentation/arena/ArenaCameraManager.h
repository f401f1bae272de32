#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"

namespace tarnwick
{

class ArenaCameraTarget;
class Camera;
class LevelEditorArenaCamera;
class LevelEditorPreviewCamera;
class TweenMover;

/// Controls the camera that films the arena for its screens. It shows the commentators or, while the player is in the
/// upgrade room, the next level. The title screen also uses this camera's view. A level may have its own camera, which
/// then replaces this one.
class ArenaCameraManager : public Singleton<ArenaCameraManager>
{
public:
    Ref<Object> ArenaCameraTransform;
    Ref<Camera> ArenaCamera;
    Ref<TweenMover> ArenaCameraMover;
    Ref<ArenaCameraTarget> CommentatorTarget;
    /// Used to preview levels that have no viewpoint of their own.
    Ref<ArenaCameraTarget> WideArenaTarget;
    Ref<Camera> TitleScreenLevelCamera;
    Ref<Camera> TitleScreenLogoCamera;
    Ref<Object> TitleScreenLogo;
    TweenHash PanHash;

    static void Describe(TypeOf<ArenaCameraManager>& type);

    void SnapToView(const ArenaCameraTarget& cameraTarget);
    void PanToView(const ArenaCameraTarget& cameraTarget) { PanToView(cameraTarget, PanHash); }
    void PanToView(const ArenaCameraTarget& cameraTarget, const TweenHash& panHash);

    /// If `active`, pans to the level after a moment. Otherwise returns to the commentators at once.
    void SetArenaPreviewModeActive(bool active);
    /// For levels that have not spawned yet: the camera pans to the first suitable viewpoint that appears.
    void WaitForPreviewCameraToSpawnThenPanToIt() { _isWaitingForPreviewCameraToSpawn = true; }
    bool IsWaitingForPreviewCameraToSpawn() const { return _isWaitingForPreviewCameraToSpawn; }
    void OnPreviewCameraSpawned(LevelEditorPreviewCamera& previewCamera);

    void ShowTitleScreenCamera();
    /// If the level hides the commentators, shows the whole arena instead.
    void SkipHiddenCommentators();
    void HideTitleScreenCamera();
    void SetTitleScreenLogoVisible(bool visible);

    void TurnOffArenaCamera();
    void TurnOnArenaCamera();
    void RegisterArenaCamera(LevelEditorArenaCamera* camera);
    /// Does nothing unless this camera is the current one.
    void DeRegisterArenaCamera(const LevelEditorArenaCamera* camera);

    /// The level's own camera if there is one, and otherwise the arena's.
    Camera* GetFilmingCamera() const;

    /// Moves the player's camera to the arena camera. Does nothing without a player.
    void ReparentPlayerCamera(float travelTime, Callback<> completeCallback = {});

    void OnStarted() override;
    void OnFrame() override;

private:
    void previewInUpgradeRoom();
    void refreshLogoViewport();
    void showLayersOf(const ArenaCameraTarget& cameraTarget);

    bool _isInArenaPreviewMode = false;
    bool _isWaitingForPreviewCameraToSpawn = false;
    bool _hasPannedToLevelPreview = false;
    double _arenaPreviewActivationTime = 0;
    /// Only used for comparison. The camera unregisters while it is being destroyed, when a Ref to it would already be
    /// null.
    const LevelEditorArenaCamera* _currentLevelEditorArenaCamera = nullptr;
};

} // namespace tarnwick
