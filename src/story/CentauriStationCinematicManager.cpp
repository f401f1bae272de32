/*
 * Runs the story around the station: it shows the station scene, stages the arrival of the lift,
 * holds the enemies until the emperor has spoken, and later counts harvested humans. Initialize
 * subscribes to the global events that drive most of this, while OnFrame watches for a speech that
 * ended without an event and advances the harvest. A level with the matching trigger sets
 * _isLiftAwaited, the arriving lift trades it for _isSpeechDue, and the end of the speech clears
 * that. Story progress decides whether the scene exists and whether the harvest runs.
 */
#include "story/CentauriStationCinematicManager.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/hazards/MovingPlatform.h"
#include "presentation/arena/ArenaTVManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/Character.h"
#include "robot/character/PlayerCameraManager.h"
#include "story/CentauriStationScene.h"
#include "story/CutSceneManager.h"
#include "story/emperor/EmperorArrivalManager.h"

namespace tarnwick
{

namespace
{
constexpr float secondsToLookAtStation = 9;

// True only in story mode and at exactly this stage. storyHasReached does not look at the game
// mode, so onLevelOver checks that itself.
bool storyIsAt(MetagameProgress progress)
{
    return GameFlowManager::Instance()->IsStoryMode() &&
           MetagameProgressManager::Instance()->CurrentProgressEquals(progress);
}

bool storyHasReached(MetagameProgress progress)
{
    return MetagameProgressManager::Instance()->CurrentProgressHasReached(progress);
}

/// Switches off the emperor's speech light in the arena while he can be seen speaking.
void setEmperorsSpeechAnimatorEnabled(bool value)
{
    if (ISpeechAnimator* animator =
            SpeechAudioManager::Instance()->GetSpeakerDefinition(SpeakerNames::Emperor).SpeechAnimator)
        animator->SetEnabled(value);
}
} // namespace

void CentauriStationCinematicManager::Describe(TypeOf<CentauriStationCinematicManager>& type)
{
    using T = CentauriStationCinematicManager;
    type.Field("SceneTemplate", &T::SceneTemplate);
    type.Field("ThroneTV", &T::ThroneTV);
    type.Field("ThroneTVFallOffset", &T::ThroneTVFallOffset);
    type.Field("ThroneTVMoveHash", &T::ThroneTVMoveHash);
    type.Field("JetpackBotSpawnTime", &T::JetpackBotSpawnTime);
    type.Field("HarvestRates", &T::HarvestRates);
    type.Field("CentauriTVMaterial", &T::CentauriTVMaterial);
    type.Field("PillarFirstMoveTime", &T::PillarFirstMoveTime);
    type.Field("PillarSeenMoveTime", &T::PillarSeenMoveTime);
}

void CentauriStationCinematicManager::Initialize()
{
    using T = CentauriStationCinematicManager;
    // Brings the scene and the harvest in line with the current progress before any event arrives.
    RefreshAlphaCentauriVisibility();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawnedWithProgressTrigger, this, &T::onLevelSpawned);
    // This handler clears _isLiftAwaited and the one above sets it. For a level at the station,
    // LevelSpawned therefore has to be sent before LevelSpawnedWithProgressTrigger, or the lift
    // would be ignored.
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &T::onAnyLevelSpawned);
    events.AddEventListener(GlobalEvents::ArenaLiftPassedHalfwayPoint, this, &T::onLiftHalfwayUp);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &T::onLiftArrived);
    for (const Event<> name : {GlobalEvents::GameRestarted, GlobalEvents::MetagameDataReset})
        events.AddEventListener(name, this, &T::RefreshAlphaCentauriVisibility);
    for (const Event<> name : {GlobalEvents::LevelDefeated, GlobalEvents::PlayerKilledWithNoClones})
        events.AddEventListener(name, this, &T::onLevelOver);
    events.AddEventListener(GlobalEvents::SpeechSequenceFinished, this, &T::onSpeechFinished);
}

// --- Visibility ---

void CentauriStationCinematicManager::RefreshAlphaCentauriVisibility()
{
    // Outside these two stages, and outside story mode, the scene is removed. The screens are only
    // cleared if there was a scene.
    if (storyIsAt(MetagameProgress::P3_ReachedAlphaCentauri) || storyIsAt(MetagameProgress::P4_HarvestStarted))
        createScene();
    else if (const CentauriStationScene* scene = std::exchange(_centauriStationScene, nullptr))
    {
        scene->Self().Destroy();
        if (ArenaTVManager* screens = ArenaTVManager::Instance())
            screens->ClearMainChannelMaterial();
    }
    // A refresh during the harvest starts it again from the first rate and from the present time.
    // The humans already in storage stay, so countHarvest then skips the rates that they have
    // outgrown, one per frame.
    _isHarvestingActive = false;
    if (storyIsAt(MetagameProgress::P4_HarvestStarted))
        startHarvest();
    refreshThroneTV();
}

