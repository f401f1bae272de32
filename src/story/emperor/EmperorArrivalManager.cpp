#include "story/emperor/EmperorArrivalManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "flow/GameModeManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/movers/StraightMovers.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/model/CharacterModel.h"
#include "robot/walkers/MortarWalker.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

namespace
{
constexpr float secondsUntilHeSpeaks = 2, shake = 0.1f;

void setSpeechAnimatorEnabled(bool enabled)
{
    SpeechAudioManager::Instance()->GetSpeakerDefinition(SpeakerNames::Emperor).SpeechAnimator->SetEnabled(enabled);
}
} // namespace

void EmperorArrivalManager::Describe(TypeOf<EmperorArrivalManager>& type)
{
    using T = EmperorArrivalManager;
    type.Field("EmperorSectionGO", &T::EmperorSectionGO);
    type.Field("EmperorSectionAnimator", &T::EmperorSectionAnimator);
    type.Field("EmperorCharacterModel", &T::EmperorCharacterModel);
    type.Field("BattleCruiserGO", &T::BattleCruiserGO);
    type.Field("BattleCruiserHangarSpawnPoint", &T::BattleCruiserHangarSpawnPoint);
    type.Field("EnemyFallDuration", &T::EnemyFallDuration).AtLeast(0);
    type.Field("SpiderMoveWayPoint", &T::SpiderMoveWayPoint);
    type.Field("DescentVFXTemplate", &T::DescentVFXTemplate);
    type.Field("SmallLandingVFXTemplate", &T::SmallLandingVFXTemplate);
    type.Field("BigLandingVFXTemplate", &T::BigLandingVFXTemplate);
    type.Field("Spectacle", &T::Spectacle);
    type.Field("SecondsOfSpectacle", &T::SecondsOfSpectacle).AtLeast(0);
    type.Field("LandingShot", &T::LandingShot);
    type.Field("SecondsOfLandingShot", &T::SecondsOfLandingShot).AtLeast(0);
    type.Field("SpeechShot", &T::SpeechShot);
    type.Field("SecondsOfSpeechShot", &T::SecondsOfSpeechShot).AtLeast(0);
    type.Field("SpeechView", &T::SpeechView);
}

void EmperorArrivalManager::Initialize()
{
    refreshEmperorVisibilty();
    using T = EmperorArrivalManager;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &T::forgetArrival);
    events.AddEventListener(GlobalEvents::LevelSpawnedWithProgressTrigger, this, &T::onLevelSpawnedWithProgressTrigger);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &T::arrive);
    events.AddEventListener(GlobalEvents::LastSpeechSentenceInSequenceStarted, this, &T::onLastSentenceStarted);
    events.AddEventListener(GlobalEvents::SpeechSequenceFinished, this, &T::onSpeechFinished);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &T::refreshEmperorVisibilty);
    events.AddEventListener(GlobalEvents::MetagameDataReset, this, &T::refreshEmperorVisibilty);
}

void EmperorArrivalManager::refreshEmperorVisibilty()
{
    const bool isVisible = GameModeManager::EmperorCanBeVisible();
    if (!EmperorSectionGO)
        return;
    EmperorSectionGO->SetActive(isVisible);
    if (!isVisible)
        return;
    EmperorSectionAnimator->Play("Revealed");
    pose("Sitting", true);
}

void EmperorArrivalManager::SetBattleCruiserVisible(bool visible)
{
    if (BattleCruiserGO)
        BattleCruiserGO->SetActive(visible);
}

void EmperorArrivalManager::pose(std::string_view state, bool isSitting) const
{
    EmperorCharacterModel->SetUpperBool("IsSitting", isSitting);
    EmperorCharacterModel->PlayUpper(state);
    EmperorCharacterModel->PlayLegs(state);
}

void EmperorArrivalManager::letScreensShowEmperor(bool shown) const
{
    if (ArenaCameraManager* cameras = ArenaCameraManager::Instance())
        cameras->SnapToView(shown ? *SpeechView : *cameras->CommentatorTarget);
}

void EmperorArrivalManager::PlayGenericSpeechSequence()
{
    EmperorSectionAnimator->Play("ThroneBack");
    pose("StandUp", false);
    letScreensShowEmperor(true);
}

void EmperorArrivalManager::StopGenericSpeechSequence()
{
    EmperorSectionAnimator->Play("ThroneBackToFront");
    pose("SitDown", true);
    letScreensShowEmperor(false);
}

// --- Arrival ---

/// Clears the state of the previous arrival, because this is another level.
void EmperorArrivalManager::forgetArrival()
{
    _isExpected = _isGuardDue = _isThroneDue = false;
    stopFilming();
    _speech.Stop();
    _guard.Stop();
    _hiddenEnemyCharacters.clear();
}

void EmperorArrivalManager::onLevelSpawnedWithProgressTrigger(MetagameProgress progressTrigger)
{
    if (progressTrigger != MetagameProgress::P1_EmperorArrived ||
        MetagameProgressManager::Instance()->CurrentProgressHasReached(progressTrigger))
        return;
    _isExpected = true;
    EmperorSectionGO->SetActive(true);
    EmperorSectionAnimator->Play("Hidden");
    CutSceneManager::Instance()->SetLevelMusicOverride(AudioLibrary::Instance()->EmperorSpeechMusic);
    DelegateScheduler::Instance()->Schedule(this, &EmperorArrivalManager::hideEnemies, 0.2);
}

void EmperorArrivalManager::hideEnemies()
{
    if (!_isExpected)
        return;
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
    {
        _hiddenEnemyCharacters.emplace_back(enemy);
        enemy->Self().SetActive(false);
    }
}

