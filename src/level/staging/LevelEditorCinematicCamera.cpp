/*
 * Borrows the player's camera for a film: TurnOn attaches it to InnerCameraHolder, OnFrame aims
 * it, and TurnOff sends it back. TurnOn also announces itself with an event, on which another
 * camera that is on lets go without moving the view, so films can follow one another directly.
 * _hasTakenOverPlayerCamera guards against taking or returning the camera twice, while _camera
 * tells OnFrame whether there is something to aim. In the level editor, nothing is taken and a
 * separate preview camera shows the picture.
 */
#include "level/staging/LevelEditorCinematicCamera.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
/// The distance of the point that the camera looks at by default.
constexpr float pointAhead = 20;

// Null for a dead player as well as for none. TurnOn then takes nothing, and TurnOff skips the
// restoring.
Character* livingPlayer()
{
    Character* player = CharacterTracker::Instance()->GetPlayer();
    return player && player->IsAlive() ? player : nullptr;
}

/// While players can only watch, nothing hurts them. Otherwise, they could die in the middle of a cutscene.
void letOnlyWatch(Character& player)
{
    player.TakeFromPlayer(HeldBy::CutsceneCamera);
    player.MakeImmuneToDamage(HeldBy::CutsceneCamera);
}

// Releases what letOnlyWatch took, under the same HeldBy value. TurnOff calls it whatever
// DisablePlayerInput says, because an earlier camera in the row may have taken the controls.
void letPlayAgain(Character& player)
{
    player.ReturnToPlayer(HeldBy::CutsceneCamera);
    player.MakeNotImmuneToDamage(HeldBy::CutsceneCamera);
}

float usualFieldOfView(const Character& player)
{
    // Reads the template, since the field of view of the live camera may still be that of the
    // film.
    return player.GetCameraHolderTemplate()->FindBelow<Camera>(Look::Everywhere)->FieldOfView;
}

/// The HUD is hidden while the player can only watch.
void refreshHUD()
{
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->RefreshPlayerHUD();
}

/// Begins at the end of the frame, as the camera's way back does. Stops if another cinematic camera takes the view, or
/// if something else changes the field of view.
Routine easeFieldOfView(Ref<Camera> camera, float wanted, float seconds)
{
    // Read before the first wait, so a change that something else makes before the end of the
    // frame already stops the loop. The camera must exist at this point; later it is tested in
    // each round.
    const float first = camera->FieldOfView;
    const double start = Time().Now;
    co_await EndOfFrame();
    for (float part = 0, last = first;
         part < 1 && camera && camera->FieldOfView == last && !camera->FindAbove<LevelEditorCinematicCamera>();)
    {
        // From 30 to 60 degrees in 4 seconds, part is 0.25 after 1 second, which gives 37.5. With
        // 0 seconds, part is 1 at once, and nothing is divided by 0.
        part = seconds > 0 ? Clamp01(static_cast<float>((Time().Now - start) / seconds)) : 1;
        camera->FieldOfView = last = Lerp(first, wanted, part);
        co_await NextFrame();
    }
}
} // namespace

void LevelEditorCinematicCamera::Describe(TypeOf<LevelEditorCinematicCamera>& type)
{
    using Self = LevelEditorCinematicCamera;
    type.Field("PreviewInLevelEditor", &Self::PreviewInLevelEditor).IncludeInLevelEditor();
    type.Field("TakeOverTime", &Self::TakeOverTime).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("ReleaseTime", &Self::ReleaseTime).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("DisablePlayerInput", &Self::DisablePlayerInput).IncludeInLevelEditor();
    type.Field("OffsetZ", &Self::OffsetZ).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("FieldOfView", &Self::FieldOfView)
        .IncludeInLevelEditor({.MinValue = 0.5f, .MaxValue = 180, .CanBeAnimated = true});
    type.Field("DontTurnOffOnDisable", &Self::DontTurnOffOnDisable).IncludeInLevelEditor();
    type.Field("LookAtPlayer", &Self::LookAtPlayer).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("LookAtPlayerTransitionTime", &Self::LookAtPlayerTransitionTime)
        .IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("PreviewCamera", &Self::PreviewCamera);
    type.Field("InnerCameraHolder", &Self::InnerCameraHolder);
    type.Method("TurnOn", &Self::TurnOn).CallFromAnimation();
    type.Method("TurnOff", &Self::TurnOff).CallFromAnimation();
}

