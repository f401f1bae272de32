#include "combat/AutomatedLaserManager.h"
#include "ai/CharacterTracker.h"
#include "combat/AutomatedLaserBlast.h"
#include "combat/PeerRole.h"
#include "level/hazards/AutomatedLaserTrigger.h"
#include "net/schema/LaserEvents.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void AutomatedLaserManager::Describe(TypeOf<AutomatedLaserManager>& type)
{
    type.Field("TimeToActivateLaser", &AutomatedLaserManager::TimeToActivateLaser).AtLeast(0.01);
    type.Field("AutomatedLaserBlastPool", &AutomatedLaserManager::AutomatedLaserBlastPool);
}

// --- Zones ---

void AutomatedLaserManager::RegisterTriggerZone(AutomatedLaserTrigger& triggerZone)
{
    _triggerZones.emplace_back(triggerZone);
}

void AutomatedLaserManager::UnRegisterTriggerZone(AutomatedLaserTrigger& triggerZone)
{
    std::erase(_triggerZones, Ref<AutomatedLaserTrigger>(triggerZone));
}

bool AutomatedLaserManager::IsInsideTriggerZone(const Character& targetCharacter) const
{
    return std::ranges::any_of(_triggerZones, [&](const AutomatedLaserTrigger* zone)
                               { return zone && zone->Self().IsActive() && zone->IsCharacterInside(targetCharacter); });
}

bool AutomatedLaserManager::IsTargetedByLaser(const Character& character) const
{
    return findBlast([&](const AutomatedLaserBlast& blast) { return blast.IsTargetingCharacter(character); }) !=
           nullptr;
}

bool AutomatedLaserManager::HasLaserFiredAt(const Character& character) const
{
    return findBlast([&](const AutomatedLaserBlast& blast)
                     { return blast.IsTargetingCharacter(character) && blast.HasFired(); }) != nullptr;
}

// --- Beams ---

AutomatedLaserBlast& AutomatedLaserManager::placeBlast(const Vector3& position)
{
    Object& beam = *AutomatedLaserBlastPool.InstantiateNewObject();
    beam.SetPosition(position);
    return *beam.Find<AutomatedLaserBlast>();
}

void AutomatedLaserManager::CreateAutomatedLaserBlast(const Vector3& position, Character& targetCharacter,
                                                      bool abortOnExit, int laserBlastSeverID)
{
    placeBlast(position).AimAt(targetCharacter, abortOnExit, laserBlastSeverID, TimeToActivateLaser);
}

void AutomatedLaserManager::CreateAutomatedLaserBlast(const Vector3& position,
                                                      UpgradeDropRobotStationLaserTarget& targetDropStation)
{
    placeBlast(position).AimAt(targetDropStation, TimeToActivateLaser);
}

template <class Fits>
AutomatedLaserBlast* AutomatedLaserManager::findBlast(Fits fits) const
{
    for (const Object* beam : AutomatedLaserBlastPool.GetAllActiveObjects())
        if (AutomatedLaserBlast* blast = beam->Find<AutomatedLaserBlast>(); fits(*blast))
            return blast;
    return nullptr;
}

AutomatedLaserBlast* AutomatedLaserManager::getLaserBlastWithServerID(int laserBlastServerID) const
{
    return findBlast([&](const AutomatedLaserBlast& blast)
                     { return blast.GetLaserBlastServerID() == laserBlastServerID; });
}

void AutomatedLaserManager::SendActivateLaserEvent(int laserBlastServerID)
{
    auto fired = ActivateAutomatedLaserBlastEvent::Create(GlobalTargets::AllClients);
    fired->LaserBlastServerID = laserBlastServerID;
    fired->Send();
}

void AutomatedLaserManager::DismissAutomatedLaserBlast(int laserBlastServerID)
{
    const PeerRole role = CurrentPeerRole();
    if (role == PeerRole::Alone)
        dismissAutomatedLaserBlast(laserBlastServerID);
    if (role != PeerRole::Server)
        return;
    auto dismissed = DismissAutomatedLaserBlastEvent::Create(GlobalTargets::Everyone);
    dismissed->LaserBlastServerID = laserBlastServerID;
    dismissed->Send();
}

void AutomatedLaserManager::dismissAutomatedLaserBlast(int laserBlastServerID)
{
    if (AutomatedLaserBlast* blast = getLaserBlastWithServerID(laserBlastServerID))
        blast->DestroyObject();
}

// --- Messages from the server ---

void AutomatedLaserManager::OnEvent(CreateAutomatedLaserBlastEvent& event)
{
    Character* target = CharacterTracker::Instance()->GetCharacterWithNetworkID(event.TargetCharacterNetworkId);
    if (target && target->IsAlive()) // a beam aimed at a dead robot would keep the position of its last use
        CreateAutomatedLaserBlast(event.OriginPosition, *target, event.AbortOnExit, event.LaserBlastServerID);
}

void AutomatedLaserManager::OnEvent(ActivateAutomatedLaserBlastEvent& event)
{
    if (AutomatedLaserBlast* blast = getLaserBlastWithServerID(event.LaserBlastServerID))
        blast->ActivateLaser();
}

void AutomatedLaserManager::OnEvent(DismissAutomatedLaserBlastEvent& event)
{
    dismissAutomatedLaserBlast(event.LaserBlastServerID);
}

} // namespace tarnwick