void EmperorArrivalManager::arrive()
{
    if (!std::exchange(_isExpected, false))
        return;
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.StopCurrentSequence();
    speech.PlaySequence("EmperorArrives", true, 0);
    EmperorSectionGO->SetActive(true);
    EmperorSectionAnimator->Play("Reveal");
    setSpeechAnimatorEnabled(false);
    AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::IntroAmazed);
    CutSceneManager::Instance()->PanToObjectAndBack(*Spectacle, SecondsOfSpectacle, true);
}

void EmperorArrivalManager::OnEmperorStartedFalling()
{
    pose("Falling", false);
    LandingShot->TurnOn();
    _shot = Start(film());
}

Routine EmperorArrivalManager::film()
{
    co_await Seconds(SecondsOfLandingShot);
    SpeechShot->TurnOn();
    // Moves the camera forward to its place from behind.
    Object& eye = *SpeechShot->InnerCameraHolder;
    eye.SetLocalPosition({0, 0, -SpeechShot->OffsetZ});
    Tween::Move(eye, {}, {.Ease = Ease::InOutQuad, .Time = SecondsOfSpeechShot, .IsLocal = true});
}

void EmperorArrivalManager::stopFilming()
{
    _shot.Stop();
    for (LevelEditorCinematicCamera* shot : {LandingShot.Get(), SpeechShot.Get()})
        if (shot)
            shot->TurnOff();
}

void EmperorArrivalManager::OnEmperorLanded()
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->EmperorLand);
    pose("Land", false);
    PlayerCameraManager::Instance()->ShakeCamera(shake, 1);
    letScreensShowEmperor(true);
    AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::VictoryCheer);

    _isGuardDue = _isThroneDue = true;
    setSpeechAnimatorEnabled(true);
    SpeechAudioManager::Instance()->PlaySequence("EmperorSpeech1", true, secondsUntilHeSpeaks);
    _speech = Start(goOnWhenNobodySpeaks());
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P1_EmperorArrived);
}

/// The guard has to come even if the speech cannot be played or is cut short.
Routine EmperorArrivalManager::goOnWhenNobodySpeaks()
{
    co_await Seconds(secondsUntilHeSpeaks + 1);
    co_await Until([] { return !SpeechAudioManager::Instance()->IsAnyoneSpeaking(); });
    onLastSentenceStarted();
    onSpeechFinished();
}

void EmperorArrivalManager::onSpeechFinished()
{
    if (!std::exchange(_isThroneDue, false))
        return;
    EmperorSectionAnimator->Play("ThroneEnter");
    pose("SitDown", true);
    letScreensShowEmperor(false);
}

void EmperorArrivalManager::onLastSentenceStarted()
{
    if (!std::exchange(_isGuardDue, false))
        return;
    stopFilming();
    CutSceneManager::Instance()->InstantlySnapPlayerOrientationTo(*Spectacle);
    _guard = Start(sendGuard());
}

/// The formation is the same in the hangar, at the waypoint and on the floor.
Routine EmperorArrivalManager::sendGuard()
{
    std::vector<Ref<Character>> guard = std::exchange(_hiddenEnemyCharacters, {});
    std::erase_if(guard, [](const Ref<Character>& robot) { return !robot; });
    if (guard.empty())
        co_return;
    Vector3 centre;
    for (const Ref<Character>& robot : guard)
        centre += robot->Position() / static_cast<float>(guard.size());
    const Vector3 lift = BattleCruiserHangarSpawnPoint->Position() - centre;
    for (const Ref<Character>& robot : guard)
    {
        robot->Self().SetActive(true);
        robot->DisableAI();
        robot->SetMovementSimulationDisabled(true);
        const Vector3 goal = robot->Position();
        robot->Self().SetPosition(goal + lift);
        App::Current().World.Instantiate(*DescentVFXTemplate, Placement(robot->Self()));
        robot->Self().Add<LinearWaypointMover>().StartMoving({SpiderMoveWayPoint->Position() + goal - centre, goal},
                                                             EnemyFallDuration);
    }
    // The player gets control back well before the enemies land.
    CutSceneManager::Instance()->PanToObjectAndBack(guard.front()->Self(), EnemyFallDuration * 0.6f, true);
    const AudioClipDefinition& riser = AudioLibrary::Instance()->EmperorSpeechEndRiser;
    AudioManager::Instance()->PlayClipGlobal(
        riser, std::max(0.0f, EnemyFallDuration - (riser.Clip ? static_cast<float>(riser.Clip->Length()) : 0)));

    co_await Seconds(EnemyFallDuration);
    showLanding(guard);
    co_await Seconds(0.3);
    for (const Ref<Character>& robot : guard)
    {
        if (!robot)
            continue;
        robot->EnableAI();
        robot->SetMovementSimulationDisabled(false);
        if (auto* mover = robot->As<FirstPersonMover>())
            mover->RefreshWeaponAnimatorProperties();
    }
}

void EmperorArrivalManager::showLanding(const std::vector<Ref<Character>>& guard) const
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->SpiderLand);
    AudioManager::Instance()->PlayCombatMusic();
    AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::Idle);
    for (const Ref<Character>& robot : guard)
        if (robot)
            App::Current().World.Instantiate(robot->As<MortarWalker>() ? *BigLandingVFXTemplate
                                                                       : *SmallLandingVFXTemplate,
                                             Placement(robot->Position().Flat()));
    PlayerCameraManager::Instance()->ShakeCamera(shake, 0.5f);
}

} // namespace tarnwick
