#include "story/garbage/GhostLowerForcefieldCutscene.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/input/TweenMover.h"
#include "engine/render/Camera.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/light/ColorGradingSwapper.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageForceField.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

namespace
{
Found<ColorGradingSwapper> coloursOfMainCamera()
{
    const Camera* camera = Camera::Main();
    return camera ? camera->Find<ColorGradingSwapper>() : nullptr;
}
} // namespace

void GhostLowerForcefieldCutscene::Describe(TypeOf<GhostLowerForcefieldCutscene>& type)
{
    using T = GhostLowerForcefieldCutscene;
    type.Field("GhostFaceAnimator", &T::GhostFaceAnimator);
    type.Field("GhostFaceMover", &T::GhostFaceMover);
    type.Field("FirstSight", &T::FirstSight);
    type.Field("SlowedTimeScale", &T::SlowedTimeScale).AtLeast(0.001f);
    type.Field("GhostFaceMoveToForcefieldHash", &T::GhostFaceMoveToForcefieldHash);
    type.Field("GhostFaceMoveBackHash", &T::GhostFaceMoveBackHash);
}

void GhostLowerForcefieldCutscene::Initialize()
{
    _player = CharacterTracker::Instance()->GetPlayerRobot();
    if (!_player || !_player->IsAlive())
        return waitForNextPlayer();
    Self().SetActive(true);
    Self().SetParent(&_player->Self());
    Self().SetLocalPose({}, {});

    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.SetSpeechAnimator(SpeakerNames::Ghost, GhostFaceAnimator);
    speech.PlaySequence("GhostLowerForcefield", false, SlowedTimeScale);
    _isSpeaking = true;
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->GhostSpeechMusic);
    TimeManager::Instance()->SetTimeScaleForSeconds(SlowedTimeScale, 10000);
    if (ColorGradingSwapper* colours = coloursOfMainCamera())
        colours->SwapColorToGhostBlue();
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    _player->DisableMainPlayerInput();
    _player->ResetInputKeys(); // otherwise, the player would keep moving during the entire speech
    if (FirstSight)
    {
        _player->SetCameraLookAtTarget(FirstSight);
        _player->SetCameraLookAtSpeedMultiplier(1 / SlowedTimeScale);
    }

    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListenerOnce(GlobalEvents::SpeechSequenceFinished, this,
                                &GhostLowerForcefieldCutscene::onSpeechFinished);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &GhostLowerForcefieldCutscene::onCharacterKilled);
    After(SlowedTimeScale * 7, [this] { rotateToForceField(); });
}

void GhostLowerForcefieldCutscene::waitForNextPlayer()
{
    Self().SetParent(LevelSpecificWorldRoot::Root());
    Self().SetActive(false);
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::ArenaLiftArrivedAtArena, this,
                                                         &GhostLowerForcefieldCutscene::Initialize);
}

void GhostLowerForcefieldCutscene::rotateToForceField()
{
    const auto say = [](const char* whatIsMissing)
    { TheLog().Message(std::string("[GhostLowerForcefieldCutscene.rotateToForceField()] : ") + whatIsMissing); };
    const GarbageManager* garbage = GarbageManager::Instance();
    if (!garbage)
        say("GarbageManager.Instance is null");
    else if (!garbage->GarbageForceField)
        say("GarbageManager.Instance.GarbageForceField is null");
    else if (!GhostFaceMover)
        say("GhostFaceMover is null");
    else if (!CharacterTracker::Instance())
        say("CharacterTracker.Instance is null");
    else
    {
        Object& forceField = garbage->GarbageForceField->Self();
        const Vector3 way = forceField.Position() - Position();
        Self().SetEuler({0, YawOf(way), 0});
        if (_player)
        {
            _player->SetCameraLookAtTarget(&forceField);
            _player->SetCameraLookAtSpeedMultiplier(1 / SlowedTimeScale);
        }
        GhostFaceMover->MoveTo(GhostFaceMover->Position() + way.Unit() * (way.Length() - 10) + Vector3(0, 5, 0),
                               GhostFaceMoveToForcefieldHash);
    }
    After(SlowedTimeScale * 5, [this] { moveFaceBack(); });
}

void GhostLowerForcefieldCutscene::moveFaceBack()
{
    if (_player && FirstSight)
        _player->SetCameraLookAtTarget(FirstSight);
    if (GhostFaceMover)
        GhostFaceMover->MoveTo(Vector3(), GhostFaceMoveBackHash);
    else
        TheLog().Message("GhostFaceMover has be GC");
}

// --- End ---

void GhostLowerForcefieldCutscene::onCharacterKilled(Character* character)
{
    if (character == _player.Get())
        Self().SetParent(LevelSpecificWorldRoot::Root()); // the gate still has to be opened for the player's clone
}

void GhostLowerForcefieldCutscene::OnFrame()
{
    // A speech that could not start or was interrupted never sends its event.
    if (_isSpeaking && !SpeechAudioManager::Instance()->IsAnyoneSpeaking())
        onSpeechFinished();
}

void GhostLowerForcefieldCutscene::OnLateFrame()
{
    const Camera* camera = Camera::Main();
    if (!_isSpeaking || !camera || !GhostFaceAnimator)
        return;
    const Matrix& face = GhostFaceAnimator->Self().Drawn();
    const Vector3 eyes[] = {face.Point({-1, 0.6f, 1.5f}), face.Point({1, 0.6f, 1.5f})};
    constexpr float near = 5;
    _sight.Keep(*camera, face.Origin, near, _player && _player->IsAlive() ? _player->Self() : Self(), eyes);
}

void GhostLowerForcefieldCutscene::giveControlBack()
{
    _isSpeaking = false;
    TimeManager::Instance()->RestoreTimeScale();
    if (PhotoManager* photos = PhotoManager::Instance())
        photos->SetPhotoModeActivatable(true);
    if (ColorGradingSwapper* colours = coloursOfMainCamera())
        colours->SwapColorToDefault();
    if (!_player)
        return;
    _player->ClearCameraLookAtTarget();
    _player->SetCameraLookAtSpeedMultiplier(1);
    if (_player->IsAlive())
        _player->EnableMainPlayerInput(false);
}

void GhostLowerForcefieldCutscene::onSpeechFinished()
{
    if (!_isSpeaking)
        return;
    giveControlBack();
    if (GarbageManager* garbage = GarbageManager::Instance())
    {
        garbage->StartGarbageCollection();
        garbage->DisableGarbageForcefield();
        garbage->SetGarbageConveyorBeltSpeedMultiplier(3);
    }
    SpeechAudioManager::Instance()->PlaySequence("GhostLowerForcefieldReaction", true, 8);
    DispatchEvent(GlobalEvents::GhostLoweredForcefieldForEscape);
    Self().Destroy();
}

void GhostLowerForcefieldCutscene::OnDestroyed()
{
    // Handles removal in the middle of a sentence, together with the level or the player.
    if (_isSpeaking && TimeManager::Instance() && CharacterTracker::Instance())
        giveControlBack();
}

} // namespace tarnwick
