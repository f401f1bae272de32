#include "level/triggers/ZoneReceiver.h"
#include "ai/AIManager.h"
#include "core/util/StringUtils.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

std::vector<ToggleListOption> ZoneReceiver::GetOptions(const std::string&)
{
    return AIManager::Instance()->GetEnableAIZoneIDOptions();
}

std::vector<ToggleListOption> ZoneReceiver::allZonesBut(const std::string& zoneID)
{
    return AIManager::Instance()->GetEnableAIZoneIDOptions(zoneID);
}

void ZoneReceiver::bindToZones(const std::string& zoneIDs)
{
    if (!zoneIDs.empty())
        AIManager::Instance()->AddReceiverToTriggerZones(*this,
                                                         StringUtils::GetNonEmptySplitOfCommaSeparatedString(zoneIDs));
}

void ZoneReceiver::bindToZonesInPlay(const std::string& zoneIDs)
{
    if (!GameModeManager::IsInLevelEditor())
        bindToZones(zoneIDs);
}

bool ZoneReceiver::listsZone(const std::string& zoneIDs, const std::string& zoneID)
{
    const std::vector<std::string> ids = StringUtils::GetNonEmptySplitOfCommaSeparatedString(zoneIDs);
    return std::ranges::find(ids, zoneID) != ids.end();
}

} // namespace tarnwick
