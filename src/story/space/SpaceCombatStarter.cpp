/*
 * Lets level triggers and animations switch the player between robot and ship through
 * SpaceCombatManager. A trigger spawns the ship at the starter's own position. If the old player
 * is kept, animations can then play the camera shots on the waiting ship and call
 * ActivatePlayerShip to hand it over. SpaceCombatStopper leads back to a robot. Only the two steps
 * that spawn a body ask maySwitchBodies.
 */
#include "story/space/SpaceCombatStarter.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"

namespace tarnwick
{

namespace
{
/// Only the server switches bodies, and only in the game's own levels.
bool maySwitchBodies()
{
    return TheSession().IsServer() && !GameModeManager::IsWorkshopChallenge() &&
           !GameModeManager::IsPlayingWorkshopLevel();
}
} // namespace

void SpaceCombatStarter::Describe(TypeOf<SpaceCombatStarter>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("DestroyExistingPlayer", &SpaceCombatStarter::DestroyExistingPlayer).IncludeInLevelEditor();
    type.Field("ReparentCameraTime", &SpaceCombatStarter::ReparentCameraTime).IncludeInLevelEditor({.MinValue = 0});
    // Animations know these methods by the names given here, so a changed string has to be changed
    // in them too.
    type.Method("ActivatePlayerShip", &SpaceCombatStarter::ActivatePlayerShip).CallFromAnimation();
    type.Method("AnimateCameraToBridge", &SpaceCombatStarter::AnimateCameraToBridge).CallFromAnimation();
    type.Method("AnimateCameraToPlayer", &SpaceCombatStarter::AnimateCameraToPlayer).CallFromAnimation();
}

void SpaceCombatStarter::activateFromTrigger()
{
    if (maySwitchBodies())
        SpaceCombatManager::Instance()->SpawnPlayerBattleCruiser(Self(), DestroyExistingPlayer);
}

// Needs no check for the server: where no ship was spawned, the manager finds none and returns.
void SpaceCombatStarter::ActivatePlayerShip()
{
    SpaceCombatManager::Instance()->ActivateSpawnedPlayerShip(ReparentCameraTime);
}

void SpaceCombatStarter::AnimateCameraToBridge()
{
    if (BattleCruiserController* ship = SpaceCombatManager::Instance()->GetLastPlayerShipSpawned())
        ship->PlayCameraBridgeIntroAnimation();
}

void SpaceCombatStarter::AnimateCameraToPlayer()
{
    if (BattleCruiserController* ship = SpaceCombatManager::Instance()->GetLastPlayerShipSpawned())
        ship->PlayCameraBackToShipAnimation();
}

void SpaceCombatStopper::Describe(TypeOf<SpaceCombatStopper>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("DestroyPlayerShip", &SpaceCombatStopper::DestroyPlayerShip).IncludeInLevelEditor();
    type.Method("StopSpaceCombatAndSpawnPlayerRobot", &SpaceCombatStopper::StopSpaceCombatAndSpawnPlayerRobot)
        .CallFromAnimation();
}

void SpaceCombatStopper::StopSpaceCombatAndSpawnPlayerRobot()
{
    // Checked here and not in activateFromTrigger, because animations can call this method without
    // a trigger.
    if (maySwitchBodies())
        SpaceCombatManager::Instance()->SpawnPlayerRobotAndStopSpaceCombat(Self(), DestroyPlayerShip);
}

} // namespace tarnwick
