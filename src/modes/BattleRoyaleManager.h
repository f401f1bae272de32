#pragma once
#include "modes/MatchLeader.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

class BattleRoyaleReferee;
class BattleRoyaleTransportBotPathfindingHint;
class Character;
class FirstPersonMover;
class MultiplayerPlayerInfoState;

/// The phases of a match, in order. The numeric values are sent over the network.
enum class BattleRoyaleMatchProgress
{
    NotStarted,
    InWaitingArea,
    GarbageBotsGrabbingPlayers,
    GatheringGarbageBotsInRing,
    FightingStarted,
    CombatAreaShrinking,
    MatchSettled
};

/// With at least MinPlayers players, the match starts after CountdownSeconds.
struct BattleRoyalePlayerCountdownConfig
{
    int MinPlayers = 0;
    float CountdownSeconds = 0;

    static void Describe(TypeOf<BattleRoyalePlayerCountdownConfig>& type);
};

/// Manages a match of Last Bot Standing, and only exists during one. Its state contains everything that clients know
/// about the match. They follow it with music, panels and the final scene. The server's decisions are made in
/// BattleRoyaleReferee.
class BattleRoyaleManager
    : public Singleton<BattleRoyaleManager, EntityEventListener<BattleRoyaleManagerState>, MatchLeader>
{
public:
    static constexpr int MaxPlayers = 15;
    /// Used instead of a winner's name if nobody has won.
    static constexpr std::string_view NobodysName = "Nobody";

    int MinPlayersToStartGame = 2;
    // The upgrades that everyone starts with.
    std::vector<UpgradeTypeAndLevel> StartUpgrades;
    /// Replaces StartUpgrades by one of the variants plus the base.
    bool UseRandomStartUpgrades = false;
    std::vector<UpgradeTypeAndLevelList> RandomStartUpgradeVariants;
    std::vector<UpgradeTypeAndLevel> RandomStartUpgradesBase;
    int StartSkillPoints = 0;
    /// Sorted by number of players.
    std::vector<BattleRoyalePlayerCountdownConfig> CountdownForPlayersConfigs, PrivateCountdownForPlayersConfigs;
    /// The result screen shows when the server will close once this many seconds are left.
    float TimeToShowAutoShutDownLabel = 0;
    /// Seconds that transport robots need from their ring to the ground.
    float TransportBotTravelTime = 1;
    int MaxGarbageToAllowInWaitingRoom = 0;
    /// Where scrap piles up next to the winner.
    Vector3 GarbageOffsetFromPlayer, GarbageOffsetPerGarbage;
    Ref<Object> WinSpotlightTemplate;

    // Only used on the server. In seconds.
    float TimeToWaitBetweenRespawnsInWaitingArea = 0, MaxTimeToHangAroundAfterSettled = 0;
    /// Victories only count if at least this many players took part.
    int PlayerCountToTrackWins = 0;
    /// Seconds after the start of the fight. The final zone comes earlier if nobody has died for
    /// TimeWithoutDeathToFinalZone.
    float TimeToFinalZone = 180, TimeWithoutDeathToFinalZone = 90;
    /// If nobody dies for this long after the zone has closed, the match ends without a winner.
    float TimeWithoutDeathToEnd = 120;

    BattleRoyaleManager();
    ~BattleRoyaleManager() override;
    static void Describe(TypeOf<BattleRoyaleManager>& type);

    // The progress of the match. These return false once it is detached.
    bool IsProgress(BattleRoyaleMatchProgress progress) const { return !IsDetached() && this->progress() == progress; }
    bool IsProgressAtLeast(BattleRoyaleMatchProgress progress) const
    {
        return !IsDetached() && this->progress() >= progress;
    }
    bool IsProgressUpTo(BattleRoyaleMatchProgress progress) const
    {
        return !IsDetached() && this->progress() <= progress;
    }
    bool IsMatchStarted() const override
    {
        return IsProgressAtLeast(BattleRoyaleMatchProgress::GarbageBotsGrabbingPlayers);
    }
    bool IsMatchOver() const override { return IsProgressAtLeast(BattleRoyaleMatchProgress::MatchSettled); }
    /// After the fight has started, only true for players whose robot is alive.
    bool IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const override;
    bool IsWaitingForHost() const override { return IsProgressUpTo(BattleRoyaleMatchProgress::InWaitingArea); }
    std::string DescribeWait() const override;
    bool CanHostStartNow() const override { return IsProgress(BattleRoyaleMatchProgress::InWaitingArea); }
    /// -1 if there is no countdown.
    int GetSecondsToGameStart() const;
    int GetMinPlayersToStartGame() const;
    /// True if only invited players can join.
    bool IsPrivateMatch() const;

    // The end of the match.
    bool NobodyWon() const;
    /// The name without foreign letters, or "Nobody" in the player's language. Empty until the match has been decided.
    std::string GetWinnerName() const;
    /// Returns the winner's record, which has the unaltered name; null if there is no winner.
    MultiplayerPlayerInfoState* GetWinner() const;
    bool IsLocalPlayerTheWinner() const;
    float GetTimeLeftToAutoExit() const;
    bool ShouldShowAutoShutDownMessage() const;

    /// Chosen again at random on every call.
    std::vector<UpgradeTypeAndLevel> GetStartUpgrades() const;

    // On the server.
    void SetProgress(BattleRoyaleMatchProgress progress);
    /// Starts the match in a moment.
    void SetCountdownToDebugStartLevel();
    void SetFinalZoneActivated();
    bool SpawnsPlayersItself() const override { return false; }
    /// After that, players arrive by air or not at all.
    bool AreSpawnPointsOpen() const override { return IsProgress(BattleRoyaleMatchProgress::InWaitingArea); }
    void OnClientRequestsStartingMatch() override { SetCountdownToDebugStartLevel(); }
    /// Only private matches can be played again. Rematch decides how many players have to want it.
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;

    // Routes around the walls of the waiting area.
    void OnTransportBotHintCreated(BattleRoyaleTransportBotPathfindingHint& hint);
    /// Null if there are none.
    BattleRoyaleTransportBotPathfindingHint* GetClosestTransportPathfindingHint(const Vector3& point) const;

    void OnFrame() override;
    void Attached() override;

private:
    BattleRoyaleMatchProgress progress() const { return State()->MatchProgress.As<BattleRoyaleMatchProgress>(); }

    // On the server.
    void serverInitializeData();
    void initializePlayerInfoState(MultiplayerPlayerInfoState* player);
    void refreshCountdownBasedOnNumPlayers();
    float getCountdownForNumPlayers(int playerCount) const;
    void onCharacterKilledServer(Character* character);
    void onPlayerDisconnected(const std::string& playFabID);

    // On clients.
    void onMatchProgressUpdated();
    void onMinPlayersUpdated();
    void onTimeToGameStartUpdated();
    void refreshMusic() const;
    void onClientGainedControlOfCharacter();
    void onLevelSpawned();
    void onCharacterKilledClient(Character* character);
    Routine playMatchSettledSequence();
    void celebrate(FirstPersonMover& winner);

    std::unique_ptr<BattleRoyaleReferee> _referee;
    bool _isLocalPlayerEliminated = false;
    int _lastCountdownNumberVocialized = 0;
    std::vector<Ref<BattleRoyaleTransportBotPathfindingHint>> _transportPathfindingHints;
};

/// Tournaments of several matches. They are not used.
class BattleRoyaleTournamentManager : public Singleton<BattleRoyaleTournamentManager>
{
public:
    float InitialJoinCountdown = 0;

    static void Describe(TypeOf<BattleRoyaleTournamentManager>& type);
    bool IsInTournamentMode() const { return false; }
    int GetNumberOfWinnersLeftToAdvance() const { return 0; }
};

} // namespace tarnwick
