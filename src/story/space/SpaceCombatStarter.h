#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BattleCruiserController;

/// Creates the player's ship at this object's position. Levels can make it wait there, show its bridge, and then hand
/// it over to the player.
class SpaceCombatStarter : public SimpleTriggerReceiver
{
public:
    /// If set, the player is in the ship immediately.
    bool DestroyExistingPlayer = false;
    /// Seconds that the camera takes to move into the ship when it is handed over.
    float ReparentCameraTime = 1;

    static void Describe(TypeOf<SpaceCombatStarter>& type);
    void ActivatePlayerShip();
    void AnimateCameraToBridge();
    void AnimateCameraToPlayer();

protected:
    void activateFromTrigger() override;
};

/// Moves the player back into a robot at this object's position.
class SpaceCombatStopper : public SimpleTriggerReceiver
{
public:
    bool DestroyPlayerShip = false;

    static void Describe(TypeOf<SpaceCombatStopper>& type);
    void StopSpaceCombatAndSpawnPlayerRobot();

protected:
    void activateFromTrigger() override { StopSpaceCombatAndSpawnPlayerRobot(); }
};

} // namespace tarnwick
