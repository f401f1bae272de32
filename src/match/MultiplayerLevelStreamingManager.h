#pragma once
#include "match/ByteChunkifier.h"
#include "net/schema/GlobalEventListener.h"
#include <map>
#include <optional>

namespace tarnwick
{

/// Transfers players' levels between host, server and clients, as compressed text in chunks. Only levels for Last Bot
/// Standing are transferred: from the host of a private game to its server, and from there to every client that
/// requests them.
class MultiplayerLevelStreamingManager : public TavrinGlobalEventListenerSingleton<MultiplayerLevelStreamingManager>
{
public:
    static constexpr int ChunkSize = 600;
    /// The limits for one compressed level, and for all levels stored on a server.
    static constexpr int MostBytes = 2 << 20, MostBytesKept = 32 << 20;
    /// A transfer is cancelled after this many seconds without a message from the other side.
    float TimeToGiveUp = 15;

    static void Describe(TypeOf<MultiplayerLevelStreamingManager>& type);

    // For the host's client.
    /// Only logs an error if the text is not a valid level.
    void SendLevelToServer(const std::string& levelJSON);
    /// Wait until this is false before sending the next level.
    bool IsSendingLevelToServer() const { return _isSendingLevelToServer; }

    // For the other clients.
    /// The callback is not called if the level does not arrive.
    void RequestDownloadFromServer(const std::string& levelID, Callback<> clientDownloadCompleteCallback);
    bool IsWaitingForServerToSendLevel() const { return _isWaitingForServerToSendLevel; }

    bool HasLevelData(uint64_t levelID) const { return _workshopIDToLevelDataDictionary.contains(levelID); }
    bool HasLevelData(const std::string& levelID) const;
    /// Throws if the level is not there.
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
    /// Throws std::runtime_error with the reason if the event does not fit into the transfer.
    void takeChunk(const SendLevelDataEvent& event, std::optional<ByteChunkifier>& into);
    void processLevel(const std::vector<uint8_t>& zipped, Connection& sender);
    void expectAnswer() { _timeToGiveUp = Time().RealNow() + TimeToGiveUp; }

    /// Compressed, by workshop id.
    std::map<uint64_t, std::vector<uint8_t>> _workshopIDToLevelDataDictionary;
    Callback<> _downloadCompleteCallback;
    bool _isSendingLevelToServer = false;
    bool _isWaitingForServerToSendLevel = false;
    uint64_t _expectedLevelID = 0;
    double _timeToGiveUp = 0;
    /// By connection number.
    std::map<uint32_t, std::optional<ByteChunkifier>> _transfers;
};

} // namespace tarnwick
