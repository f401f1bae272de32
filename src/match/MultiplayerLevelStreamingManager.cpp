#include "match/MultiplayerLevelStreamingManager.h"
#include "core/util/StringUtils.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/LevelStreamingEvents.h"
#include <charconv>

namespace tarnwick
{

namespace
{
constexpr const char* onlyForLastBotStanding = "Only LastBotStanding levels can be streamed right now!";
}

void MultiplayerLevelStreamingManager::Describe(TypeOf<MultiplayerLevelStreamingManager>& type)
{
    type.Field("TimeToGiveUp", &MultiplayerLevelStreamingManager::TimeToGiveUp).AtLeast(1);
}

std::optional<uint64_t> MultiplayerLevelStreamingManager::idOf(const std::string& levelID)
{
    uint64_t id = 0;
    const char* end = levelID.data() + levelID.size();
    const auto [stopped, error] = std::from_chars(levelID.data(), end, id);
    return error == std::errc() && stopped == end ? std::optional(id) : std::nullopt;
}

bool MultiplayerLevelStreamingManager::HasLevelData(const std::string& levelID) const
{
    const std::optional<uint64_t> id = idOf(levelID);
    return id && HasLevelData(*id);
}

std::string MultiplayerLevelStreamingManager::GetLevelJSON(const std::string& levelID) const
{
    if (!HasLevelData(levelID))
        throw std::runtime_error("MultiplayerLevelStreamingManager can't find level: " + levelID);
    return StringUtils::Unzip(_workshopIDToLevelDataDictionary.at(*idOf(levelID)));
}

// --- Sending ---

void MultiplayerLevelStreamingManager::sendBytes(std::vector<uint8_t> data, Connection* connection)
{
    ByteChunkifier chunks(std::move(data), ChunkSize);
    std::vector<uint8_t> chunk;
    for (int i = 0; chunks.ReadChunk(chunk); ++i)
    {
        auto event = connection ? SendLevelDataEvent::Create(*connection)
                                : SendLevelDataEvent::Create(GlobalTargets::OnlyServer);
        event->ChunkSize = ChunkSize;
        event->ChunkIndex = i;
        event->TotalSize = chunks.Size();
        event->Complete = !chunks.HasBytesLeft();
        event->BinaryLevelData = std::make_shared<ByteArrayProtocolToken>(chunk);
        event->Send();
    }
}

void MultiplayerLevelStreamingManager::SendLevelToServer(const std::string& levelJSON)
{
    const auto level = LevelEditorLevelData::FromJson(levelJSON);
    std::vector<uint8_t> zipped = StringUtils::Zip(levelJSON);
    if (!level || level->LevelType != LevelType::LastBotStanding)
        return TheLog().Error(onlyForLastBotStanding);
    if (zipped.size() > MostBytes)
        return TheLog().Error("The level '" + level->Title + "' is too large to send");
    _isSendingLevelToServer = true;
    expectAnswer();
    sendBytes(std::move(zipped), nullptr);
}

void MultiplayerLevelStreamingManager::OnEvent(ServerReceivedLevelFromClient&) { _isSendingLevelToServer = false; }

void MultiplayerLevelStreamingManager::OnEvent(ClientRequestStreamingLevelDownload& event)
{
    Connection* asker = event.Source();
    if (TheSession().IsServer() && asker && HasLevelData(event.LevelID))
        sendBytes(_workshopIDToLevelDataDictionary.at(*idOf(event.LevelID)), asker);
}

void MultiplayerLevelStreamingManager::RequestDownloadFromServer(const std::string& levelID,
                                                                 Callback<> clientDownloadCompleteCallback)
{
    _downloadCompleteCallback = std::move(clientDownloadCompleteCallback);
    _expectedLevelID = idOf(levelID).value_or(0);
    _isWaitingForServerToSendLevel = true;
    expectAnswer();
    ClientRequestStreamingLevelDownload::Post(GlobalTargets::OnlyServer, levelID);
}

void MultiplayerLevelStreamingManager::OnFrame()
{
    if ((!_isSendingLevelToServer && !_isWaitingForServerToSendLevel) || Time().RealNow() < _timeToGiveUp)
        return;
    TheLog().Warning(_isSendingLevelToServer ? "The server did not accept a level in time"
                                             : "The server did not send a level in time");
    _isSendingLevelToServer = _isWaitingForServerToSendLevel = false;
    _downloadCompleteCallback = {};
    _transfers.clear();
}

// --- Receiving ---

bool MultiplayerLevelStreamingManager::isWelcomeFrom(const Connection& sender) const
{
    if (!TheSession().IsServer())
        return _isWaitingForServerToSendLevel;
    return MultiplayerMatchManager::Instance()->IsGameModeBattleRoyaleInvite() &&
           MultiplayerPlayerInfoManager::Instance()->IsHost(&sender);
}

void MultiplayerLevelStreamingManager::OnDisconnected(Connection& connection) { _transfers.erase(connection.Number()); }

void MultiplayerLevelStreamingManager::OnEvent(SendLevelDataEvent& event)
{
    Connection* sender = event.Source();
    if (!sender || !isWelcomeFrom(*sender))
        return;
    std::optional<ByteChunkifier>& transfer = _transfers[sender->Number()];
    try
    {
        takeChunk(event, transfer);
        if (event.Complete)
            processLevel(std::exchange(transfer, std::nullopt)->FullArray(), *sender);
    }
    catch (const std::runtime_error& error)
    {
        transfer.reset();
        TheLog().Warning(std::string("A level was rejected: ") + error.what());
    }
}

void MultiplayerLevelStreamingManager::takeChunk(const SendLevelDataEvent& event, std::optional<ByteChunkifier>& into)
{
    const ByteArrayProtocolToken* bytes = event.BinaryLevelData;
    if (event.ChunkSize != ChunkSize || event.TotalSize < 1 || event.TotalSize > MostBytes || !bytes)
        throw std::runtime_error("its sizes are invalid");
    if (!into)
        into.emplace(event.TotalSize.Get(), ChunkSize);
    if (into->Size() != event.TotalSize || !into->WriteChunk(bytes->ByteArray, event.ChunkIndex))
        throw std::runtime_error("one of its pieces does not fit");
    if (event.Complete && !into->HasAllChunks())
        throw std::runtime_error("some of its pieces are missing");
    expectAnswer();
}

void MultiplayerLevelStreamingManager::processLevel(const std::vector<uint8_t>& zipped, Connection& sender)
{
    const bool isServer = TheSession().IsServer();
    const auto level = LevelEditorLevelData::FromJson(StringUtils::Unzip(zipped));
    if (!level)
        throw std::runtime_error("it cannot be read");
    if (level->LevelType != LevelType::LastBotStanding)
        throw std::runtime_error(onlyForLastBotStanding);
    if (!isServer && level->WorkshopUploadID != _expectedLevelID)
        throw std::runtime_error("it is not the requested level");
    size_t kept = zipped.size();
    for (const auto& [id, data] : _workshopIDToLevelDataDictionary)
        kept += data.size();
    if (kept > MostBytesKept)
        throw std::runtime_error("too many levels are already stored");

    _workshopIDToLevelDataDictionary[level->WorkshopUploadID] = zipped;
    auto description = std::make_shared<LevelDescription>();
    description->LevelID = std::to_string(level->WorkshopUploadID);
    description->IsStreamedMultiplayerLevel = true;
    LevelManager::Instance()->AddLevelToBattleRoyaleLevels(std::move(description));
    _isWaitingForServerToSendLevel = false;
    std::exchange(_downloadCompleteCallback, {})();
    if (isServer)
        ServerReceivedLevelFromClient::Post(sender);
}

} // namespace tarnwick
