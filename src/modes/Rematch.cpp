/*
 * Collects the ids of players who want another match and decides when there are enough, counting
 * only those still present.
 */
#include "modes/Rematch.h"
#include "engine/world/App.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"

namespace tarnwick
{

namespace
{
std::vector<MultiplayerPlayerInfoState*> presentPlayers()
{
    return MultiplayerPlayerInfoManager::Instance()->GetPresentPlayerInfoStates();
}

auto isIn(const std::set<std::string>& players)
{
    return [&players](const MultiplayerPlayerInfoState* player)
    { return players.contains(player->State()->PlayFabID); };
}
} // namespace

void Rematch::Want(const std::string& playFabID)
{
    // Only the first request starts the clock; later ones do not extend it.
    if (_players.empty())
        _since = Time().Now;
    _players.insert(playFabID);
}

bool Rematch::DoAllWantIt() const
{
    const std::vector<MultiplayerPlayerInfoState*> players = presentPlayers();
    // all_of is true for an empty list, hence the first check.
    return !players.empty() && std::ranges::all_of(players, isIn(_players));
}

bool Rematch::IsDue(bool isTimeUp) const
{
    constexpr double timeToDecide = 20;
    const std::vector<MultiplayerPlayerInfoState*> players = presentPlayers();
    const auto willing = std::ranges::count_if(players, isIn(_players));
    // Once time is up, half is enough: 1 of 2, or 2 of 3.
    return DoAllWantIt() ||
           (willing > 0 && willing * 2 >= std::ssize(players) && (isTimeUp || Time().Now > _since + timeToDecide));
}

} // namespace tarnwick
