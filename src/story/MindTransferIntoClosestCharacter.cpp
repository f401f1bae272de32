/*
 * Hands the role of the player, or of the ally, to another robot when a zone or an animation of
 * the level asks for it. The two transfers share a check of the game mode and a search for the
 * living enemy closest to this object, and do nothing if either fails. Respawning uses neither: it
 * removes the old body and spawns another one here. The damage and the enemy types of the run are
 * kept in `GameDataManager`, not in this object.
 */
#include "story/MindTransferIntoClosestCharacter.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "engine/render/Camera.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
bool mayMindsMove()
{
    return GameModeManager::ConsciousnessTransferToKillerEnabled() || GameFlowManager::Instance()->IsStoryMode() ||
           GameModeManager::IsLevelPlaytest();
}

/// Returns the cinematic camera that has taken over the player's camera, or null.
LevelEditorCinematicCamera* whoFilmsWithCameraOf(const FirstPersonMover& player)
{
    const Camera* camera = player.GetPlayerCamera();
    LevelEditorCinematicCamera* filming = camera ? camera->FindAbove<LevelEditorCinematicCamera>() : nullptr;
    // A camera below a cinematic camera is not enough. Until the takeover has happened, the player
    // still films with it, and there is nothing to hand over.
    return filming && filming->HasTakenOverPlayerCamera() ? filming : nullptr;
}
} // namespace

void MindTransferIntoClosestCharacter::Describe(TypeOf<MindTransferIntoClosestCharacter>& type)
{
    using T = MindTransferIntoClosestCharacter;
    type.Base<SimpleTriggerReceiver>();
    type.Field("IsForStoryModeAlly", &T::IsForStoryModeAlly).IncludeInLevelEditor();
    type.Method("StartMindTransfer", &T::StartMindTransfer).CallFromAnimation();
    type.Method("ReassignMainPlayerInCutscene", &T::ReassignMainPlayerInCutscene).CallFromAnimation();
    type.Method("SaveCurrentEnemyTypesToSnapshot", &T::SaveCurrentEnemyTypesToSnapshot).CallFromAnimation();
    type.Method("RestoreCurrentEnemyTypesToSnapshot", &T::RestoreCurrentEnemyTypesToSnapshot).CallFromAnimation();
    type.Method("RespawnPlayerHere", &T::RespawnPlayerHere).CallFromAnimation();
}

void MindTransferIntoClosestCharacter::StartMindTransfer()
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    // The search is skipped in modes without transfers, so the one null check below covers both a
    // forbidden transfer and the lack of a target.
    FirstPersonMover* target = mayMindsMove() ? everybody.GetClosestLivingEnemyMindTransferTarget(Position()) : nullptr;
    if (!target)
        return;
    if (IsForStoryModeAlly)
    {
        // While the second human lives, nothing happens. The player is not moved instead.
        if (!PlayerAllyManager::Instance()->IsSecondHumanAlive())
            target->MindTransferSecondHumanIntoCharacter();
    }
    else if (FirstPersonMover* player = everybody.GetPlayerRobot())
    {
        player->TransferConsciousnessTo(*target);
        GameDataManager& run = *GameDataManager::Instance();
        run.ClearPlayerDamageData(); // it belonged to the old body
        // The new body keeps the wounds it had as an enemy. This has to follow the clearing, which
        // would otherwise erase them again.
        DamageSerializationManager::Instance()->CopyDamageFromEnemyToPlayerData(*target);
        run.SetEnemyTypeOfTransferTarget(target->CharacterType);
    }
}

void MindTransferIntoClosestCharacter::ReassignMainPlayerInCutscene()
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    FirstPersonMover* player = mayMindsMove() ? everybody.GetPlayerRobot() : nullptr;
    // Each lookup runs only if the one before has succeeded. A target therefore proves that
    // `player` and `filming` are not null either.
    LevelEditorCinematicCamera* filming = player ? whoFilmsWithCameraOf(*player) : nullptr;
    FirstPersonMover* target = filming ? everybody.GetClosestLivingEnemyMindTransferTarget(Position()) : nullptr;
    if (!target)
        return;
    player->SetToNotBeMainPlayer(true);
    player->MovePlayerCameraBack(0);
    // `TransferConsciousnessTo` is not used here, so the role, the speed and upgrades, and the end
    // of the transfer are set one by one.
    target->SetToBeMainPlayer();
    target->MatchSpeedAndUpgradesToPlayerAfterTransfer();
    target->OnMindTransferFinished();
    target->TakeFromPlayer(HeldBy::CutsceneCamera);
    filming->TurnOnAfterMidCutscenePlayerReassignment();
}

// The snapshot is in the shared `GameDataManager`, so another object of this type can restore what
// this one has saved.
void MindTransferIntoClosestCharacter::SaveCurrentEnemyTypesToSnapshot()
{
    GameDataManager::Instance()->SaveMindTransferTypeSnapshot();
}

void MindTransferIntoClosestCharacter::RestoreCurrentEnemyTypesToSnapshot()
{
    GameDataManager::Instance()->RestoreMindTransferTypeSnapshot();
}

void MindTransferIntoClosestCharacter::RespawnPlayerHere()
{
    GameFlowManager& game = *GameFlowManager::Instance();
    CharacterTracker& everybody = *CharacterTracker::Instance();
    if (IsForStoryModeAlly)
    {
        // The old ally goes first, so that the new one does not join it. The player's camera and
        // damage data are not touched.
        everybody.DestroyExistingPlayerAlly();
        return game.SpawnPlayerAllyWithMidnTransfer(Self());
    }
    LevelEditorCinematicCamera* filming = nullptr;
    if (FirstPersonMover* player = everybody.GetPlayerRobot())
    {
        // This must be found before the old body gives its camera back and is destroyed, because
        // the search starts from that camera.
        filming = whoFilmsWithCameraOf(*player);
        if (filming)
        {
            player->SetToNotBeMainPlayer(true);
            player->MovePlayerCameraBack(0);
        }
        player->DestroyIfAlive();
    }
    // Otherwise, the new body would have the wounds of the old one.
    GameDataManager::Instance()->ClearPlayerDamageData();
    FirstPersonMover* player = game.SpawnPlayer(Self());
    // Only a body that is spawned in the middle of filming loses its control here.
    if (player && filming)
    {
        player->TakeFromPlayer(HeldBy::CutsceneCamera);
        filming->TurnOnAfterMidCutscenePlayerReassignment();
    }
}

} // namespace tarnwick
