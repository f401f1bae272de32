/*
 * Starts and clears away story scenes, keeps the flag for a running cutscene, and turns the
 * player's camera towards things worth seeing. Scenes are created from templates or switched on in
 * the level, and HideCutsceneObjects puts them away again. Camera glances are routines that run
 * over several frames, with a single one at a time held in _glance. They take the player's input
 * under their own HeldBy value and give it back at the end.
 */
#include "story/CutSceneManager.h"
#include "ai/CharacterTracker.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "flow/GameFlowManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/arena/ArenaArrowManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputController.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/ConstructionProps.h"
#include "story/GhostWin1Cutscene.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "story/garbage/GarbageBotEscapeScene.h"
#include "story/garbage/GarbageEscapeCutscene.h"
#include "story/garbage/GhostLowerForcefieldCutscene.h"

namespace tarnwick
{

namespace
{
void showArrowsToGarbageGate(bool shown)
{
    if (const ArenaArrowManager* arrows = ArenaArrowManager::Instance(); arrows && arrows->GarbageEscapeArrows)
        arrows->GarbageEscapeArrows->SetActive(shown);
}
} // namespace

void CutSceneManager::Describe(TypeOf<CutSceneManager>& type)
{
    type.Field("IsCapturingGameFootage", &CutSceneManager::IsCapturingGameFootage);
    type.Field("IsJumpingDisabledForFootageCapture", &CutSceneManager::IsJumpingDisabledForFootageCapture);
    type.Field("CityEscapeArea", &CutSceneManager::CityEscapeArea);
    type.Field("CityEscapeArea_ThingsToHideInChapter2", &CutSceneManager::CityEscapeArea_ThingsToHideInChapter2);
    type.Field("GhostWinCutscene", &CutSceneManager::GhostWinCutscene);
    type.Field("GarbageEscapeCutScene", &CutSceneManager::GarbageEscapeCutScene);
    type.Field("GarbageBotEscapeSceneTemplate", &CutSceneManager::GarbageBotEscapeSceneTemplate);
    type.Field("GhostLowerForcefieldTemplate", &CutSceneManager::GhostLowerForcefieldTemplate);
    type.Field("ConstructionPushVFX", &CutSceneManager::ConstructionPushVFX);
    type.Field("ArenaConstructionPropsTemplate", &CutSceneManager::ArenaConstructionPropsTemplate);
    type.Field("HandJetTemplate", &CutSceneManager::HandJetTemplate);
}

void CutSceneManager::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::LevelSpawned,
        Callback<>(*this, [this] { _hasShownGhostLowerForcefieldCutsceneThisLevel = false; }));
}

// The flag changes before the event, so that listeners asking IsInCutscene get the new answer. The
// event is raised even if the value stays the same.
void CutSceneManager::SetIsInCutscene(bool value)
{
    _isInCutscene = value;
    DispatchEvent(value ? GlobalEvents::CutsceneEntered : GlobalEvents::CutsceneExited);
}

// --- Scenes of the story ---

void CutSceneManager::StartChapter2EscapeSequence()
{
    if (const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
        player && player->GetPlayerCamera())
        player->GetPlayerCamera()->Far = 4000; // as far as the end of the city
    ShowCityEscapeArea();
    for (Object* thing : CityEscapeArea_ThingsToHideInChapter2)
        if (thing)
            thing->SetActive(false);
    EmperorArrivalManager::Instance()->PlayGenericSpeechSequence();
    if (GarbageBotEscapeSceneTemplate)
    {
        _garbageBotEscapeScene = App::Current().World.Instantiate(*GarbageBotEscapeSceneTemplate);
        _garbageBotEscapeScene->Initialize();
    }
    // Progress is only ever moved forward here, so replaying the escape cannot set a later story
    // back. It must be set before the refresh, which reads it.
    if (MetagameProgressManager& story = *MetagameProgressManager::Instance();
        !story.CurrentProgressHasReached(MetagameProgress::P4_HarvestStarted))
    {
        story.SetProgress(MetagameProgress::P4_HarvestStarted);
        CentauriStationCinematicManager::Instance()->RefreshAlphaCentauriVisibility();
    }
    CentauriStationCinematicManager::Instance()->AnimateThroneTVIn();
}

// The flag is set even without a template, and the arrows appear in either case. The next
// LevelSpawned event allows the scene again.
void CutSceneManager::ShowGhostLowerForcefield()
{
    if (std::exchange(_hasShownGhostLowerForcefieldCutsceneThisLevel, true))
        return;
    if (GhostLowerForcefieldTemplate)
        App::Current().World.Instantiate(*GhostLowerForcefieldTemplate).Initialize();
    showArrowsToGarbageGate(true);
}

void CutSceneManager::ShowCityEscapeArea()
{
    if (CityEscapeArea)
        CityEscapeArea->SetActive(true);
}

