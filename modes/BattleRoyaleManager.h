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

/// In the order in which a match passes them. The numbers travel.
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

/// So many seconds until the start once so many players are there.
struct BattleRoyalePlayerCountdownConfig
{
    int MinPlayers = 0;
    float CountdownSeconds = 0;

    static void Describe(TypeOf<BattleRoyalePlayerCountdownConfig>& type);
};

/// Leads through a match of last bot standing; there is one only then.
///
/// Its state is all that clients know of the match, and they only follow it: with music, displays and the end of the
/// show. What the server decides is its BattleRoyaleReferee's.
class BattleRoyaleManager
    : public Singleton<BattleRoyaleManager, EntityEventListener<BattleRoyaleManagerState>, MatchLeader>
{
public:
    static constexpr int MaxPlayers = 15;
    /// In the place of the winner's name.
    static constexpr std::string_view NobodysName = "Nobody";

    int MinPlayersToStartGame = 2;
    // What everybody begins with.
    std::vector<UpgradeTypeAndLevel> StartUpgrades;
    /// One of the variants and the base, in place of StartUpgrades.
    bool UseRandomStartUpgrades = false;
    std::vector<UpgradeTypeAndLevelList> RandomStartUpgradeVariants;
    std::vector<UpgradeTypeAndLevel> RandomStartUpgradesBase;
    int StartSkillPoints = 0;
    /// Fewer players first.
    std::vector<BattleRoyalePlayerCountdownConfig> CountdownForPlayersConfigs, PrivateCountdownForPlayersConfigs;
    /// Seconds before its end from which the result screen says when the server leaves.
    float TimeToShowAutoShutDownLabel = 0;
    /// Seconds of the way from the ring of the transport robots to the ground.
    float TransportBotTravelTime = 1;
    int MaxGarbageToAllowInWaitingRoom = 0;
    /// Where scrap piles up beside the winner.
    Vector3 GarbageOffsetFromPlayer, GarbageOffsetPerGarbage;
    Ref<Object> WinSpotlightTemplate;

    // Only the server reads these. Seconds.
    float TimeToWaitBetweenRespawnsInWaitingArea = 0, MaxTimeToHangAroundAfterSettled = 0;
    /// A victory over fewer is none that would be counted.
    int PlayerCountToTrackWins = 0;
    /// From the beginning of the fight; sooner when for so long nobody has died.
    float TimeToFinalZone = 180, TimeWithoutDeathToFinalZone = 90;
    /// With nobody dying in the closed zone the match ends without a winner.
    float TimeWithoutDeathToEnd = 120;

    BattleRoyaleManager();
    ~BattleRoyaleManager() override;
    static void Describe(TypeOf<BattleRoyaleManager>& type);

    // How far the match has come. Once it is gone, none of this is true.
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
    /// Once the fight has begun, only whose robot still stands.
    bool IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const override;
    bool IsWaitingForHost() const override { return IsProgressUpTo(BattleRoyaleMatchProgress::InWaitingArea); }
    std::string DescribeWait() const override;
    bool CanHostStartNow() const override { return IsProgress(BattleRoyaleMatchProgress::InWaitingArea); }
    /// -1 while nothing counts down.
    int GetSecondsToGameStart() const;
    int GetMinPlayersToStartGame() const;
    /// Only friends are here.
    bool IsPrivateMatch() const;

    // Its end.
    bool NobodyWon() const;
    /// As it may be shown; empty before there is one.
    std::string GetWinnerName() const;
    /// His record, for his name with all its letters; or none.
    MultiplayerPlayerInfoState* GetWinner() const;
    bool IsLocalPlayerTheWinner() const;
    float GetTimeLeftToAutoExit() const;
    bool ShouldShowAutoShutDownMessage() const;

    /// Drawn anew by every call.
    std::vector<UpgradeTypeAndLevel> GetStartUpgrades() const;

    // On the server.
    void SetProgress(BattleRoyaleMatchProgress progress);
    /// The match starts in a moment.
    void SetCountdownToDebugStartLevel();
    void SetFinalZoneActivated();
    bool SpawnsPlayersItself() const override { return false; }
    /// Later its players come by air, or not at all.
    bool AreSpawnPointsOpen() const override { return IsProgress(BattleRoyaleMatchProgress::InWaitingArea); }
    void OnClientRequestsStartingMatch() override { SetCountdownToDebugStartLevel(); }
    /// In a private match everybody who is still there has to want it.
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;

    // Ways round the walls of the waiting area.
    void OnTransportBotHintCreated(BattleRoyaleTransportBotPathfindingHint& hint);
    /// None without any.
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

/// Tournaments of many matches, which nobody holds.
class BattleRoyaleTournamentManager : public Singleton<BattleRoyaleTournamentManager>
{
public:
    float InitialJoinCountdown = 0;

    static void Describe(TypeOf<BattleRoyaleTournamentManager>& type);
    bool IsInTournamentMode() const { return false; }
    int GetNumberOfWinnersLeftToAdvance() const { return 0; }
};

} // namespace tarnwick