void LevelEditorCinematicCamera::OnStarted()
{
    _objectPlacedInLevel = Find<ObjectPlacedInLevel>();
    // Comes before the test for screenshots, so the holder is in its place there too, although the
    // listeners and the preview are left out.
    applyOffsetZ();
    if (LevelEditorScreenshotManager::IsTakingScreenshots())
        return;
    const bool isEditing = GameModeManager::IsInLevelEditor();
    // Animated values arrive in the game and in the editor. Changes in the inspector are listened
    // to in the editor only, further down.
    if (_objectPlacedInLevel)
        _objectPlacedInLevel->AddFloatValueAnimationChangedListener(
            {this, &LevelEditorCinematicCamera::onValueChanged});
    // In the game, this switches the preview camera off, whatever PreviewInLevelEditor says.
    SetPreviewCameraVisibility(isEditing && PreviewInLevelEditor);
    if (!isEditing)
        return;
    applyFieldOfView();
    if (_objectPlacedInLevel)
        _objectPlacedInLevel->AddValueChangedListener({this, &LevelEditorCinematicCamera::onValueChanged});
    DispatchEvent(GlobalEvents::LevelEditorCinematicCameraPreviewChanged);
}

void LevelEditorCinematicCamera::SetPreviewCameraVisibility(bool turnOn)
{
    if (PreviewCamera)
        PreviewCamera->Self().SetActive(turnOn);
}

void LevelEditorCinematicCamera::onValueChanged(const std::string& fieldName)
{
    // The other fields are read at the moment they are used, so a change of them needs nothing
    // here.
    if (fieldName == "OffsetZ")
        applyOffsetZ();
    else if (fieldName == "FieldOfView")
        applyFieldOfView();
    else if (fieldName == "PreviewInLevelEditor")
    {
        SetPreviewCameraVisibility(PreviewInLevelEditor);
        DispatchEvent(GlobalEvents::LevelEditorCinematicCameraPreviewChanged);
    }
}

void LevelEditorCinematicCamera::applyOffsetZ()
{
    // An offset of 5 puts the holder at -5 on its own axis. The player's camera hangs below the
    // holder during the film and moves with it.
    if (InnerCameraHolder)
        InnerCameraHolder->SetLocalPosition({0, 0, -OffsetZ});
}

void LevelEditorCinematicCamera::applyFieldOfView()
{
    // The field accepts up to 180, but a perspective picture cannot span that much, so 180 becomes
    // 179.
    const float degrees = std::clamp(FieldOfView, 0.5f, 179.0f);
    if (PreviewCamera)
        PreviewCamera->FieldOfView = degrees;
    // During a transfer to another robot, _camera is still set but the flag is not, and the film
    // no longer changes the field of view.
    if (_camera && _hasTakenOverPlayerCamera)
        _camera->FieldOfView = degrees;
}

// --- Taking the camera ---

void LevelEditorCinematicCamera::TurnOn()
{
    if (GameModeManager::IsInLevelEditor() || _hasTakenOverPlayerCamera)
        return;
    // Added before the tests that can still end this call. TurnOff removes them before its own
    // tests, so they go even if no camera was taken.
    addEventListeners();
    Character* player = livingPlayer();
    if (!player || !player->GetPlayerCamera() || !InnerCameraHolder)
        return;
    Camera* camera = player->GetPlayerCamera();
    PhotoManager::Instance()->TryExitPhotoMode(true);
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    // Forgets the turn of an earlier use. Because the camera also counts as not having looked at
    // the player, the first look starts a new turn if LookAtPlayerTransitionTime is above 0.
    _cameraLookTransitionStartTime = NotTurning;
    _hasTakenOverPlayerCamera = true;
    _wasLookingAtPlayerLastFrame = false;
    _camera = camera;
    // Set before ReparentCamera, whose callback clears it on arrival. For a cut it stays false,
    // and look may straighten the camera at once.
    _isOnItsWay = TakeOverTime > 0;
    player->ReparentCamera(*InnerCameraHolder, TakeOverTime, !LookAtPlayer,
                           Callback<>(*this, [this] { _isOnItsWay = false; }));
    player->SetCameraAnimatorEnabled(false);
    if (DisablePlayerInput)
        letOnlyWatch(*player);
    // The camera that was on until now lets go, and the last one in a row lets the player play again.
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::CinematicCameraTurnedOn, this);
    // Does not wait for the next OnFrame, so a cut already begins with the right direction and
    // field of view.
    look();
    applyFieldOfView();
    refreshHUD();
}

