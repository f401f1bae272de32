#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ExtensionLink.h"
#include "twitch/TwitchSpawnRequestData.h"
#include <set>

namespace tarnwick
{

/// Connects the game to the extension, the panel that viewers see next to the stream. Each action there is turned into
/// the chat command that does the same, so that there is only one implementation; replies go back to the panel. Without
/// an extension, everything works through the chat.
class TwitchExtensionManager : public Singleton<TwitchExtensionManager>
{
public:
    /// How much of the queue the panel shows.
    static constexpr size_t MostQueuedEnemiesShown = 5;

    /// From here on, connects whenever the streamer has logged in to the chat.
    void Initialize();
    /// Calls one of the two, depending on whether the first attempt succeeds.
    void ConnectToFirebase(const Callback<>& onSuccess, const Callback<>& onFailure);
    void Disconnect();
    /// Sends everything that the panel needs when the game starts.
    void DispatchInitialData();

    /// While true, replies go to the extension instead of the chat.
    bool IsProcessingExtensionMessage() const { return !_lastMessageUser.empty(); }
    void SendTwitchActionResponse(const std::string& message);
    /// Keyed by viewer in lower case.
    const std::map<std::string, int>& GetAllQueuedBits() const { return _queuedBits; }
    /// The bits that the viewer has spent in the extension. Letter case in the name does not matter.
    int GetPlayerBits(const std::string& username) const;

    // Updates for the extension's panel.
    void SendGameIsConnected(bool isConnected);
    void DispatchCoinUpdate(const std::string& userName, int numCoins);
    /// Called when viewers who are present earn coins, because viewers without a known name earn them, too.
    void SetAnonymousPlayerCoins(int newAmount);
    /// Called when the balance of all viewers is set to the same amount.
    void ResetAnonymousPlayerCoins(int newAmount);
    void UpdateSpawnQueue(const std::vector<TwitchSpawnRequest>& gameSpawnQueue);
    void ClearRound();
    void RefreshRoundInfo();
    void MarkEnemySpawned(const std::string& username);

    void OnCreated() override;
    void OnDestroyed() override { Disconnect(); }

private:
    void onTwitchLoginSuccess() { ConnectToFirebase({}, {}); }
    void onConnectedToFirebase();
    void onChange(const EventResponse& change);
    void onViewerAdded(const std::string& username);
    void onCreditsUpdated(const std::string& username, int amount);
    void onRequest(const Node& request);
    void OnSpawnEnemy(const SpawnEnemyExtensionTwitchRequest& spawnData);
    void OnGameOverBet(const GameOverBetExtensionTwitchRequest& betData);
    void OnKillerBet(const KillerBetExtensionTwitchRequest& betData);
    void OnClone(const ExtensionTwitchRequest& obj);
    void SendFirebaseChatCommand(const ExtensionTwitchRequest& obj, const std::string& fullCommand);
    void EnsureGameInfo();
    void sendGameInfo();
    Routine sendSpawnQueue();
    Routine sendPriceList();
    static ExtensionSpawnQueuePreview makeExtensionSpawnQueue(const std::vector<TwitchSpawnRequest>& spawnQueue);

    std::optional<ExtensionLink> _link;
    /// With the capitalization that the backend uses.
    std::set<std::string> _connectedUsers;
    std::map<std::string, int> _queuedBits;
    /// The sender and the type of the request that is being processed.
    std::string _lastMessageUser, _lastMessageType;
    bool _listenersRegistered = false;
    std::optional<ExtensionGameInfo> _gameInfo;
    std::vector<TwitchSpawnRequest> _spawnQueue;
    Running _sendingSpawnQueue, _sendingPriceList;
};

} // namespace tarnwick
