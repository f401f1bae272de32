#pragma once
#include "engine/base/Colour.h"
#include <optional>
#include <string>

namespace tarnwick
{

class CharacterModel;
class FirstPersonMover;

/// What robots ask of the managers that know the players of a match. Ask through Neighbour<MatchPlayers>(); the answers
/// here hold while there are none.
class MatchPlayers
{
public:
    virtual ~MatchPlayers() = default;
    virtual bool HasLoadedCurrentLevel() const { return false; }
    /// Their upgrades and looks have arrived.
    virtual bool HasPlayerStateWithUpgradesAndCustomization(const std::string& /*playFabID*/) const { return false; }
    /// The looks that a player chose; none for the robot's own.
    virtual CharacterModel* GetCharacterModel(const std::string& /*playFabID*/) const { return nullptr; }
    virtual std::optional<Colour> GetFavouriteColour(const std::string& /*playFabID*/) const { return {}; }
    /// At the nearest spawn point, in view of all.
    virtual void StartConstruction(FirstPersonMover& /*player*/) {}
    virtual int GetTeamIndex(const std::string& /*playFabID*/) const { return 0; }
    /// Whom this player watches; empty for nobody.
    virtual std::string GetSpectatedPlayFabID() const { return {}; }
};

} // namespace tarnwick
