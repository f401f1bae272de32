#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Character;
class FlyingCameraController;

/// Lets the player stop the world, fly round in it and take pictures. Only where he plays alone.
class PhotoManager : public Singleton<PhotoManager>
{
public:
    Ref<Object> CameraControllerTemplate;
    /// How fast the world goes on while the left mouse button is held.
    float OverridePausedTimeScale = 0.1f;
    /// Pictures show robots and projectiles alone, on a clear ground.
    bool UseTransparentScreenshotter = false;

    static void Describe(TypeOf<PhotoManager>& type);

    bool IsInPhotoMode() const { return _isInPhotoMode; }
    /// In or out; nothing without a player, over the pause menu or a hint, or twice within a fifth of a second.
    void TriggerPhotoModeOnOff(bool exitInstantly);
    void TryExitPhotoMode(bool exitInstantly);
    void SetPhotoModeActivatable(bool value) { _isPhotoModeActivatable = value; }
    /// Made when somebody first needs it; spectators fly with the same one.
    FlyingCameraController& GetCameraController();

    void OnStarted() override;
    void OnFrame() override;

private:
    bool isRefusedOnline() const;
    void enter(Character& player);
    void leave(Character& player, bool instantly);
    void showControls();
    void onCharacterKilled(Character* killed);
    void onConsciousnessTransferStarted();
    void onConsciousnessTransferComplete();

    bool _isInPhotoMode = false;
    bool _wasPlayerInputEnabled = false;
    bool _isWaitingForKill = false;
    bool _isPhotoModeActivatable = false;
    bool _isControlScreenVisible = true;
    double _lastTimePhotoModeToggled = -1;
    Ref<FlyingCameraController> _cameraController;
    float _fieldOfViewBefore = 0;
};

/// Its object is out of the picture while there is photo mode.
class HideInPhotoMode : public Component
{
public:
    void OnStarted() override;

private:
    void hide();
    void show();
    bool _wasShowing = false;
};

} // namespace tarnwick
