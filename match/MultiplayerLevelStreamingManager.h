#pragma once
#include "match/ByteChunkifier.h"
#include "net/schema/GlobalEventListener.h"
#include <map>
#include <optional>

namespace tarnwick
{

/// Carries the levels of players between host, server and clients, as zipped text in pieces. Only levels for last bot
/// standing travel: from the host of a private game to its server, and from there to each client that asks.
class MultiplayerLevelStreamingManager : public TavrinGlobalEventListenerSingleton<MultiplayerLevelStreamingManager>
{
public:
    static constexpr int ChunkSize = 600;
    /// Of one zipped level, and of all that a server keeps.
    static constexpr int MostBytes = 2 << 20, MostBytesKept = 32 << 20;
    /// Seconds without a word from the other side, after which a transfer is given up.
    float TimeToGiveUp = 15;

    static void Describe(TypeOf<MultiplayerLevelStreamingManager>& type);

    // On the client of the host.
    /// Nothing but an error for a text that is no such level.
    void SendLevelToServer(const std::string& levelJSON);
    /// The next one may follow when it no longer is.
    bool IsSendingLevelToServer() const { return _isSendingLevelToServer; }

    // On other clients.
    /// The callback is not called for a level that does not come.
    void RequestDownloadFromServer(const std::string& levelID, Callback<> clientDownloadCompleteCallback);
    bool IsWaitingForServerToSendLevel() const { return _isWaitingForServerToSendLevel; }

    bool HasLevelData(uint64_t levelID) const { return _workshopIDToLevelDataDictionary.contains(levelID); }
    bool HasLevelData(const std::string& levelID) const;
    /// Throws for one that is not there.
    std::string GetLevelJSON(const std::string& levelID) const;

    void OnFrame() override;
    void OnDisconnected(Connection& connection) override;
    using GlobalEventListener::OnEvent;
    void OnEvent(SendLevelDataEvent& event) override;
    void OnEvent(ServerReceivedLevelFromClient& event) override;
    void OnEvent(ClientRequestStreamingLevelDownload& event) override;

private:
    static std::optional<uint64_t> idOf(const std::string& levelID);
    static void sendBytes(std::vector<uint8_t> data, Connection* connection);
    bool isWelcomeFrom(const Connection& sender) const;
    /// Throws std::runtime_error, which says why, for what is no part of a transfer.
    void takeChunk(const SendLevelDataEvent& event, std::optional<ByteChunkifier>& into);
    void processLevel(const std::vector<uint8_t>& zipped, Connection& sender);
    void expectAnswer() { _timeToGiveUp = Time().RealNow() + TimeToGiveUp; }

    /// Zipped, by their upload ids.
    std::map<uint64_t, std::vector<uint8_t>> _workshopIDToLevelDataDictionary;
    Callback<> _downloadCompleteCallback;
    bool _isSendingLevelToServer = false;
    bool _isWaitingForServerToSendLevel = false;
    uint64_t _expectedLevelID = 0;
    double _timeToGiveUp = 0;
    /// By the number of the sender's connection.
    std::map<uint32_t, std::optional<ByteChunkifier>> _transfers;
};

} // namespace tarnwick
