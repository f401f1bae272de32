#pragma once
#include "net/schema/ConnectProtocolToken.h"

namespace tarnwick
{

/// The kind of online game that a player looks for.
class GameRequest
{
public:
    GameRequestType GameType = GameRequestType::RandomDuel;
    /// The backend's id of a specific game; empty for any game.
    std::string LobbyID;
    /// Not used: GameType alone decides whether a server can be started for the request.
    bool AutoCreateIfNoneFound = true;
    /// The server chooses a challenge from the first list, and never one from the second.
    std::vector<std::string> ChallengeIDsToInclude, ChallengeIDsToExclude;
};

} // namespace tarnwick
