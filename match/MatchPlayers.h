#pragma once
#include <string>

namespace tarnwick
{

/// What robots ask of the managers that know the players of a match. Ask through Neighbour<MatchPlayers>(); the answers
/// here hold while there are none.
class MatchPlayers
{
public:
    virtual ~MatchPlayers() = default;
    virtual bool HasLoadedCurrentLevel() const { return false; }
    /// Their upgrades and looks have arrived.
    virtual bool HasPlayerStateWithUpgradesAndCustomization(const std::string& /*playFabID*/) const { return false; }
    virtual int GetTeamIndex(const std::string& /*playFabID*/) const { return 0; }
    /// Whom this player watches; empty for nobody.
    virtual std::string GetSpectatedPlayFabID() const { return {}; }
};

} // namespace tarnwick
