#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace tarnwick
{

/// Tags that tell other players' games what an item is. Arena levels also have the names of their tiers as tags.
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
    /// The folder of the downloaded level or challenge, in exported form.
    std::string Folder;
    std::vector<std::string> Tags;
    /// 0 to 1.
    float Rating = 0;
    int UpVotes = 0, Votes = 0;

    bool ContainsTag(const std::string& tag) const;
    /// The item's page on the workshop's website (WorkshopLevelManager::WorkshopSiteAddress). Empty if there is no
    /// website.
    std::string GetURL() const { return GetURL(WorkshopItemID); }
    static std::string GetURL(uint64_t workshopItemID);
};

} // namespace tarnwick
