/*
 * Matches tags exactly, including upper and lower case, and builds an item's page address from the
 * configured site, or an empty one without a site.
 */
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopLevelManager.h"

namespace tarnwick
{

bool SteamWorkshopItem::ContainsTag(const std::string& tag) const { return std::ranges::count(Tags, tag) > 0; }

std::string SteamWorkshopItem::GetURL(uint64_t workshopItemID)
{
    const std::string& site = WorkshopLevelManager::Instance()->WorkshopSiteAddress;
    return site.empty() ? "" : site + "/sharedfiles/filedetails/?id=" + std::to_string(workshopItemID);
}

} // namespace tarnwick