void CutSceneManager::HideCutsceneObjects()
{
    if (CityEscapeArea)
        CityEscapeArea->SetActive(false);
    if (GhostWinCutscene)
        GhostWinCutscene->Self().SetActive(false);
    if (GarbageEscapeCutScene)
        GarbageEscapeCutScene->CleanUpCutscene();
    showArrowsToGarbageGate(false);
    SpeechAudioManager::Instance()->ClearSpeechAnimatorOverrides();
    // Clearing the reference along with the destruction makes GetGarbageBotEscapeScene return
    // null, and a second call finds nothing to destroy.
    if (const GarbageBotEscapeScene* escape = std::exchange(_garbageBotEscapeScene, nullptr))
        escape->Self().Destroy();
}

// Spawns an ordinary player robot and then strips it of what would make it act: its physics body,
// input, camera and movement. The container is emptied first, so it stays empty if no robot could
// be spawned.
FirstPersonMover* CutSceneManager::SpawnPreviousHumanForCutscene(Object& container,
                                                                 const EscapedHumanData& previousHumanEscapeData)
{
    container.DestroyChildren();
    const Colour colour =
        HumanFactsManager::Instance()->GetFavColorValue(previousHumanEscapeData.HumanFacts.FavouriteColorIndex);
    FirstPersonMover* human =
        GameFlowManager::Instance()->SpawnPlayer(container, {.AssignMainPlayer = false}, colour, nullptr);
    if (!human)
        return nullptr;
    human->SetEquippedWeaponType(WeaponType::Sword, true);
    if (RigidBody* body = human->Find<RigidBody>())
        body->Destroy();
    // On neither side, so that it is not counted with the player's team.
    human->IsPlayerTeam = false;
    human->IsNeutral = true;
    if (PlayerInputController* input = human->Find<PlayerInputController>())
        input->Destroy();
    human->Self().SetParent(&container);
    human->SetPlayerCameraEnabled(false);
    human->SetMovementSimulationDisabled(true);
    return human;
}

// --- The player's camera ---

void CutSceneManager::SetLastObjectOpenedFromTrigger(Object& opened)
{
    _lastObjectWithDoorOpenedFromTrigger = opened;
    _timeOfLastObjectOpenedFromTrigger = Time().Now;
}

void CutSceneManager::PanToAnyDoorJustOpened() { Start(panToAnyDoorJustOpened()); }

// The short wait also catches a door that opens just after the call. If called at 10.0, it checks
// at 10.1: a door opened at 9.5 or 10.05 is shown, one opened at 9.0 is 1.1 seconds old and
// ignored. Of several doors, only the last is remembered.
Routine CutSceneManager::panToAnyDoorJustOpened()
{
    co_await Seconds(0.1);
    if (_lastObjectWithDoorOpenedFromTrigger && Time().Now - _timeOfLastObjectOpenedFromTrigger < 1)
        PanToObjectAndBack(*_lastObjectWithDoorOpenedFromTrigger, 1, true);
}

void CutSceneManager::PanToObjectAndBack(Object& targetTransform, float timeToWaitBeforePanningBack,
                                         bool disablePlayerInput)
{
    _glance.Stop(); // otherwise its end would end the new one
    _glance = Start(panToObjectAndBack(targetTransform, timeToWaitBeforePanningBack, disablePlayerInput));
}

// Robot and target are held as Ref because they may be destroyed during the waits; the robot is
// therefore checked again after each one. A glance at a door takes 1 + 0.35 = 1.35 seconds in all.
Routine CutSceneManager::panToObjectAndBack(Ref<Object> targetTransform, float timeToWaitBeforePanningBack,
                                            bool disablePlayerInput)
{
    const Ref<FirstPersonMover> player = CharacterTracker::Instance()->GetPlayerRobot();
    if (!player)
        co_return;
    // A glance that was stopped by this one never reached its own ReturnToPlayer. If this one
    // leaves the input free, it must therefore release that hold, or the player would stay without
    // control.
    disablePlayerInput ? player->TakeFromPlayer(HeldBy::Glance) : player->ReturnToPlayer(HeldBy::Glance);
    player->SetCameraLookAtSpeedMultiplier(5);
    player->SetCameraLookAtTarget(targetTransform);
    co_await Seconds(timeToWaitBeforePanningBack);
    if (!player)
        co_return;
    // The player gets control with the camera as it is at that moment. Without this, they would still be looking up.
    constexpr double secondsToSwingBack = 0.35;
    // The target is cleared before the wait and the speed reset only after it, so the camera still
    // swings back at the fivefold speed.
    player->ClearCameraLookAtTarget();
    co_await Seconds(secondsToSwingBack);
    if (!player)
        co_return;
    player->ReturnToPlayer(HeldBy::Glance);
    player->SetCameraLookAtSpeedMultiplier(1);
}

// Only the target's position counts, not its rotation. Without a player robot nothing happens.
void CutSceneManager::InstantlySnapPlayerOrientationTo(const Object& targetTransform)
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->InstantlyOrientTowards(targetTransform.Position());
}

} // namespace tarnwick
