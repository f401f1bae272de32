/*
 * Ties a comma-separated list of zone ids to the zones that AIManager knows, and supplies the ids
 * that the editor offers as toggles.
 */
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

size_t ZoneReceiver::bindToZones(const std::string& zoneIDs)
{
    if (zoneIDs.empty())
        return 0;
    return AIManager::Instance()->AddReceiverToTriggerZones(
        *this, StringUtils::GetNonEmptySplitOfCommaSeparatedString(zoneIDs));
}

size_t ZoneReceiver::bindToZonesInPlay(const std::string& zoneIDs)
{
    // The 0 returned in the editor means that nothing was bound, not that no zone exists.
    return GameModeManager::IsInLevelEditor() ? 0 : bindToZones(zoneIDs);
}

bool ZoneReceiver::listsZone(const std::string& zoneIDs, const std::string& zoneID)
{
    const std::vector<std::string> ids = StringUtils::GetNonEmptySplitOfCommaSeparatedString(zoneIDs);
    // Compares whole ids, so Zone1 is not found in a list that holds only Zone12.
    return std::ranges::find(ids, zoneID) != ids.end();
}

} // namespace tarnwick
