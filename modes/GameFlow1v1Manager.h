#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "modes/MatchLeader.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

class DuelReferee;
class MultiplayerPlayerInfoState;

/// How far a duel has come. The numbers travel.
enum class MatchProgress1v1
{
    NotStarted = 0,
    SelectingUpgrades = 1,
    WaitingForOpponent = 2,
    CountingDownToStart = 3,
    Fighting = 4,
    MatchSettled = 5
};

/// Leads through a duel; there is one only while a duel lasts. What happens next its DuelReferee decides, on the
/// server; all peers follow the progress that stands in the state: with music, panels, and the camera of who waits.
///
/// Once it is detached, every question has its neutral answer.
class GameFlow1v1Manager
    : public Singleton<GameFlow1v1Manager, EntityEventListener<GameFlow1v1ManagerState>, MatchLeader>
{
public:
    /// The winner's name when nobody has won.
    static constexpr const char* Nobody = "Nobody";

    int RequiredPlayers = 2;
    Ref<Object> WaitingCameraTemplate;
    /// Of every duellist.
    std::vector<UpgradeTypeAndLevel> StartUpgrades;
    // Seconds.
    float TimeToWaitBeforeRespawn = 0;
    /// From the sound that ends a match to its music.
    float WaitBeforeEndMusic = 0;
    /// For which the players may stay together after a match, and how much of that they see counted down.
    float MaxTimeToHangAroundAfterSettled = 0, TimeToShowAutoShutDownLabel = 0;

    GameFlow1v1Manager();
    ~GameFlow1v1Manager() override;
    static void Describe(TypeOf<GameFlow1v1Manager>& type);

    bool IsProgress(MatchProgress1v1 matchProgress) const;
    bool IsProgressUpTo(MatchProgress1v1 matchProgress) const;
    bool IsProgressAtLeast(MatchProgress1v1 matchProgress) const;
    /// Somebody has won, or nobody will.
    bool IsMatchSettled() const { return IsProgress(MatchProgress1v1::MatchSettled); }
    bool IsMatchStarted() const override { return IsProgressAtLeast(MatchProgress1v1::Fighting); }
    bool IsMatchOver() const override { return IsMatchSettled(); }
    bool IsWaitingForHost() const override { return IsProgress(MatchProgress1v1::WaitingForOpponent); }
    std::string DescribeWait() const override;
    /// By which all peers know him: names travel in ASCII, so it is his id where that leaves another one with the same.
    static std::string NameOfWinner(const MultiplayerPlayerInfoState& player);
    /// In the player's language for nobody.
    std::string GetWinnerName() const;
    bool IsLocalPlayerTheWinner() const;
    float GetTimeLeftToAutoExit() const;
    bool ShouldShowAutoShutDownMessage() const;
    bool IsRequiredNumberOfPlayersPresent() const;

    // On the server.
    void SetProgress(MatchProgress1v1 matchProgress);
    bool HoldsPlayersAtSpawnPoints() const override { return IsProgress(MatchProgress1v1::SelectingUpgrades); }
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;
    /// Clones, points and upgrades with which a duellist begins.
    void initializePlayerInfoState(MultiplayerPlayerInfoState& playerInfoState);

    void Attached() override;
    void SimulateOwner() override;

private:
    void onMatchProgressUpdated();
    void refreshMusic() const;
    void refreshWaitingCamera();
    void reportStart();
    const MultiplayerPlayerInfoState* winner() const;

    const std::unique_ptr<DuelReferee> _referee;
    Ref<Object> _waitingCamera;
    bool _hasDispatchedMatchStarted = false;
};

} // namespace tarnwick
