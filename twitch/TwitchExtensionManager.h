#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ExtensionLink.h"
#include "twitch/TwitchSpawnRequestData.h"
#include <set>

namespace tarnwick
{

/// Talks to the panel that viewers see beside the stream. What they press there becomes the command that they could as
/// well have typed, so that each has one meaning; replies go back to the panel. Without an extension the chat does all.
class TwitchExtensionManager : public Singleton<TwitchExtensionManager>
{
public:
    /// Of the queue, for the panel.
    static constexpr size_t MostQueuedEnemiesShown = 5;

    /// Connects whenever the streamer has logged in to his chat.
    void Initialize();
    /// Calls one of the two back: whether the first attempt has succeeded.
    void ConnectToFirebase(const Callback<>& onSuccess, const Callback<>& onFailure);
    void Disconnect();
    /// What the panel needs when the game begins.
    void DispatchInitialData();

    /// Replies to what it has asked for go to the extension.
    bool IsProcessingExtensionMessage() const { return !_lastMessageUser.empty(); }
    void SendTwitchActionResponse(const std::string& message);
    /// By viewer, in small letters.
    const std::map<std::string, int>& GetAllQueuedBits() const { return _queuedBits; }
    /// That he has placed there; the name in any case.
    int GetPlayerBits(const std::string& username) const;

    // What the extension shows.
    void SendGameIsConnected(bool isConnected);
    void DispatchCoinUpdate(const std::string& userName, int numCoins);
    /// Those who are there have earned something, and whoever is not known by name.
    void SetAnonymousPlayerCoins(int newAmount);
    /// Everybody has as many now.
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
    /// As the backend writes them.
    std::set<std::string> _connectedUsers;
    std::map<std::string, int> _queuedBits;
    /// Of the request that is being executed.
    std::string _lastMessageUser, _lastMessageType;
    bool _listenersRegistered = false;
    std::optional<ExtensionGameInfo> _gameInfo;
    std::vector<TwitchSpawnRequest> _spawnQueue;
    Running _sendingSpawnQueue, _sendingPriceList;
};

} // namespace tarnwick
