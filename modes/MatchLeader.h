#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class PlayerInfoState;

/// Leads through an online match, as the mode's own manager does; there is one only while a match lasts. What all modes
/// can be asked is asked here. The rest is asked of the mode's manager by its name.
class MatchLeader
{
public:
    virtual ~MatchLeader() = default;

    /// Null before a match has one, and where there is no match.
    static Found<MatchLeader> Instance()
    {
        return App::Current().Kept<detail::Registered<MatchLeader>>().Instance.Get();
    }

    // How far the match has come. Nothing has begun, and nothing is over, once the leader's state is gone.
    virtual bool IsMatchStarted() const = 0;
    virtual bool IsMatchOver() const = 0;
    virtual bool IsPlayerStillInMatch(const PlayerInfoState&) const { return true; }
    /// The host of a private match still needs its code or its rules on the screen.
    virtual bool IsWaitingForHost() const = 0;
    /// What the local player waits for, or where he is to go, in his language; empty while he has something to do.
    virtual std::string DescribeWait() const = 0;
    /// The host of a private match may start it without waiting for more players.
    virtual bool CanHostStartNow() const { return false; }

    // On the server: who comes in, and when.
    /// Somebody who was not there before may join.
    virtual bool CanNewPlayersJoin() const { return !IsMatchStarted(); }
    /// Matchmaking still sends new players here.
    virtual bool IsOpenForMatchmaking() const { return !IsMatchStarted(); }
    /// It decides itself when a player gets his robot. Otherwise he gets one as soon as he has loaded the level.
    virtual bool SpawnsPlayersItself() const { return true; }
    virtual bool AreSpawnPointsOpen() const { return true; }
    /// Players leave their spawn points together, not each when he has chosen his upgrades.
    virtual bool HoldsPlayersAtSpawnPoints() const { return false; }

    // On the server: what clients ask for.
    /// The host will not wait for more players.
    virtual void OnClientRequestsStartingMatch() {}
    virtual void OnClientWantsToPlayAgain(const std::string& playFabID) = 0;
};

} // namespace tarnwick
