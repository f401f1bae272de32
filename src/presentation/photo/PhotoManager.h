#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class Character;
class FlyingCameraController;

/// Photo mode: pauses the world, and lets the player fly around and take pictures. Only in single-player games.
class PhotoManager : public Singleton<PhotoManager>
{
public:
    Ref<Object> CameraControllerTemplate;
    /// Time scale of the world while the left mouse button is held.
    float OverridePausedTimeScale = 0.1f;
    /// If true, pictures show only robots and projectiles, on a transparent background.
    bool UseTransparentScreenshotter = false;

    static void Describe(TypeOf<PhotoManager>& type);

    bool IsInPhotoMode() const { return _isInPhotoMode; }
    /// Enters or leaves photo mode. Does nothing within 0.2 seconds of the last change. Photo mode cannot be entered
    /// without a player, or while the pause menu or a tutorial is open.
    void TriggerPhotoModeOnOff(bool exitInstantly);
    void TryExitPhotoMode(bool exitInstantly);
    void SetPhotoModeActivatable(bool value) { _isPhotoModeActivatable = value; }
    /// Created when it is first needed. Spectators use the same controller.
    FlyingCameraController& GetCameraController();

    void OnStarted() override;
    void OnFrame() override;

private:
    bool isRefusedOnline() const;
    void enter(Character& player);
    void leave(bool instantly);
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
    /// The robot whose camera and keys photo mode has taken. Its player may have left it since.
    Ref<Character> _player;
    float _fieldOfViewBefore = 0;
};

/// Hides its object in photo mode.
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