void CentauriStationCinematicManager::createScene()
{
    // Several handlers call this without knowing whether an earlier one has made the scene.
    // Without a template it stays null, so its users have to check.
    if (_centauriStationScene || !SceneTemplate)
        return;
    _centauriStationScene = App::Current().World.Instantiate(*SceneTemplate);
    if (ArenaTVManager* screens = ArenaTVManager::Instance(); screens && CentauriTVMaterial)
        screens->SetMainChannelMaterial(CentauriTVMaterial);
}

void CentauriStationCinematicManager::refreshThroneTV()
{
    if (ThroneTV)
        ThroneTV->SetActive(GameFlowManager::Instance()->IsStoryMode() &&
                            LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::ShowBigArenaTVOnStart));
}

void CentauriStationCinematicManager::AnimateThroneTVIn()
{
    if (!ThroneTV)
        return;
    ThroneTV->SetActive(true);
    // The current position is taken as the place to land, so the screen has to be at rest there
    // when this is called. With a place at height 5 and an offset of 20 upwards, it starts at 25
    // and comes down to 5. The object needs a TweenMover.
    const Vector3 place = ThroneTV->Position();
    ThroneTV->SetPosition(place + ThroneTVFallOffset);
    ThroneTV->Find<TweenMover>()->MoveTo(place, ThroneTVMoveHash,
                                         Callback<>(this, &CentauriStationCinematicManager::onThroneTVLanded));
}

void CentauriStationCinematicManager::onThroneTVLanded()
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->ThroneTVLanded);
    PlayerCameraManager::Instance()->ShakeCamera(0.3f, 0.5f);
}

// --- The level beside the station ---

void CentauriStationCinematicManager::onAnyLevelSpawned()
{
    _isLiftAwaited = false; // the level that was waiting for it is gone
    refreshThroneTV();
}

void CentauriStationCinematicManager::onLevelSpawned(MetagameProgress progressTrigger)
{
    if (progressTrigger != MetagameProgress::P3_ReachedAlphaCentauri)
        return;
    _isLiftAwaited = true;
    // On the first visit the progress is still too low for the scene, so this removes any leftover
    // one, and onLiftHalfwayUp creates it.
    RefreshAlphaCentauriVisibility();
    // This runs once, so an enemy that the tracker does not list by then is not held back.
    After(0.2, [this] { letEnemiesWait(); });
}

// Enemies that already wait for a trigger are left out of the list, so the end of the speech does
// not wake them early.
void CentauriStationCinematicManager::letEnemiesWait()
{
    _enemyCharacters.clear();
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (AIController* ai = enemy->Find<AIController>(); ai && !ai->IsWaitingOnTrigger())
        {
            ai->SetWaitingOnTrigger(true);
            _enemyCharacters.emplace_back(enemy); // no zone will wake this enemy
        }
}

void CentauriStationCinematicManager::onLiftHalfwayUp()
{
    // The flag is only read here, because onLiftArrived still needs it.
    if (!_isLiftAwaited)
        return;
    createScene();
    if (ThroneTV)
        ThroneTV->SetActive(true);
    EmperorArrivalManager::Instance()->PlayGenericSpeechSequence();
}

void CentauriStationCinematicManager::onLiftArrived()
{
    // Clearing the flag makes a second arrival in the same level do nothing.
    if (!std::exchange(_isLiftAwaited, false))
        return;
    // Has to be read before the progress is set, or a first visit would look like a repeated one.
    const bool wasHereBefore = storyHasReached(MetagameProgress::P3_ReachedAlphaCentauri);
    if (!wasHereBefore)
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P3_ReachedAlphaCentauri);
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.StopCurrentSequence();
    speech.PlaySequence(wasHereBefore ? "EmperorSpeechCentuariRepeat" : "EmperorSpeechCentuari", true, 0);
    setEmperorsSpeechAnimatorEnabled(false);
    // Set after the old sequence was stopped. If it were set earlier, a finish event from that
    // stop would wake the enemies at once.
    _isSpeechDue = true;

    createScene();
    // The first visit gets the intro, a camera pan and delayed jetpack bots. A repeat before the
    // harvest goes straight to the fight, and later repeats start neither.
    if (!wasHereBefore)
    {
        if (_centauriStationScene)
        {
            _centauriStationScene->Play("Intro");
            if (_centauriStationScene->Sight)
                CutSceneManager::Instance()->PanToObjectAndBack(*_centauriStationScene->Sight, secondsToLookAtStation,
                                                                true);
            // The callback holds its own reference to the scene, since the member may have been
            // cleared or replaced when the time is up.
            _centauriStationScene->After(JetpackBotSpawnTime,
                                         [scene = _centauriStationScene] { scene->BeginSpawningJetpackBots(); });
        }
    }
    else if (_centauriStationScene && !storyHasReached(MetagameProgress::P4_HarvestStarted))
    {
        _centauriStationScene->Play("IdleFight");
        _centauriStationScene->BeginSpawningJetpackBots();
    }
    movePillars(wasHereBefore ? PillarSeenMoveTime : PillarFirstMoveTime);
}

