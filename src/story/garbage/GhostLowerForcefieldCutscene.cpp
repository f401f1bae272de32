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
#include "robot/character/ClearSight.h"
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
        constexpr float inFront = 16, rise = 0.08f; // the gate's frame must not hide the face, nor the picture's edge
        const float distance = std::max(0.0f, way.Length() - inFront);
        GhostFaceMover->MoveTo(GhostFaceMover->Position() + way.Unit() * distance + Vector3(0, distance * rise, 0),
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

/// The wreck of the last enemy often hangs right in front of the face during the entire speech, so even what hides only
/// a part of it fades out.
void GhostLowerForcefieldCutscene::OnLateFrame()
{
    const Camera* camera = Camera::Main();
    if (!_isSpeaking || !camera || !GhostFaceAnimator)
        return;
    const Matrix& face = GhostFaceAnimator->Self().Drawn();
    const Vector3 eye = camera->Self().Drawn().Origin;
    constexpr float near = 5, secondsBetweenSurveys = 0.16f;
    _timeToNextSurvey -= Time().UnscaledDelta;
    if (_timeToNextSurvey <= 0)
    {
        _timeToNextSurvey = secondsBetweenSurveys;
        Bounds around;
        around.Add(face.Origin);
        around.Add(eye);
        around.Grow(near);
        _drawn.CountsFaded = true;
        _drawn.Gather(around, camera->Layers, _player && _player->IsAlive() ? &_player->Self() : &Self());
    }
    std::vector<Vector3> parts;
    for (const float y : {-2.4f, -1.4f, -0.4f, 0.6f, 1.6f, 2.6f})
        for (const float x : {-1.5f, -0.5f, 0.5f, 1.5f})
            parts.push_back(face.Point({x, y, 2.6f}));
    std::vector<MeshRenderer*> inTheWay;
    _drawn.EachBetween(eye, parts,
                       [&](size_t, const DrawnThings::Hit& hit)
                       {
                           if (ClearSight::MayFade(*hit.Who))
                               inTheWay.push_back(hit.Who);
                       });
    _faded.Update(inTheWay, {}, Time().UnscaledDelta);
}

void GhostLowerForcefieldCutscene::giveControlBack()
{
    _isSpeaking = false;
    _faded.Restore();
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
