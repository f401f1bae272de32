#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "twitch/TwitchSpawnRequestData.h"
#include <map>

namespace tarnwick
{

/// Talks to the panel that viewers see beside the stream.
class TwitchExtensionManager : public Singleton<TwitchExtensionManager>
{
public:
    void Initialize() { NotYet(); }
    void DispatchInitialData() { NotYet(); }

    /// Replies to what it has asked for go to the extension.
    bool IsProcessingExtensionMessage() const { return !_lastMessageUser.empty(); }
    void SendTwitchActionResponse(const std::string& /*message*/) { NotYet(); }
    /// By viewer, in small letters.
    const std::map<std::string, int>& GetAllQueuedBits() const { return _queuedBits; }
    int GetPlayerBits(const std::string& /*username*/) const
    {
        NotYet();
        return 0;
    }

    // What the extension shows.
    void DispatchCoinUpdate(const std::string& /*userName*/, int /*numCoins*/) { NotYet(); }
    void SetAnonymousPlayerCoins(int /*newAmount*/) { NotYet(); }
    void ResetAnonymousPlayerCoins(int /*newAmount*/) { NotYet(); }
    void UpdateSpawnQueue(const std::vector<TwitchSpawnRequest>& /*gameSpawnQueue*/) { NotYet(); }
    void ClearRound() { NotYet(); }
    void RefreshRoundInfo() { NotYet(); }
    void MarkEnemySpawned(const std::string& /*username*/) { NotYet(); }

private:
    std::string _lastMessageUser;
    std::map<std::string, int> _queuedBits;
};

} // namespace tarnwick
