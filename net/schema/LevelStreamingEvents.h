#pragma once
#include "engine/session/Event.h"
#include "net/schema/ByteArrayProtocolToken.h"

namespace tarnwick
{

// Levels that exist only on the host's device, in pieces of zipped text.

/// A client has loaded the level; whoever keeps time for objects brings it in step.
class ClientLoadedLevelEvent final : public GlobalEvent<ClientLoadedLevelEvent, 20, RaisedBy::Client>
{
};

/// A client lacks a level.
class ClientRequestStreamingLevelDownload final
    : public GlobalEvent<ClientRequestStreamingLevelDownload, 41, RaisedBy::Client>
{
public:
    Text LevelID{this, "LevelID"}; ///< its 64-bit upload id as decimal text
};

/// A piece of a level, up or down. Pieces come in order.
class SendLevelDataEvent final : public GlobalEvent<SendLevelDataEvent, 44, RaisedBy::Anyone>
{
public:
    static constexpr bool GoesOnToOthers = false; // they would take it for the server's

    Int ChunkSize{this, "ChunkSize"}; ///< of every piece but the last
    Int ChunkIndex{this, "ChunkIndex"};
    Int TotalSize{this, "TotalSize"}; ///< of the whole
    Bool Complete{this, "Complete"};  ///< this is the last piece
    TokenProperty<ByteArrayProtocolToken> BinaryLevelData{this, "BinaryLevelData"};
};

/// The server has the whole level: the next one may follow.
class ServerReceivedLevelFromClient final : public GlobalEvent<ServerReceivedLevelFromClient, 45, RaisedBy::Server>
{
};

} // namespace tarnwick
