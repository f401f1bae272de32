#pragma once
#include "net/schema/ConnectProtocolToken.h"

namespace tarnwick
{

/// The kind of online game that a player looks for.
class GameRequest
{
public:
    GameRequestType GameType = GameRequestType::RandomDuel;
    bool AutoCreateIfNoneFound = true;
    /// Among which the server draws, and which it never takes.
    std::vector<std::string> ChallengeIDsToInclude, ChallengeIDsToExclude;
};

} // namespace tarnwick