void LevelEditorCinematicCamera::onCinematicCameraTurnedOn(LevelEditorCinematicCamera* camera)
{
    // The event also reaches the camera that sent it, and that one has to keep the view.
    if (!camera || camera == this || !_hasTakenOverPlayerCamera)
        return;
    // Not TurnOff, which would send the view back to the player and away from the camera that has
    // just taken it.
    letGo();
}

void LevelEditorCinematicCamera::TurnOnAfterMidCutscenePlayerReassignment()
{
    // Otherwise, TurnOn would take the film for running and return. It asks for the player again
    // and so finds the new robot's camera.
    _hasTakenOverPlayerCamera = false;
    // A time of 0 makes it a cut. The real value is put back afterwards, for later calls of
    // TurnOn.
    const float takeOverTime = std::exchange(TakeOverTime, 0.0f);
    TurnOn();
    TakeOverTime = takeOverTime;
}

// --- Returning the camera ---

void LevelEditorCinematicCamera::TurnOff()
{
    removeEventListeners();
    if (GameModeManager::IsInLevelEditor() || !_hasTakenOverPlayerCamera)
        return;
    PhotoManager* photos = PhotoManager::Instance();
    if (!photos || !CharacterTracker::Instance())
        return; // the scene is ending
    // Comes before the test for a living player, so photo mode returns even if the player has
    // died.
    photos->SetPhotoModeActivatable(true);
    Character* player = livingPlayer();
    if (!player)
        return letGo(); // the camera was lost with the player, and the next player needs nothing restored
    player->SetCameraAnimatorEnabled(true);
    // If this object is being destroyed with its level, everything still attached to it at the end of the frame is
    // destroyed as well.
    if (Self().IsDoomed())
        player->MovePlayerCameraBack(0);
    else
    {
        // If this camera is turned on again in the same frame, the view leaves this place, and so it stays.
        if (player->IsCameraChildOf(*InnerCameraHolder))
            player->GetPlayerCamera()->Self().SetParent(&Self());
        player->MovePlayerCameraBackNextFrame(ReleaseTime);
    }
    // A doomed object sends the camera back at once, so the field of view jumps too. Otherwise, it
    // eases over the same ReleaseTime as the way back, in a routine that does not belong to this
    // object.
    if (_camera && Self().IsDoomed())
        _camera->FieldOfView = usualFieldOfView(*player);
    else if (_camera)
        StaticRoutineRunner::StartStaticRoutine(easeFieldOfView(_camera, usualFieldOfView(*player), ReleaseTime));
    // Has to come before letGo, which refreshes the HUD: that stays hidden while the player can
    // only watch.
    letPlayAgain(*player);
    letGo();
}

void LevelEditorCinematicCamera::OnDisabled()
{
    // DontTurnOffOnDisable lets the film go on while this object is merely inactive. Destruction
    // overrides it, because the player's camera hangs below this object and would be destroyed
    // with it.
    if (!DontTurnOffOnDisable || Self().IsDoomed())
        TurnOff();
}

// Forgets the camera but neither moves it nor returns the controls. TurnOff does both before it
// calls this for a living player.
void LevelEditorCinematicCamera::letGo()
{
    removeEventListeners();
    _camera = nullptr;
    _hasTakenOverPlayerCamera = false;
    refreshHUD();
}

/// The camera is moving to another robot. Photo mode becomes available again when it arrives.
void LevelEditorCinematicCamera::onConsciousnessTransferStarted()
{
    // Keeps _camera and the listeners, because onDisabledOldMainCamera needs them to recognise the
    // camera and finish the release.
    if (std::exchange(_hasTakenOverPlayerCamera, false))
        refreshHUD();
}

void LevelEditorCinematicCamera::onDisabledOldMainCamera(Camera* camera)
{
    if (!_camera || camera != _camera.Get())
        return;
    // TurnOn had made photo mode unavailable, and a later TurnOff would return early without
    // changing that.
    PhotoManager::Instance()->SetPhotoModeActivatable(true);
    letGo();
}

