#include "presentation/photo/PhotoManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "presentation/photo/FlyingCameraController.h"
#include "presentation/photo/TransparentScreenshotter.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputController.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/PhotoModeControlsDisplay.h"
#include "ui/menus/EscMenu.h"
#include "ui/upgrades/EnergyUI.h"

namespace tarnwick
{

namespace
{
/// If the player has mapped the key to something else, it must not pause the fight as well.
bool isMapped(Key key)
{
    return std::ranges::any_of(App::Current().Get<Input>().Player().Maps,
                               [key](const ControlMap& map)
                               {
                                   return map.Kind == ControllerKind::Keyboard &&
                                          std::ranges::any_of(map.Mappings, [key](const ElementMapping& mapping)
                                                              { return mapping.Element == static_cast<int>(key); });
                               });
}
} // namespace

void PhotoManager::Describe(TypeOf<PhotoManager>& type)
{
    type.Field("CameraControllerTemplate", &PhotoManager::CameraControllerTemplate);
    type.Field("OverridePausedTimeScale", &PhotoManager::OverridePausedTimeScale);
    type.Field("UseTransparentScreenshotter", &PhotoManager::UseTransparentScreenshotter);
}

void PhotoManager::OnStarted()
{
    _isPhotoModeActivatable = true;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &PhotoManager::onCharacterKilled);
    events.AddEventListener(GlobalEvents::ConsciousnessTransferStarted, this,
                            &PhotoManager::onConsciousnessTransferStarted);
    events.AddEventListener(GlobalEvents::ConsciousnessTransferComplete, this,
                            &PhotoManager::onConsciousnessTransferComplete);
}

FlyingCameraController& PhotoManager::GetCameraController()
{
    if (!_cameraController)
        _cameraController = App::Current().World.Instantiate(*CameraControllerTemplate).Find<FlyingCameraController>();
    return *_cameraController;
}

// --- Keys ---

bool PhotoManager::isRefusedOnline() const
{
    if (!GameModeManager::IsMultiplayer())
        return false;
    GameUIRoot::Instance()->EnergyUI->SetErrorLabelVisible(
        LocalizationManager::Instance()->GetTranslatedString("Photo Mode not enabled!"));
    return true;
}

void PhotoManager::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if ((!_isPhotoModeActivatable && !_isInPhotoMode) || input.WantsText) // typed letters are not shortcuts
        return;
    const auto isHeld = [&](std::initializer_list<Key> keys)
    { return std::ranges::any_of(keys, [&](Key key) { return input.IsHeld(key); }); };
    if (input.WentDown(Key::Backquote) && !isMapped(Key::Backquote) &&
        !isHeld({Key::LeftAlt, Key::LeftCommand, Key::RightCommand, Key::LeftShift, Key::RightShift}))
    {
        if (isRefusedOnline())
            return;
        TriggerPhotoModeOnOff(false);
    }
    if (input.WentDown(Key::L) && !isMapped(Key::L) && _isPhotoModeActivatable)
    {
        if (isRefusedOnline())
            return;
        _isWaitingForKill = true;
        DispatchEvent(GlobalEvents::PhotoModeWaitingForKill);
    }
    if (!_isInPhotoMode)
        return;
    if (input.IsMouseHeld(0) && _wasPlayerInputEnabled)
        TimeManager::Instance()->SetOverridePausedTimeScale(OverridePausedTimeScale);
    if (input.MouseWentUp(0))
        TimeManager::Instance()->RestoreOverridePausedTimeScale();
    if (input.WentDown(Key::C))
    {
        _isControlScreenVisible = !_isControlScreenVisible;
        showControls();
    }
    if (!UseTransparentScreenshotter)
        return;
    TransparentScreenshotter& shots = *GetCameraController().Find<TransparentScreenshotter>();
    if (input.WentDown(Key::X))
        shots.HideTargetFromCamera();
    if (input.WentDown(Key::T))
        shots.TakeShot();
}

