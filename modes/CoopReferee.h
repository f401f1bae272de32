#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

namespace tarnwick
{

class ArenaCoopManager;
class Character;
class MultiplayerPlayerInfoState;

/// Leads a run of several players, on its server. In the waiting room they come and go, and may fall as often as they
/// like. Then level follows level, as when one plays alone: who falls watches until the lift has brought the others
/// back down. When nobody is left, a clone that the team has bought brings everybody back; without one they have lost.
class CoopReferee
{
public:
    explicit CoopReferee(ArenaCoopManager& run) : _run(run) {}

    void Begin();
    void End();
    /// Once a tick.
    void Advance();

    bool HasSpawnedLevelBeyondWaitingRoom() const { return _hasSpawnedLevelBeyondWaitingRoom; }
    /// A public challenge has come so far that nobody new is sent into it.
    bool HasMarkedGameAsInProgress() const { return _hasMarkedGameAsInProgress; }
    void OnRulesReceived();
    void OnChallengePicked(const std::string& challengeID);
    void OnLevelDefeated();
    /// Nobody is waited for any more.
    void EndWaiting();
    /// When all do, the next run begins in the waiting room.
    void OnWantsToPlayAgain(const std::string& playFabID);

private:
    bool isPrivate() const;
    void listen();
    void createUpgradeRobots();
    void applyRules();
    int startNumLevelsWon() const;
    void initializePlayer(MultiplayerPlayerInfoState& player);
    void giveSkillpointsToNewPlayers();
    int pointsSpentOnTeam(const std::string& playFabID) const;

    void wait();
    void showWait(float secondsLeft);
    void sendWaitingRoomEnemy();
    void bringInNewcomers();
    void bringTeamIntoLift();
    void onCharacterKilled(Character* character);
    void onPlayerDisconnected(const std::string& playFabID);
    void onLiftArrived();
    void beginUpgradeTime();
    void refreshHasLostGame();
    void reviveTeam();
    void watchUpgradeTime();
    bool hasWonChallenge() const;
    void endOrBeginAgain();

    ArenaCoopManager& _run;
    std::vector<std::string> _playersAwaitingSkillPoints;
    /// Who comes back finds how many returns he has bought for the team.
    std::map<std::string, int> _teamRevives;
    /// They watch until the others are back.
    std::set<std::string> _fallen;
    std::set<std::string> _wantToPlayAgain;
    bool _hasSpawnedLevelBeyondWaitingRoom = false, _hasMarkedGameAsInProgress = false;
    // In game time; below zero for never.
    double _firstArrival = -1, _nextWaitingRoomEnemy = -1, _teamReturn = -1, _liftLeaves = -1, _end = -1;
};

} // namespace tarnwick
