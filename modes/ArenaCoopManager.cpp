#include "modes/ArenaCoopManager.h"
#include "net/schema/MatchEvents.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

void ArenaCoopManager::OnClientRequestsUpgradeBotRelease(const ClientRequestsUpgradeBotRelease& releaseEvent)
{
    for (UpgradeStation* station : UpgradeManager::Instance()->CoopUpgradeStations)
        if (station)
            station->ServerReleasePlayerOf(releaseEvent.Source(), releaseEvent.UseWelding);
}

} // namespace tarnwick
