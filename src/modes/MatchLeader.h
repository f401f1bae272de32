#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class PlayerInfoState;

/// Manages an online match, and only exists while the match lasts. Each mode's own manager implements it. This
/// interface contains what all modes have in common; for the rest, use the mode's manager directly.
class MatchLeader
{
public:
    virtual ~MatchLeader() = default;

    /// Null if there is no match, or if the match has no leader yet.
    static Found<MatchLeader> Instance()
    {
        return App::Current().Kept<detail::Registered<MatchLeader>>().Instance.Get();
    }

    // The progress of the match. Once the leader is detached, the match counts as neither started nor over.
    virtual bool IsMatchStarted() const = 0;
    virtual bool IsMatchOver() const = 0;
    /// True after the last fight. The server closes after a while, unless the players begin another match.
    virtual bool IsServerClosing() const { return IsMatchOver(); }
    virtual bool IsPlayerStillInMatch(const PlayerInfoState&) const { return true; }
    /// True if the host of a private match still needs its code or settings on the screen.
    virtual bool IsWaitingForHost() const = 0;
    /// Describes in the local player's language what they are waiting for or where they must go. Empty while they have
    /// something to do.
    virtual std::string DescribeWait() const = 0;
    /// True if the host of a private match can start it without waiting for more players.
    virtual bool CanHostStartNow() const { return false; }

    // For the server: who can join, and when.
    /// True if players who were not there before can join.
    virtual bool CanNewPlayersJoin() const { return !IsMatchStarted(); }
    /// True if matchmaking still sends new players to this match.
    virtual bool IsOpenForMatchmaking() const { return !IsMatchStarted(); }
    /// True if the leader itself decides when players get their robots. Otherwise they get them as soon as they have
    /// loaded the level.
    virtual bool SpawnsPlayersItself() const { return true; }
    virtual bool AreSpawnPointsOpen() const { return true; }
    /// True if players leave their spawn points together, instead of as soon as they have chosen their upgrades.
    virtual bool HoldsPlayersAtSpawnPoints() const { return false; }

    // Requests from clients, on the server.
    /// The host does not want to wait for more players.
    virtual void OnClientRequestsStartingMatch() {}
    virtual void OnClientWantsToPlayAgain(const std::string& playFabID) = 0;
};

} // namespace tarnwick
