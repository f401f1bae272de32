#pragma once
#include "core/util/PooledTemplate.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class AutomatedLaserBlast;
class AutomatedLaserTrigger;
class Character;
class UpgradeDropRobotStationLaserTarget;

/// Controls lasers that aim automatically. The server decides whom they target, and gives each beam an id; clients show
/// the same beams. Beams aimed at a station have no id, and each peer runs its own.
class AutomatedLaserManager : public TavrinGlobalEventListenerSingleton<AutomatedLaserManager>
{
public:
    /// Seconds between taking aim and firing.
    float TimeToActivateLaser = 2;
    PooledTemplate AutomatedLaserBlastPool;

    static void Describe(TypeOf<AutomatedLaserManager>& type);

    // Zones where lasers fire at robots.
    void RegisterTriggerZone(AutomatedLaserTrigger& triggerZone);
    void UnRegisterTriggerZone(AutomatedLaserTrigger& triggerZone);
    /// True if the robot is inside an active zone.
    bool IsInsideTriggerZone(const Character& targetCharacter) const;
    bool IsTargetedByLaser(const Character& character) const;
    /// True if a laser has already fired at the robot, which is then about to be destroyed.
    bool HasLaserFiredAt(const Character& character) const;

    // Called by AutomatedLaserBlastSource, which creates beams for hazards, and by the beams.
    int GetNextLaserBlastServerID() { return ++_lastLaserBlastID; }
    void CreateAutomatedLaserBlast(const Vector3& position, Character& targetCharacter, bool abortOnExit,
                                   int laserBlastSeverID);
    void CreateAutomatedLaserBlast(const Vector3& position, UpgradeDropRobotStationLaserTarget& targetDropStation);
    void SendActivateLaserEvent(int laserBlastServerID);
    /// Call this on the server. The beam disappears on all peers.
    void DismissAutomatedLaserBlast(int laserBlastServerID);

    using GlobalEventListener::OnEvent;
    void OnEvent(CreateAutomatedLaserBlastEvent& event) override;
    void OnEvent(ActivateAutomatedLaserBlastEvent& event) override;
    void OnEvent(DismissAutomatedLaserBlastEvent& event) override;

private:
    AutomatedLaserBlast& placeBlast(const Vector3& position);
    template <class Fits>
    AutomatedLaserBlast* findBlast(Fits fits) const;
    AutomatedLaserBlast* getLaserBlastWithServerID(int laserBlastServerID) const;
    void dismissAutomatedLaserBlast(int laserBlastServerID);

    std::vector<Ref<AutomatedLaserTrigger>> _triggerZones;
    int _lastLaserBlastID = 0;
};

} // namespace tarnwick
