#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace tarnwick
{

/// By which the games of others find out what an item is. Levels for the arena have the names of their tiers.
struct SteamWorkshopItemTag
{
    static constexpr const char *Challenge = "Challenge", *LastBotStandingLevel = "Last Bot Standing Level";
};

/// A level or challenge that a player has published.
class SteamWorkshopItem
{
public:
    static constexpr const char* UnknownCreator = "[unknown]";

    uint64_t WorkshopItemID = 0;
    std::string Title, Description;
    /// A web address.
    std::string PreviewURL;
    std::string CreatorName = UnknownCreator;
    uint64_t CreatorID = 0;
    /// What was downloaded: an exported level or challenge.
    std::string Folder;
    std::vector<std::string> Tags;
    /// 0 to 1.
    float Rating = 0;
    int UpVotes = 0, Votes = 0;

    bool ContainsTag(const std::string& tag) const;
    /// Its page on the workshop's site (WorkshopLevelManager::WorkshopSiteAddress); empty without one.
    std::string GetURL() const { return GetURL(WorkshopItemID); }
    static std::string GetURL(uint64_t workshopItemID);
};

} // namespace tarnwick
