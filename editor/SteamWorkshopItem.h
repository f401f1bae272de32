#pragma once
#include <string>

namespace tarnwick
{

/// A level or challenge that a player has published.
class SteamWorkshopItem
{
public:
    std::string CreatorName;
};

} // namespace tarnwick