void PhotoManager::showControls()
{
    GameUIRoot::Instance()->PhotoModeControlsDisplay->SetVisibility(_isInPhotoMode && _isControlScreenVisible);
}

// --- In and out ---

void PhotoManager::TryExitPhotoMode(bool exitInstantly)
{
    if (_isInPhotoMode)
        TriggerPhotoModeOnOff(exitInstantly);
}

void PhotoManager::TriggerPhotoModeOnOff(bool exitInstantly)
{
    constexpr double leastTimeBetween = 0.2;
    Character* player = CharacterTracker::Instance()->GetPlayer();
    GameUIRoot& root = *GameUIRoot::Instance();
    const double now = Time().RealNow();
    if ((!_isInPhotoMode && (!player || root.EscMenu->IsOpen() || root.OpenTutorial() ||
                             Camera::Main() != player->GetPlayerCamera())) || // a film may have a camera of its own
        (_lastTimePhotoModeToggled >= 0 && now - _lastTimePhotoModeToggled < leastTimeBetween))
        return;
    _lastTimePhotoModeToggled = now;
    _isInPhotoMode = !_isInPhotoMode;
    if (_isInPhotoMode)
        enter(*player);
    else
        leave(exitInstantly);
    showControls();
    root.RefreshCursorEnabled();
}

void PhotoManager::enter(Character& player)
{
    _player = player;
    TimeManager::Instance()->OnGamePaused();
    if (Camera* camera = player.GetPlayerCamera())
    {
        _fieldOfViewBefore = camera->FieldOfView;
        GetCameraController().ReparentCameraToController(*camera);
    }
    player.SetCameraAnimatorEnabled(false);
    const PlayerInputController* keys = player.Find<PlayerInputController>();
    _wasPlayerInputEnabled = keys && keys->IsEnabled();
    player.TakeFromPlayer(HeldBy::PhotoMode);
    AudioManager::Instance()->OverrideMusicClip(AudioLibrary::Instance()->PhotoClipMusic);
    DispatchEvent(GlobalEvents::EnteredPhotoMode);
}

void PhotoManager::leave(bool instantly)
{
    FlyingCameraController& controller = GetCameraController();
    if (UseTransparentScreenshotter)
        controller.UnsetTransparentCamera();
    TimeManager::Instance()->RestoreOverridePausedTimeScale(); // the mouse button may still be held
    TimeManager::Instance()->OnGameUnPaused();
    if (Character* player = std::exchange(_player, nullptr))
    {
        if (Camera* camera = player->GetPlayerCamera())
            camera->FieldOfView = _fieldOfViewBefore;
        player->MovePlayerCameraBack(instantly ? 0 : 0.1f);
        player->SetCameraAnimatorEnabled(true);
        player->ReturnToPlayer(HeldBy::PhotoMode);
    }
    controller.Self().SetActive(false);
    AudioManager& audio = *AudioManager::Instance();
    if (audio.MusicAudioSource->Clip == AudioLibrary::Instance()->PhotoClipMusic.Clip) // no other music has begun
        audio.RestoreMusic();
    DispatchEvent(GlobalEvents::ExitedPhotoMode);
}

void PhotoManager::onCharacterKilled(Character*)
{
    // Photo mode may have been requested on the title screen, before a multiplayer game.
    if (std::exchange(_isWaitingForKill, false) && !GameModeManager::IsMultiplayer())
        TriggerPhotoModeOnOff(false);
}

void PhotoManager::onConsciousnessTransferStarted()
{
    TryExitPhotoMode(false);
    _isPhotoModeActivatable = false;
}

void PhotoManager::onConsciousnessTransferComplete() { _isPhotoModeActivatable = true; }

void HideInPhotoMode::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::EnteredPhotoMode, this, &HideInPhotoMode::hide);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ExitedPhotoMode, this, &HideInPhotoMode::show);
}

void HideInPhotoMode::hide()
{
    _wasShowing = Self().IsActiveSelf();
    Self().SetActive(false);
}

void HideInPhotoMode::show() { Self().SetActive(_wasShowing); }

} // namespace tarnwick
