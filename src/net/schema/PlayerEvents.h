#pragma once
#include "engine/session/Event.h"
#include "net/schema/Vector3ListToken.h"

namespace tarnwick
{

// Emotes, appearance, visible garbage and administrators' commands.

/// A player uses an emote.
class ClientEmoteEvent final : public GlobalEvent<ClientEmoteEvent, 56, RaisedBy::Client>
{
public:
    Int EmoteIndex{this, "EmoteIndex"};
};

/// A player's choice of appearance and voice.
class ClientCustomizeCharacterEvent final : public GlobalEvent<ClientCustomizeCharacterEvent, 57, RaisedBy::Client>
{
public:
    Int EmoteVoiceID{this, "EmoteVoiceID"};
    Float EmoteVoicePitchAdjustment{this, "EmoteVoicePitchAdjustment"};
    Int CharacterModelIndex{this, "CharacterModelIndex"};
    Int MultiplayerFavColorIndex{this, "MultiplayerFavColorIndex"}; ///< 0 for no preference, then starting at 1
};

/// The server asks a client which garbage it sees.
class ServerRequestsGarbageInfoEvent final : public GlobalEvent<ServerRequestsGarbageInfoEvent, 53, RaisedBy::Server>
{
};

/// The client's answer, with at most ten pieces.
class ClientGarbageInfoEvent final : public GlobalEvent<ClientGarbageInfoEvent, 52, RaisedBy::Client>
{
public:
    TokenProperty<Vector3ListToken> GarbageLocations{this, "GarbageLocations"};
};

enum class BattleRoyaleAdminCommandType : int
{
    None,
    StartMatch,
    TurnOnServerLogging,
    TurnOnSwordVisualization,
    TurnOffSwordVisualization,
    ForcePlayerToSpectate,
    MakeOneEnemyPlayerTeam,
    MakeServerCrash,
    SpawnWarfareBot,
    ActivateLBSTournamentMode_1Winner,
    ActivateLBSTournamentMode_2Winners,
    ActivateLBSTournamentMode_3Winners,
    ActivateLBSTournamentMode_4Winners,
    ActivateLBSTournamentMode_5Winners,
    ActivateLBSTournamentMode_6Winners,
    ActivateLBSTournamentMode_7Winners,
    ActivateLBSTournamentMode_8Winners,
    ActivateLBSTournamentMode_9Winners
};

/// An administrator's command to the server. Any client can send it, so listeners must check its Source first.
class BattleRoyaleAdminCommandEvent final : public GlobalEvent<BattleRoyaleAdminCommandEvent, 28, RaisedBy::Client>
{
public:
    Int CommandType{this, "CommandType"}; ///< a BattleRoyaleAdminCommandType
};

enum class ServerToClientAdminCommandType : int
{
    None,
    ActivateDebugSwordCutVisualization,
    DeactivateDebugSwordCutVisualization
};

/// A command from the server to all clients.
class ServerToClientsAdminCommand final : public GlobalEvent<ServerToClientsAdminCommand, 36, RaisedBy::Server>
{
public:
    Int CommandType{this, "CommandType"}; ///< a ServerToClientAdminCommandType
};

/// A line from the server's log.
class DebugServerLogEvent final : public GlobalEvent<DebugServerLogEvent, 35, RaisedBy::Server>
{
public:
    Text Message{this, "Message"};
};

/// Free text for mods. The game itself does not use it.
class GenericStringForModdingEvent final : public GlobalEvent<GenericStringForModdingEvent, 47, RaisedBy::Anyone>
{
public:
    Text EventData{this, "EventData"};
};

} // namespace tarnwick
