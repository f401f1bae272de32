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

/// The phases of a duel. The numeric values are sent over the network.
enum class MatchProgress1v1
{
    NotStarted = 0,
    SelectingUpgrades = 1,
    WaitingForOpponent = 2,
    CountingDownToStart = 3,
    Fighting = 4,
    MatchSettled = 5
};

/// Manages a duel, and only exists while it lasts. On the server, its DuelReferee decides what happens next. All peers
/// follow the progress in the state, with music, panels and the camera for waiting players. Once it is detached, all
/// getters return neutral defaults.
class GameFlow1v1Manager
    : public Singleton<GameFlow1v1Manager, EntityEventListener<GameFlow1v1ManagerState>, MatchLeader>
{
public:
    /// Used as the winner's name if nobody has won.
    static constexpr const char* Nobody = "Nobody";

    int RequiredPlayers = 2;
    Ref<Object> WaitingCameraTemplate;
    /// The upgrades that both players start with.
    std::vector<UpgradeTypeAndLevel> StartUpgrades;
    // In seconds.
    float TimeToWaitBeforeRespawn = 0;
    /// From the sound at the end of a match to the music.
    float WaitBeforeEndMusic = 0;
    /// How long players can stay together after a match, and how much of that is shown as a countdown.
    float MaxTimeToHangAroundAfterSettled = 0, TimeToShowAutoShutDownLabel = 0;

    GameFlow1v1Manager();
    ~GameFlow1v1Manager() override;
    static void Describe(TypeOf<GameFlow1v1Manager>& type);

    bool IsProgress(MatchProgress1v1 matchProgress) const;
    bool IsProgressUpTo(MatchProgress1v1 matchProgress) const;
    bool IsProgressAtLeast(MatchProgress1v1 matchProgress) const;
    /// True if somebody has won, or nobody can win any more.
    bool IsMatchSettled() const { return IsProgress(MatchProgress1v1::MatchSettled); }
    bool IsMatchStarted() const override { return IsProgressAtLeast(MatchProgress1v1::Fighting); }
    bool IsMatchOver() const override { return IsMatchSettled(); }
    bool IsWaitingForHost() const override
    {
        return IsProgress(MatchProgress1v1::NotStarted) || IsProgress(MatchProgress1v1::WaitingForOpponent);
    }
    std::string DescribeWait() const override;
    /// Returns the name by which all peers identify the winner. Names are sent as ASCII, so this is the player's id if
    /// another player's name would look the same.
    static std::string NameOfWinner(const MultiplayerPlayerInfoState& player);
    /// In the player's language if nobody has won. Empty until the winner's record has arrived.
    std::string GetWinnerName() const;
    /// True if the last two robots have fallen together.
    bool NobodyWon() const { return !IsDetached() && State()->WinnerName == Nobody; }
    bool IsLocalPlayerTheWinner() const;
    float GetTimeLeftToAutoExit() const;
    bool ShouldShowAutoShutDownMessage() const;
    bool IsRequiredNumberOfPlayersPresent() const;

    // On the server.
    void SetProgress(MatchProgress1v1 matchProgress);
    bool HoldsPlayersAtSpawnPoints() const override { return IsProgress(MatchProgress1v1::SelectingUpgrades); }
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;
    /// Sets the clones, points and upgrades that a player starts with.
    void initializePlayerInfoState(MultiplayerPlayerInfoState& playerInfoState);

    void Attached() override;
    void SimulateOwner() override;

private:
    void onMatchProgressUpdated();
    void refreshMusic();
    Routine playResultMusic();
    void refreshWaitingCamera();
    void reportStart();
    std::string describeOpponentsChoice() const;
    const MultiplayerPlayerInfoState* winner() const;

    const std::unique_ptr<DuelReferee> _referee;
    Ref<Object> _waitingCamera;
    Running _resultMusic;
    bool _hasDispatchedMatchStarted = false;
};

} // namespace tarnwick
