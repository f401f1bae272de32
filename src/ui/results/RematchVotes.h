#pragma once
#include "engine/base/Text.h"
#include "match/MultiplayerPlayerInfoManager.h"

namespace tarnwick
{

/// Returns " (1/3)" if one of three players wants to play again, and an empty text if nobody does.
inline std::string DescribeRematchVotes(int votes)
{
    const int players = MultiplayerPlayerInfoManager::Instance()->GetPlayerCount();
    // The game does not know who voted. Once a voter has left, the count can be too high, but as long as this is shown,
    // somebody has not voted yet.
    return votes == 0 ? std::string() : Format(" ({0}/{1})", std::clamp(players - 1, 1, votes), players);
}

} // namespace tarnwick