void LevelEditorCinematicCamera::addEventListeners()
{
    // TurnOn can run again before anything removes the listeners, as after a change of robot. The
    // flag keeps them from being added twice.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::ConsciousnessTransferStarted, this,
                            &LevelEditorCinematicCamera::onConsciousnessTransferStarted);
    events.AddEventListener(GlobalEvents::CinematicCameraTurnedOn, this,
                            &LevelEditorCinematicCamera::onCinematicCameraTurnedOn);
    events.AddEventListener(GlobalEvents::DisabledOldMainCamera, this,
                            &LevelEditorCinematicCamera::onDisabledOldMainCamera);
}

void LevelEditorCinematicCamera::removeEventListeners()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    // The exchange comes first, so the flag is cleared even if the event manager is already gone.
    if (!std::exchange(_hasAddedEventListeners, false) || !events)
        return;
    events->RemoveEventListener(GlobalEvents::ConsciousnessTransferStarted, this,
                                &LevelEditorCinematicCamera::onConsciousnessTransferStarted);
    events->RemoveEventListener(GlobalEvents::CinematicCameraTurnedOn, this,
                                &LevelEditorCinematicCamera::onCinematicCameraTurnedOn);
    events->RemoveEventListener(GlobalEvents::DisabledOldMainCamera, this,
                                &LevelEditorCinematicCamera::onDisabledOldMainCamera);
}

// --- Where it looks ---

void LevelEditorCinematicCamera::OnFrame()
{
    if (_camera)
        look();
    // Asked in every frame, also when no camera is held, because that is what resets its clock.
    if (_victory.HasPassedWithoutEnd(*this, _hasTakenOverPlayerCamera))
        TurnOff();
}

void LevelEditorCinematicCamera::look()
{
    const Character* player = CharacterTracker::Instance()->GetPlayer();
    // Without a player, it behaves as if LookAtPlayer were off.
    const bool looksAtPlayer = LookAtPlayer && player;
    if (looksAtPlayer)
        // Uses the drawn position, because the player would jitter in the picture otherwise.
        _cameraLookAtPosition =
            player->GetPositionForAIToAimAt(false) + player->Self().Drawn().Origin - player->Position();
    // A turn starts on a change in either direction, to the player or away. With a transition time
    // of 0 there is none, and the direction changes at once.
    if (looksAtPlayer != std::exchange(_wasLookingAtPlayerLastFrame, looksAtPlayer))
        _cameraLookTransitionStartTime = LookAtPlayerTransitionTime > 0 ? Time().Now : NotTurning;
    // While nothing turns, this number has no meaning. It can do no more than set NotTurning
    // again, and part is then 1.
    const double passed = Time().Now - _cameraLookTransitionStartTime;
    if (passed > LookAtPlayerTransitionTime)
        _cameraLookTransitionStartTime = NotTurning;
    const bool isTurning = _cameraLookTransitionStartTime != NotTurning;
    // With a transition time of 2, part is 0.25 after half a second. On the way back from the
    // player, the target is then a quarter of the way from the last known player position to the
    // point ahead.
    const float part = isTurning ? Clamp01(static_cast<float>(passed / LookAtPlayerTransitionTime)) : 1;

    Object& eye = _camera->Self();
    if (looksAtPlayer)
    {
        // LookAt below gives the final angles. During a turn, the eye is then set back to a place
        // between these old ones and the final ones.
        const Vector3 before = eye.LocalEuler();
        eye.LookAt(_cameraLookAtPosition);
        if (!isTurning)
            return;
        const Vector3 there = eye.LocalEuler();
        // The step is a share of the angle that is left. With a part of 0.25 and a frame of 0.02
        // seconds, it is 0.05, and it grows with part, so the turn begins gently.
        const float step = std::min(1.0f, part * Time().Delta * 10);
        eye.SetLocalEuler(before + Vector3(DeltaAngle(before.X, there.X), DeltaAngle(before.Y, there.Y),
                                           DeltaAngle(before.Z, there.Z)) *
                                       step);
    }
    else if (isTurning)
        eye.LookAt(Lerp(_cameraLookAtPosition,
                        InnerCameraHolder->Position() + InnerCameraHolder->Forward() * pointAhead, part));
    else if (!_isOnItsWay) // otherwise, it turns while it moves here
        eye.SetLocalRotation({});
}

} // namespace tarnwick
