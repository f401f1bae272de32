#pragma once
#include "core/util/PooledTemplate.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class AutomatedLaserBlast;
class AutomatedLaserTrigger;
class Character;
class UpgradeDropRobotStationLaserTarget;

/// Runs the lasers that aim by themselves. The server decides whom they hit, and names each beam by a number; clients
/// show the same beams. Those that are aimed at a station have no number, and run on each peer by themselves.
class AutomatedLaserManager : public TavrinGlobalEventListenerSingleton<AutomatedLaserManager>
{
public:
    /// Seconds from taking aim to firing.
    float TimeToActivateLaser = 2;
    PooledTemplate AutomatedLaserBlastPool;

    static void Describe(TypeOf<AutomatedLaserManager>& type);

    // Zones in which lasers fire at robots.
    void RegisterTriggerZone(AutomatedLaserTrigger& triggerZone);
    void UnRegisterTriggerZone(AutomatedLaserTrigger& triggerZone);
    /// Of those that are active.
    bool IsInsideTriggerZone(const Character& targetCharacter) const;
    bool IsTargetedByLaser(const Character& character) const;
    /// Its end is near.
    bool HasLaserFiredAt(const Character& character) const;

    // For AutomatedLaserBlastSource, which hazards ask for a beam, and for the beams.
    int GetNextLaserBlastServerID() { return ++_lastLaserBlastID; }
    void CreateAutomatedLaserBlast(const Vector3& position, Character& targetCharacter, bool abortOnExit,
                                   int laserBlastSeverID);
    void CreateAutomatedLaserBlast(const Vector3& position, UpgradeDropRobotStationLaserTarget& targetDropStation);
    void SendActivateLaserEvent(int laserBlastServerID);
    /// On the server; the beam goes on all peers.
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
