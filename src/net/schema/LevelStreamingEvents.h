#pragma once
#include "engine/session/Event.h"
#include "net/schema/ByteArrayProtocolToken.h"

namespace tarnwick
{

// These events transfer levels that only exist on the host's device, in pieces of compressed text.

/// A client has loaded the level. Objects that follow the server's time then send their start times to that client.
class ClientLoadedLevelEvent final : public GlobalEvent<ClientLoadedLevelEvent, 20, RaisedBy::Client>
{
};

/// A client does not have the level.
class ClientRequestStreamingLevelDownload final
    : public GlobalEvent<ClientRequestStreamingLevelDownload, 41, RaisedBy::Client>
{
public:
    Text LevelID{this, "LevelID"}; ///< the 64-bit workshop id as decimal text
};

/// A piece of a level, from a client to the server or the other way round. Pieces are sent in order.
class SendLevelDataEvent final : public GlobalEvent<SendLevelDataEvent, 44, RaisedBy::Anyone>
{
public:
    static constexpr bool GoesOnToOthers = false; // other clients would think that it came from the server

    Int ChunkSize{this, "ChunkSize"}; ///< the size of every piece except the last
    Int ChunkIndex{this, "ChunkIndex"};
    Int TotalSize{this, "TotalSize"}; ///< the size of the whole level
    Bool Complete{this, "Complete"};  ///< true for the last piece
    TokenProperty<ByteArrayProtocolToken> BinaryLevelData{this, "BinaryLevelData"};
};

/// The server has received the whole level, so the client can send the next one.
class ServerReceivedLevelFromClient final : public GlobalEvent<ServerReceivedLevelFromClient, 45, RaisedBy::Server>
{
};

} // namespace tarnwick
