#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;
struct BanOrWarningMessage;

/// Reads what only the backend's operators write of a player: a ban or a warning, and emotes that he alone was given.
class PlayFabPlayerDataManager : public Singleton<PlayFabPlayerDataManager>
{
public:
    /// From now on it reads after every login. "PlayfabPlayerDataLoaded" follows.
    void Initialize();
    void LoadPlayerData(const std::string& playFabID);

    /// Null for none that is known. A refused login tells of one too.
    const BanOrWarningMessage* GetBanOrWarningMessage() const { return _banOrWarningMessage.get(); }
    void SetBanOrWarningMessage(std::shared_ptr<const BanOrWarningMessage> message)
    {
        _banOrWarningMessage = std::move(message);
    }
    /// "Trophy,Crown": what a player alone was given. A server is told with each who joins it.
    void SetExclusiveEmotes(const std::string& playFabID, const std::string& emoteIDs);
    /// Of the player himself, or of any whose data is known.
    bool IsPlayerExclusiveEmoteUnlocked(const std::string& emoteID) const;
    bool IsPlayerExclusiveEmoteUnlocked(const std::string& playFabID, const std::string& emoteID) const;

private:
    void onLoggedIn();
    void onPlayerData(const BackendAnswer& answer);

    bool _hasAddedEventListeners = false;
    std::shared_ptr<const BanOrWarningMessage> _banOrWarningMessage;
    std::map<std::string, std::vector<std::string>> _playerExlusiveEmotesUnlocked;
};

} // namespace tarnwick
