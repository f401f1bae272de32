#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"

namespace tarnwick
{

void UpgradeDropRobotStationSpawner::Describe(TypeOf<UpgradeDropRobotStationSpawner>& type)
{
    type.Field("PreviewRoot", &UpgradeDropRobotStationSpawner::PreviewRoot);
}

void UpgradeDropRobotStationSpawner::OnStarted()
{
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    if (PreviewRoot)
        PreviewRoot->SetActive(false);
    if (TheSession().IsClient())
        Self().Destroy();
}

void UpgradeDropRobotStationSpawner::OnFrame()
{
    BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance(); // created after its level
    if (!drops || !TheSession().IsServer() || GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    drops->RegisterSpawnPoint(*this);
    Self().SetActive(false);
}

void UpgradeDropRobotStationSpawner::SetClaimedByUpgradeStation(UpgradeDropRobotStation* upgradeStation)
{
    _claimedByRobotStation = upgradeStation;
    _claimCount += upgradeStation ? 1 : 0;
}

bool UpgradeDropRobotStationSpawner::IsClaimedBy(const UpgradeDropRobotStation& upgradeStation) const
{
    return _claimedByRobotStation.Get() == &upgradeStation;
}

} // namespace tarnwick
