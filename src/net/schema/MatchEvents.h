#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// The events of a match: the lift, upgrades, commentary and players' requests.

/// A player closes the upgrade screen.
class UpgradeSelectionCompleteEvent final : public GlobalEvent<UpgradeSelectionCompleteEvent, 4, RaisedBy::Client>
{
};

/// A player chooses an upgrade. They only get it when the server confirms it.
class ClientSelectedUpgradeEvent final : public GlobalEvent<ClientSelectedUpgradeEvent, 5, RaisedBy::Client>
{
public:
    Int UpgradeType{this, "UpgradeType"};
    Int Level{this, "Level"};
};

/// Makes the commentators say the same lines on all clients.
class PlayCommentatorSpeechEvent final : public GlobalEvent<PlayCommentatorSpeechEvent, 8, RaisedBy::Server>
{
public:
    Text SequenceID{this, "SequenceID"};
    Bool QueueIfAnyoneTalking{this, "QueueIfAnyoneTalking"}; ///< instead of starting immediately
    Float DelayBeforeStart{this, "DelayBeforeStart"};
    Bool IsOneOffAudioClip{this, "IsOneOffAudioClip"}; ///< a single clip instead of separate sentences
};

/// A player wants to play another game in the same private match.
class ClientWantsToPlayAgainEvent final : public GlobalEvent<ClientWantsToPlayAgainEvent, 24, RaisedBy::Client>
{
};

/// The host wants to start without waiting for more players.
class ClientRequestsStartingLevelNowEvent final
    : public GlobalEvent<ClientRequestsStartingLevelNowEvent, 42, RaisedBy::Client>
{
};

/// The host activates the final zone.
class ClientRequestsFinalZoneActivation final
    : public GlobalEvent<ClientRequestsFinalZoneActivation, 43, RaisedBy::Client>
{
};

/// A player has chosen their upgrades and wants to be released by the upgrade station.
class ClientRequestsUpgradeBotRelease final : public GlobalEvent<ClientRequestsUpgradeBotRelease, 48, RaisedBy::Client>
{
public:
    Bool UseWelding{this, "UseWelding"}; ///< with the upgrade's animation
};

/// The lift starts to move.
class ArenaLiftStartedEvent final : public GlobalEvent<ArenaLiftStartedEvent, 49, RaisedBy::Server>
{
public:
    Bool TargetIsArena{this, "TargetIsArena"};
};

/// The lift has arrived.
class ArenaLiftArrivedEvent final : public GlobalEvent<ArenaLiftArrivedEvent, 58, RaisedBy::Server>
{
public:
    Bool ArrivedAtArena{this, "ArrivedAtArena"};
};

/// Shows a flash where an enemy appears.
class CreateCoopSpawnVFXEvent final : public GlobalEvent<CreateCoopSpawnVFXEvent, 55, RaisedBy::Server>
{
public:
    Vector SpawnPosition{this, "SpawnPosition"};
};

/// A player chooses the challenge that everyone will play.
class ClientPicksChallengeEvent final : public GlobalEvent<ClientPicksChallengeEvent, 59, RaisedBy::Client>
{
public:
    Text ChallengeID{this, "ChallengeID"};
    Text exclusivePlatformFlag{this, "exclusivePlatformFlag"};
};

/// Tells a client how other players can find the match that it has joined.
class MatchInstance final : public GlobalEvent<MatchInstance, 60, RaisedBy::Server>
{
public:
    Int GameRequest{this, "GameRequest", Sent(5, 0, 16)}; ///< a GameRequestType
    Bool ShowWithCode{this, "ShowWithCode"};
    Text MatchID{this, "MatchID"}; ///< the invite code
    Text LobbyID{this, "LobbyID"};
};

} // namespace tarnwick
