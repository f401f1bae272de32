/*
 * Plays the escape as a chain of steps that an animation drives. StartCutscene records the
 * progress and plays "Escape", and keys of that animation call the steps registered in Describe.
 * StartSynchingPlayerCamera has to come before the running, jumping and barge steps, because it
 * stores the robot's transform and model, and those steps do nothing while these are empty.
 * ShowGhostWinScene hands over to the ghost's scene, and CleanUpCutscene makes another start
 * possible.
 */
#include "story/garbage/GarbageEscapeCutscene.h"
#include "ai/CharacterTracker.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/GhostWin1Cutscene.h"
#include "story/StagedRobot.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void GarbageEscapeCutscene::Describe(TypeOf<GarbageEscapeCutscene>& type)
{
    using T = GarbageEscapeCutscene;
    type.Field("CutSceneCamera", &T::CutSceneCamera);
    type.Field("PlayerFollowTarget", &T::PlayerFollowTarget);
    type.Field("InitialMoveTime", &T::InitialMoveTime);
    type.Field("EscapeBargeTransform", &T::EscapeBargeTransform);
    type.Field("GhostWinScene", &T::GhostWinScene);
    type.Method("StartSynchingPlayerCamera", &T::StartSynchingPlayerCamera).ClipsMayCall();
    type.Method("StartRunning", &T::StartRunning).ClipsMayCall();
    type.Method("StopRunning", &T::StopRunning).ClipsMayCall();
    type.Method("StartJumping", &T::StartJumping).ClipsMayCall();
    type.Method("StopJumping", &T::StopJumping).ClipsMayCall();
    type.Method("ReparentPlayerToBarge", &T::ReparentPlayerToBarge).ClipsMayCall();
    type.Method("ShowGhostWinScene", &T::ShowGhostWinScene).ClipsMayCall();
}

void GarbageEscapeCutscene::StartCutscene()
{
    // The exchange sets the flag and returns its old value, so a second call during the escape
    // leaves before progress is saved again or the animation restarts.
    if (std::exchange(_isPlaying, true))
        return;
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    story.SetProgress(MetagameProgress::P2_FirstHumanEscaped);
    CutSceneManager::Instance()->SetStoryModeFirstLevelIntroSpeechOverride("LevelIntroAfterEscape");
    story.SaveFirstEscapedHumanData();
    CutSceneManager::Instance()->ShowCityEscapeArea();
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    // Played last, so that the progress and the city area are in place before a key can call a
    // step.
    Find<Animator>()->Play("Escape");
}

void GarbageEscapeCutscene::CleanUpCutscene()
{
    if (PlayerFollowTarget)
        PlayerFollowTarget->DestroyChildren();
    if (CutSceneCamera)
    {
        // StartSynchingPlayerCamera has put the player's camera under this object. The children
        // are destroyed, but the cutscene camera itself is just switched off and can be used
        // again.
        CutSceneCamera->Self().DestroyChildren();
        CutSceneCamera->SetEnabled(false);
    }
    // Photo mode is given back if an escape had taken it. When OnStarted calls this before an
    // escape, the flag is false and photo mode is left alone.
    if (std::exchange(_isPlaying, false))
        PhotoManager::Instance()->SetPhotoModeActivatable(true);
    if (Animator* animator = Find<Animator>(); animator && Self().IsActive())
        animator->Play("Idle");
}

// --- Its steps ---

void GarbageEscapeCutscene::StartSynchingPlayerCamera()
{
    FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    if (!player)
        return;
    // The camera and the robot get the same InitialMoveTime, so that they arrive together.
    player->ReparentCamera(CutSceneCamera->Self(), InitialMoveTime, true);
    StageRobot(*player);
    MoveLocalToZero::Into(player->Self(), *PlayerFollowTarget, InitialMoveTime, true, {});
    _playerTransform = player->Self();
    _playerCharacterModel = player->GetCharacterModel();
    if (_playerCharacterModel)
    {
        // The robot may reach the trigger in mid-jump or mid-strike, and these flags would carry
        // that pose into the scene.
        _playerCharacterModel->SetUpperBool("IsJumping", false);
        _playerCharacterModel->SetUpperBool("StrikeAirCleave", false);
        _playerCharacterModel->SetLegsBool("IsJumping", false);
    }
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
}

void GarbageEscapeCutscene::setRunning(bool value)
{
    if (!_playerCharacterModel)
        return;
    _playerCharacterModel->SetUpperBool("IsMoving", value);
    _playerCharacterModel->SetLegsBool("IsMoving", value);
}

void GarbageEscapeCutscene::StartJumping()
{
    if (!_playerCharacterModel)
        return;
    _playerCharacterModel->SetLegsBool("IsJumping", true);
    _playerCharacterModel->PlayLegs("Jump");
}

void GarbageEscapeCutscene::StopJumping()
{
    if (_playerCharacterModel)
        _playerCharacterModel->SetLegsBool("IsJumping", false);
}

void GarbageEscapeCutscene::ReparentPlayerToBarge()
{
    if (_playerTransform)
        _playerTransform->SetParent(EscapeBargeTransform);
}

void GarbageEscapeCutscene::ShowGhostWinScene()
{
    // The current main camera goes off before CutSceneCamera goes on, so that the two do not film
    // at the same time.
    if (Camera* main = Camera::Main())
        main->Self().SetActive(false);
    CutSceneCamera->SetEnabled(true);
    GhostWinScene->StartCutscene();
}

// --- Its beginning ---

void GarbageEscapeCutsceneTrigger::Describe(TypeOf<GarbageEscapeCutsceneTrigger>& type)
{
    type.Field("CutScene", &GarbageEscapeCutsceneTrigger::CutScene);
}

void GarbageEscapeCutsceneTrigger::OnTriggerEnter(Collider& other)
{
    // Enemies, dead robots and loose objects also enter the trigger and are ignored. Entering
    // again during the escape does no harm, because StartCutscene then returns at once.
    if (const FirstPersonMover* robot = HumanoidOf(other); robot && robot->IsMainPlayer() && robot->IsAlive())
        CutScene->StartCutscene();
}

} // namespace tarnwick
