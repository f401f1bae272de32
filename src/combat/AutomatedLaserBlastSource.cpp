#include "combat/AutomatedLaserBlastSource.h"
#include "combat/AutomatedLaserManager.h"
#include "combat/PeerRole.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "net/schema/LaserEvents.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void AutomatedLaserBlastSource::Describe(TypeOf<AutomatedLaserBlastSource>& type)
{
    type.Field("DepriotizeIfOthersPresent", &AutomatedLaserBlastSource::DepriotizeIfOthersPresent);
    type.Field("PreserveTrackingAfterLevelCleanup", &AutomatedLaserBlastSource::PreserveTrackingAfterLevelCleanup);
}

void AutomatedLaserBlastSource::OnStarted()
{
    if (GameModeManager::IsInLevelEditor())
        return;
    LevelManager::Instance()->TrackAutomatedLaserBlastSource(*this);
    if (MeshRenderer* marker = Find<MeshRenderer>())
        marker->SetEnabled(false);
}

void AutomatedLaserBlastSource::OnDestroyed()
{
    if (LevelManager* levels = LevelManager::Instance())
        levels->UnTrackAutomatedLaserBlastSource(*this);
}

void AutomatedLaserBlastSource::CreateLaserBlast(Character& targetCharacter, bool abortOnExit)
{
    const PeerRole role = CurrentPeerRole();
    if (role == PeerRole::Client)
        return;
    AutomatedLaserManager& lasers = *AutomatedLaserManager::Instance();
    const int id = lasers.GetNextLaserBlastServerID();
    lasers.CreateAutomatedLaserBlast(Position(), targetCharacter, abortOnExit, id);
    if (role != PeerRole::Server)
        return;
    auto created = CreateAutomatedLaserBlastEvent::Create(GlobalTargets::AllClients);
    created->OriginPosition = Position();
    created->TargetCharacterNetworkId = targetCharacter.GetNetworkID();
    created->AbortOnExit = abortOnExit;
    created->LaserBlastServerID = id;
    created->Send();
}

void AutomatedLaserBlastSource::CreateLaserBlast(UpgradeDropRobotStationLaserTarget& dropStationTarget)
{
    AutomatedLaserManager::Instance()->CreateAutomatedLaserBlast(Position(), dropStationTarget);
}

} // namespace tarnwick
