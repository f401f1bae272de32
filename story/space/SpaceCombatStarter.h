#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BattleCruiserController;

/// Brings the player's ship to where it stands. Levels let it wait there, show its bridge, and then hand it over.
class SpaceCombatStarter : public SimpleTriggerReceiver
{
public:
    /// Then the player is in the ship at once.
    bool DestroyExistingPlayer = false;
    /// Seconds in which the camera moves into the ship when it is handed over.
    float ReparentCameraTime = 1;

    static void Describe(TypeOf<SpaceCombatStarter>& type);
    void ActivatePlayerShip();
    void AnimateCameraToBridge();
    void AnimateCameraToPlayer();

protected:
    void activateFromTrigger() override;
};

/// Puts the player back into a robot, where it stands.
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
