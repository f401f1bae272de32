#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class MultiplayerPlayerInfoState;

/// Knows the players of a match by their ids.
class MultiplayerPlayerInfoManager : public Singleton<MultiplayerPlayerInfoManager>
{
public:
    /// May be none.
    MultiplayerPlayerInfoState* GetPlayerInfoState(const std::string& /*playFabID*/) const
    {
        NotYet();
        return nullptr;
    }
    /// Their upgrades and looks have arrived.
    bool HasPlayerStateWithUpgradesAndCustomization(const std::string& /*playFabID*/) const
    {
        NotYet();
        return false;
    }
    /// -1 for strangers.
    int GetTeamIndex(const std::string& /*playFabID*/) const
    {
        NotYet();
        return -1;
    }
};

} // namespace tarnwick
