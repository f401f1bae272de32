#pragma once
#include "engine/session/Event.h"
#include "net/schema/Vector3ListToken.h"

namespace tarnwick
{

// Emotes, looks, garbage in sight, and what administrators say.

/// A player picks an emote.
class ClientEmoteEvent final : public GlobalEvent<ClientEmoteEvent, 56, RaisedBy::Client>
{
public:
    Int EmoteIndex{this, "EmoteIndex"};
};

/// How a player wants to look and sound.
class ClientCustomizeCharacterEvent final : public GlobalEvent<ClientCustomizeCharacterEvent, 57, RaisedBy::Client>
{
public:
    Int EmoteVoiceID{this, "EmoteVoiceID"};
    Float EmoteVoicePitchAdjustment{this, "EmoteVoicePitchAdjustment"};
    Int CharacterModelIndex{this, "CharacterModelIndex"};
    Int MultiplayerFavColorIndex{this, "MultiplayerFavColorIndex"}; ///< 0 for any, then counted from 1
};

/// The server asks which garbage a client sees.
class ServerRequestsGarbageInfoEvent final : public GlobalEvent<ServerRequestsGarbageInfoEvent, 53, RaisedBy::Server>
{
};

/// The answer: ten pieces at the most.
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

/// An administrator's command to the server. Anybody can send one: whoever acts on it first asks who its Source is.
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

/// The server's command to all clients.
class ServerToClientsAdminCommand final : public GlobalEvent<ServerToClientsAdminCommand, 36, RaisedBy::Server>
{
public:
    Int CommandType{this, "CommandType"}; ///< a ServerToClientAdminCommandType
};

/// A line of the server's log.
class DebugServerLogEvent final : public GlobalEvent<DebugServerLogEvent, 35, RaisedBy::Server>
{
public:
    Text Message{this, "Message"};
};

/// Free text. The game gives it no meaning.
class GenericStringForModdingEvent final : public GlobalEvent<GenericStringForModdingEvent, 47, RaisedBy::Anyone>
{
public:
    Text EventData{this, "EventData"};
};

} // namespace tarnwick
