#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class ClientPicksChallengeEvent;
class ClientRequestsUpgradeBotRelease;

/// Leads through a run of several players. There is one only while that lasts.
class ArenaCoopManager : public Singleton<ArenaCoopManager>
{
public:
    // Clients follow these.
    void SetHasRoundStarted(bool /*value*/) { NotYet(); }
    void SetHasWonRound(bool /*value*/) { NotYet(); }
    void SetIsGarbageDoorOpen(bool /*value*/) { NotYet(); }
    bool HasRoundStarted() const
    {
        NotYet();
        return false;
    }
    void SetArenaPreviewCameraActive(bool /*active*/) { NotYet(); }
    void OnLevelDefeatedServer() { NotYet(); }
    int GetNumberOfLevelsWon() const
    {
        NotYet();
        return 0;
    }

    /// Whether players can hurt one another.
    bool IsFriendlyFireOn() const
    {
        NotYet();
        return false;
    }
    int GetNumSharedClones() const
    {
        NotYet();
        return 0;
    }
    void CreateSharedClone() { NotYet(); }
    bool IsTooLateToGetUpgrades() const
    {
        NotYet();
        return false;
    }
    /// On the server: the station that holds the sender's robot lets it go.
    void OnClientRequestsUpgradeBotRelease(const ClientRequestsUpgradeBotRelease& releaseEvent);
    /// On the server: the first valid choice counts.
    void ProcessClientPicksChallengeEvent(const ClientPicksChallengeEvent&) { NotYet(); }
    /// On the server: the host will not wait for more players.
    void OnClientRequestsStartingMatch() { NotYet(); }
    bool IsMatchStarted() const
    {
        NotYet();
        return false;
    }
    bool HasLostGame() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
