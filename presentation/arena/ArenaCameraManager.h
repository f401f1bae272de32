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

/// Directs the camera that films the arena for its screens: on the commentators, or on the next level while the player
/// is in the upgrade room. On the title screen the player looks through its pose. A level may bring a camera of its
/// own, which then films in its place.
class ArenaCameraManager : public Singleton<ArenaCameraManager>
{
public:
    Ref<Object> ArenaCameraTransform;
    Ref<Camera> ArenaCamera;
    Ref<TweenMover> ArenaCameraMover;
    Ref<ArenaCameraTarget> CommentatorTarget;
    /// The preview of a level that has no viewpoint of its own.
    Ref<ArenaCameraTarget> WideArenaTarget;
    Ref<Camera> TitleScreenLevelCamera;
    Ref<Camera> TitleScreenLogoCamera;
    Ref<Object> TitleScreenLogo;
    TweenHash PanHash;

    static void Describe(TypeOf<ArenaCameraManager>& type);

    void SnapToView(const ArenaCameraTarget& cameraTarget);
    void PanToView(const ArenaCameraTarget& cameraTarget) { PanToView(cameraTarget, PanHash); }
    void PanToView(const ArenaCameraTarget& cameraTarget, const TweenHash& panHash);

    /// On: pans to the level in a moment. Off: back to the commentators at once.
    void SetArenaPreviewModeActive(bool active);
    /// For levels that are still to come: the first fitting viewpoint that appears is taken.
    void WaitForPreviewCameraToSpawnThenPanToIt() { _isWaitingForPreviewCameraToSpawn = true; }
    bool IsWaitingForPreviewCameraToSpawn() const { return _isWaitingForPreviewCameraToSpawn; }
    void OnPreviewCameraSpawned(LevelEditorPreviewCamera& previewCamera);

    void ShowTitleScreenCamera();
    void HideTitleScreenCamera();
    void SetTitleScreenLogoVisible(bool visible);

    void TurnOffArenaCamera();
    void TurnOnArenaCamera();
    void RegisterArenaCamera(LevelEditorArenaCamera* camera);
    /// Nothing unless it is the one that films.
    void DeRegisterArenaCamera(const LevelEditorArenaCamera* camera);

    /// A level's own, else the arena's.
    Camera* GetFilmingCamera() const;

    /// Lets the player's camera fly to the arena camera; nothing without a player.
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
    /// Only ever compared: it leaves while it is being destroyed, when a Ref reads as none already.
    const LevelEditorArenaCamera* _currentLevelEditorArenaCamera = nullptr;
};

} // namespace tarnwick
