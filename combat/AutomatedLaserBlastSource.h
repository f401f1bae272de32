#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class UpgradeDropRobotStationLaserTarget;

/// A place of a level from which lasers fire by themselves. The zones that choose whom ask LevelManager for the
/// nearest.
class AutomatedLaserBlastSource : public Component
{
public:
    /// It fires only where there is no other.
    bool DepriotizeIfOthersPresent = false;
    /// It belongs to the stadium, and stays known when its level goes.
    bool PreserveTrackingAfterLevelCleanup = false;

    static void Describe(TypeOf<AutomatedLaserBlastSource>& type);

    /// On the server, which tells the others; elsewhere nothing happens. With `abortOnExit` the beam gives up once the
    /// robot is outside of all laser zones.
    void CreateLaserBlast(Character& targetCharacter, bool abortOnExit);
    /// On this peer alone.
    void CreateLaserBlast(UpgradeDropRobotStationLaserTarget& dropStationTarget);

    void OnStarted() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
