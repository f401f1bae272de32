#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "upgrades/UpgradeLevels.h"

namespace tarnwick
{

class Connection;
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
    /// Of the player behind a connection of this server; may be none.
    virtual MultiplayerPlayerInfoState* GetPlayerInfoState(const Connection& /*connection*/) const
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
    /// Those who are still there.
    virtual int GetPlayerCount() const
    {
        NotYet();
        return 0;
    }

    // Upgrades.
    bool HasPlayerStateWithUpgrades(const std::string& /*playFabID*/) const
    {
        NotYet();
        return false;
    }
    /// May be none.
    const UpgradeLevels* GetUpgradeDictionary(const std::string& /*playFabID*/) const
    {
        NotYet();
        return nullptr;
    }
    bool AnyoneHasUpgradeThatIsNotTheLocalPlayer(UpgradeType) const
    {
        NotYet();
        return false;
    }
    int GetSkillPoints(const std::string& /*playFabID*/) const
    {
        NotYet();
        return 0;
    }
    int GetLocalPlayerSkillPoints() const
    {
        NotYet();
        return 0;
    }
    bool HasLocalPlayerConfirmedUpgrades() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
