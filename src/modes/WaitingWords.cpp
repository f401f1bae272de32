#include "modes/WaitingWords.h"
#include "engine/base/Text.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

std::string WaitingWords::NameOf(MultiplayerPlayerInfoState& player)
{
    constexpr size_t mostLetters = 24;
    const auto name = std::make_shared<std::string>();
    player.GetOrPrepareSafeDisplayName([name](const std::string& safe) { *name = safe; });
    return ShortLine(*name, mostLetters);
}

std::string WaitingWords::NamesOfOthers()
{
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    std::string names;
    for (MultiplayerPlayerInfoState* player : players.GetPresentPlayerInfoStates())
        if (player != players.GetLocalPlayerInfoState())
            names += (names.empty() ? "" : ", ") + NameOf(*player);
    return names;
}

std::string WaitingWords::HostChoosesRules()
{
    for (MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetPresentPlayerInfoStates())
        if (player->State()->IsHost)
            return Format(Translated("waitRules"), NameOf(*player));
    return {};
}

std::string WaitingWords::PlayerCount()
{
    const GameRequest* request = MultiplayerMatchmakingManager::LastDuelRequest();
    return !request ? std::string()
                    : Format(Translated("waitCount"), MultiplayerPlayerInfoManager::Instance()->GetPlayerCount(),
                             MultiplayerMatchmakingManager::GetMaxNumberOfPlayersForThisMode(request->GameType));
}

std::string WaitingWords::WaitingRoom()
{
    const std::string count = PlayerCount();
    if (count.empty())
        return {};
    const bool isHost = MultiplayerMatchmakingManager::Instance()->IsLocalPlayerHostOfCustomMatch();
    return count + "\n" +
           (isHost ? Format(Translated("waitHostStarts"), Translated("Start Match!")) : Translated("waitPractice"));
}

} // namespace tarnwick
