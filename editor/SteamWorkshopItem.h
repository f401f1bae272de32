#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace tarnwick
{

/// A level or challenge that a player has published.
class SteamWorkshopItem
{
public:
    uint64_t WorkshopItemID = 0;
    std::string Title, Description;
    /// A web address.
    std::string PreviewURL;
    std::string CreatorName = "[unknown]";
    uint64_t CreatorID = 0;
    /// What was downloaded: an exported level or challenge.
    std::string Folder;
    std::vector<std::string> Tags;
    float Rating = 0;
    int UpVotes = 0, Votes = 0;
};

} // namespace tarnwick