void CentauriStationCinematicManager::movePillars(float time)
{
    // Moves every MovingPlatform below the level, whatever it is used for. Without a current
    // level, nothing happens.
    if (const Object* level = LevelManager::Instance()->GetCurrentLevelTransform())
        for (MovingPlatform* pillar : level->AllBelow<MovingPlatform>())
            pillar->OverrideTimeAndMoveStartToEndAndStop(time);
}

void CentauriStationCinematicManager::onSpeechFinished()
{
    // Both the event and the check in OnFrame lead here. The first one clears the flag, so the
    // enemies are released once, and the end of an unrelated speech has no effect.
    if (!std::exchange(_isSpeechDue, false))
        return;
    EmperorArrivalManager::Instance()->StopGenericSpeechSequence();
    setEmperorsSpeechAnimatorEnabled(true);
    for (const Character* enemy : std::exchange(_enemyCharacters, {}))
    {
        // An enemy may have been destroyed or killed while it waited.
        AIController* ai = enemy && enemy->IsAlive() ? enemy->Find<AIController>() : nullptr;
        if (!ai)
            continue;
        ai->SetWaitingOnTrigger(false);
        // Outside combat the enemy stops waiting, but its AI is not switched on here.
        if (GameFlowManager::Instance()->IsInCombat())
            ai->SetEnabled(true);
    }
}

void CentauriStationCinematicManager::onLevelOver()
{
    // Only the level that belongs to the station starts the harvest. After the first time the
    // progress has reached P4_HarvestStarted, so a second event cannot reset the harvest clock.
    const LevelDescription* level = LevelManager::Instance()->GetLastSpawnedLevelDescription();
    if (!GameFlowManager::Instance()->IsStoryMode() || !level ||
        level->ProgressTrigger != MetagameProgress::P3_ReachedAlphaCentauri ||
        storyHasReached(MetagameProgress::P4_HarvestStarted))
        return;
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P4_HarvestStarted);
    startHarvest();
}

// --- The harvest ---

void CentauriStationCinematicManager::startHarvest()
{
    // Set before the scene is checked, so humans are counted even if there is no scene to show
    // them.
    _isHarvestingActive = true;
    _lastHarvestTime = Time().Now;
    _harvestIndex = 0;
    if (!_centauriStationScene)
        return;
    _centauriStationScene->HumansInStorageCanvas->SetActive(true);
    _centauriStationScene->TransitionToHarvestInProgressIfNotAlreadyThere();
}

void CentauriStationCinematicManager::OnFrame()
{
    // A speech that could not start or was interrupted never sends its event.
    if (_isSpeechDue && !SpeechAudioManager::Instance()->IsAnyoneSpeaking())
        onSpeechFinished();
    countHarvest();
}

void CentauriStationCinematicManager::countHarvest()
{
    if (!_isHarvestingActive || _harvestIndex >= static_cast<int>(HarvestRates.size()))
        return;
    const HumanHarvestRate& rate = HarvestRates[static_cast<size_t>(_harvestIndex)];
    GameDataManager& run = *GameDataManager::Instance();
    // Only whole humans are added, and the clock advances by just the time they took. At 4 per
    // second, 0.6 seconds give 2.4, cut to 2; the clock moves by 0.5 and the other 0.1 counts
    // later. A rate of 0 gives a count of 0, so the division below is not reached.
    const int count = CutToInt(static_cast<float>(rate.HumansPerSecond * (Time().Now - _lastHarvestTime)));
    if (count > 0)
    {
        _lastHarvestTime += count / static_cast<double>(rate.HumansPerSecond);
        // Adds no more than still fits into an int: with room for 3, a count of 10 adds 3.
        run.IncreaseNumHumansInStorage(std::min(count, std::numeric_limits<int>::max() - run.GetNumHumansInStorage()));
    }
    // A limit below 1 means that this rate never ends. With a limit of 100, the next rate follows
    // at 101. After the last rate the index equals the size, and counting stops.
    if (rate.TransitionRateAfter >= 1 && run.GetNumHumansInStorage() > rate.TransitionRateAfter)
        ++_harvestIndex;
}

void CentauriStationCinematicManager::ExplodeStation()
{
    // The explosion plays even if the story is already past this point, while the progress is
    // saved only the first time. The scene object remains until the next
    // RefreshAlphaCentauriVisibility.
    if (_centauriStationScene)
        _centauriStationScene->ExplodeStation();
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    if (storyHasReached(MetagameProgress::P5_DestroyedAlphaCentauri))
        return;
    story.SaveSecondEscapedHumanData();
    story.SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
}

} // namespace tarnwick
