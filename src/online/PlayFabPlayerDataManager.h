#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;
struct BanOrWarningMessage;

/// Reads the player data that only the backend's operators can write: a ban or a warning, and exclusive emotes.
class PlayFabPlayerDataManager : public Singleton<PlayFabPlayerDataManager>
{
public:
    /// From now on, it reads the data after every login and then dispatches "PlayfabPlayerDataLoaded".
    void Initialize();
    void LoadPlayerData(const std::string& playFabID);

    /// Null if none is known. It can also come from a refused login.
    const BanOrWarningMessage* GetBanOrWarningMessage() const { return _banOrWarningMessage.get(); }
    void SetBanOrWarningMessage(std::shared_ptr<const BanOrWarningMessage> message)
    {
        _banOrWarningMessage = std::move(message);
    }
    /// Sets the emotes that only this player was given, as in "Trophy,Crown". A game server receives them for each
    /// player who joins.
    void SetExclusiveEmotes(const std::string& playFabID, const std::string& emoteIDs);
    /// Without an id, this is about the local player. Otherwise, the player's data must be known.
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
