/*
 * Stages the arrival of the player in the hideout. The earlier human is put in place at the start;
 * OnPlayerDroppedByGarbageBot then blocks photo mode, moves the robot and the camera to their
 * containers and starts the intro animations. _hasPlayerArrived lets this happen only once, tells
 * the trigger when to switch itself off, and tells OnDestroyed whether photo mode must be allowed
 * again. The animation events at the end lead on to the explosion of the station and the closing
 * panel.
 */
#include "story/HideoutBuilding.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/CutSceneManager.h"
#include "story/StagedRobot.h"
#include "ui/GameUIRoot.h"
#include "ui/story/EndChapter2Panel.h"

namespace tarnwick
{

void HideoutBuilding::Describe(TypeOf<HideoutBuilding>& type)
{
    using T = HideoutBuilding;
    type.Field("GarbageBotTravelPoints", &T::GarbageBotTravelPoints);
    type.Field("TravelPointsRoot", &T::TravelPointsRoot);
    type.Field("PreviousHumanContainer", &T::PreviousHumanContainer);
    type.Field("PlayerContainer", &T::PlayerContainer);
    type.Field("PlayerParentMoveTime", &T::PlayerParentMoveTime);
    type.Field("UnderRoomAnimator", &T::UnderRoomAnimator);
    type.Field("CameraHolder", &T::CameraHolder);
    type.Field("CameraReparentTime", &T::CameraReparentTime);
}

void HideoutBuilding::OnStarted()
{
    if (TravelPointsRoot)
        TravelPointsRoot->SetActive(false);
    // Whatever the level has placed in these containers is removed, which leaves them free for the
    // real camera and the player's robot.
    CameraHolder->DestroyChildren();
    PlayerContainer->DestroyChildren();
    _prevHumanRobot = CutSceneManager::Instance()->SpawnPreviousHumanForCutscene(
        *PreviousHumanContainer, MetagameProgressManager::Instance()->GetFirstEscapedHumanData());
    // If no robot was spawned, the model stays null and the arrival plays without the other human.
    if (_prevHumanRobot)
        _prevHumanCharacterModel = _prevHumanRobot->GetCharacterModel();
}

Object* HideoutBuilding::GetCurrentTravelTarget() const
{
    // The index can run past the end, because advancing does not stop there. With 3 points, 0 to 2
    // give a point and anything from 3 on gives null.
    return _currentTravelPointIndex < GarbageBotTravelPoints.size()
               ? GarbageBotTravelPoints[_currentTravelPointIndex].Get()
               : nullptr;
}

void HideoutBuilding::OnPlayerDroppedByGarbageBot()
{
    FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    // The order matters: || stops at the first true test, so a missing or dead player does not set
    // the flag and a later call can still succeed.
    if (!player || !player->IsAlive() || std::exchange(_hasPlayerArrived, true))
        return;
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    UnderRoomAnimator->Play("PlayerFallsDown");
    DispatchEvent(GlobalEvents::PlayerEnteredHideoutShaft);

    _playerCharacterModel = player->GetCharacterModel();
    // The camera is handed to its holder before the robot is staged and moved, so that it makes
    // its own way there in CameraReparentTime.
    player->ReparentCamera(*CameraHolder, CameraReparentTime, true);
    StageRobot(*player);
    if (_playerCharacterModel)
    {
        _playerCharacterModel->DropAllWeaponModels();
        // The model is centred on the robot, so that it also ends up in the right place once the
        // robot has reached the container.
        _playerCharacterModel->Self().SetLocalPosition({});
    }
    MoveLocalToZero::Into(player->Self(), *PlayerContainer, PlayerParentMoveTime, true, {});
    if (_playerCharacterModel)
    {
        // The player may have fallen in during a strike or with the torso turned. Both are reset
        // before the intro animations are played.
        _playerCharacterModel->SetUpperBool("StrikeAirCleave", false);
        if (Object* torso = _playerCharacterModel->TorsoTransform)
            torso->SetLocalEuler({});
        _playerCharacterModel->Self().SetLocalEuler({});
        _playerCharacterModel->PlayLegs("HideoutPlayerIntro");
        _playerCharacterModel->PlayUpper("HideoutPlayerIntro");
    }
    if (_prevHumanCharacterModel)
        _prevHumanCharacterModel->PlayUpper("HideoutOtherPlayerIntro");
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
}

void HideoutBuilding::OnDestroyed()
{
    // Photo mode is blocked only by an arrival, so without one it is left alone. The manager may
    // already be gone by now.
    if (PhotoManager* photos = PhotoManager::Instance(); photos && _hasPlayerArrived)
        photos->SetPhotoModeActivatable(true);
}

void HideoutPlayerTrigger::Describe(TypeOf<HideoutPlayerTrigger>& type)
{
    type.Field("Hideout", &HideoutPlayerTrigger::Hideout);
}

void HideoutPlayerTrigger::OnTriggerEnter(Collider& other)
{
    if (!HumanoidOf(other))
        return;
    // It does not matter which humanoid has entered, because the hideout looks up the player's
    // robot itself. If the player was dropped before, this call does nothing and only the trigger
    // is switched off.
    Hideout->OnPlayerDroppedByGarbageBot();
    if (Hideout->HasPlayerArrived()) // until then it waits for the player
        Self().SetActive(false);
}

void HideoutAnimationTrigger::Describe(TypeOf<HideoutAnimationTrigger>& type)
{
    type.Method("ExplodeStation", &HideoutAnimationTrigger::ExplodeStation).ClipsMayCall();
    type.Method("ShowReturnToMainMenuUI", &HideoutAnimationTrigger::ShowReturnToMainMenuUI).ClipsMayCall();
}

void HideoutAnimationTrigger::ExplodeStation() { CentauriStationCinematicManager::Instance()->ExplodeStation(); }

void HideoutAnimationTrigger::ShowReturnToMainMenuUI() { GameUIRoot::Instance()->EndChapter2Panel->Show(); }

} // namespace tarnwick
