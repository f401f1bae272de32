#pragma once
#include "core/settings/SettingsData.h"
#include "online/matchmaking/MatchmakingTypes.h"

namespace tarnwick
{

/// How far a region is.
struct RegionPing
{
    /// Milliseconds; -1 for one that was not measured.
    int PingTime = 0;
    BackendRegion Region = BackendRegion::USCentral;
    /// The player has chosen it.
    bool IsOverride = false;
    /// The backend has servers there, and can start new games on them.
    bool IsConfiguredToBeAvailable = false, HasNewGameSlotCurrentlyAvailable = false;
};

/// The regions that players can choose in the settings.
class PreferredRegionUtils
{
public:
    /// Throws std::invalid_argument for Auto, which is none.
    static BackendRegion RegionForPreferredRegion(PreferredRegion region);
    /// In the order in which the settings list them.
    static std::vector<PreferredRegion> GetAvailableRegions();
};

} // namespace tarnwick
