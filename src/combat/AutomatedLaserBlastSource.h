#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class UpgradeDropRobotStationLaserTarget;

/// A place in a level that automatic lasers fire from. The zones choose the targets, and ask LevelManager for the
/// nearest source.
class AutomatedLaserBlastSource : public Component
{
public:
    /// Only used if there is no other source.
    bool DepriotizeIfOthersPresent = false;
    /// If true, it belongs to the stadium, and stays registered when its level is unloaded.
    bool PreserveTrackingAfterLevelCleanup = false;

    static void Describe(TypeOf<AutomatedLaserBlastSource>& type);

    /// On the server, creates the beam and tells the clients. On a client, does nothing. With `abortOnExit`, the beam
    /// gives up once the robot has left all laser zones.
    void CreateLaserBlast(Character& targetCharacter, bool abortOnExit);
    /// Only creates the beam on this peer.
    void CreateLaserBlast(UpgradeDropRobotStationLaserTarget& dropStationTarget);

    void OnStarted() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
