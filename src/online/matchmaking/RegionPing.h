#pragma once
#include "core/settings/SettingsData.h"
#include "online/matchmaking/MatchmakingTypes.h"

namespace tarnwick
{

/// The distance to a region.
struct RegionPing
{
    /// In milliseconds; -1 if it was not measured.
    int PingTime = 0;
    BackendRegion Region = BackendRegion::USCentral;
    /// True if the player has chosen this region in the settings.
    bool IsOverride = false;
    /// True if the backend has servers there, and if it can currently start new games on them.
    bool IsConfiguredToBeAvailable = false, HasNewGameSlotCurrentlyAvailable = false;
};

/// The regions that players can choose in the settings.
class PreferredRegionUtils
{
public:
    /// Throws std::invalid_argument for Auto, which is not a region.
    static BackendRegion RegionForPreferredRegion(PreferredRegion region);
    /// In the order in which the settings list them.
    static std::vector<PreferredRegion> GetAvailableRegions();
};

} // namespace tarnwick
