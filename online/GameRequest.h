#pragma once
#include "net/schema/ConnectProtocolToken.h"

namespace tarnwick
{

/// The kind of online game that a player looks for.
class GameRequest
{
public:
    GameRequestType GameType = GameRequestType::RandomDuel;
    /// The backend's name for the one game that is meant; empty for any.
    std::string LobbyID;
    /// Its kind alone decides whether a server may be started for it.
    bool AutoCreateIfNoneFound = true;
    /// Among which the server draws, and which it never takes.
    std::vector<std::string> ChallengeIDsToInclude, ChallengeIDsToExclude;
};

} // namespace tarnwick
