#pragma once
#include "engine/world/Ref.h"
#include "modes/Rematch.h"
#include <map>
#include <string>
#include <vector>

namespace tarnwick
{

class ArenaCoopManager;
class Character;
class MultiplayerPlayerInfoState;

/// Runs a co-op run on its server. In the waiting room, players can come and go and die as often as they like. Then the
/// levels follow each other as in a single-player run, except that the lift leaves after a while and takes idle players
/// along. Players who die in a fight watch until the lift has brought the others back down; between two fights, they
/// come back after a few seconds. If everyone has died in a fight, a clone bought by the team brings everyone back;
/// without one, the team has lost.
class CoopReferee
{
public:
    explicit CoopReferee(ArenaCoopManager& run) : _run(run) {}

    void Begin();
    void End();
    /// Called every tick.
    void Advance();

    bool HasSpawnedLevelBeyondWaitingRoom() const { return _hasSpawnedLevelBeyondWaitingRoom; }
    /// True if no more strangers are sent into this run, because a challenge has progressed too far or everybody has
    /// left. Friends can always join a private run.
    bool IsClosedToStrangers() const;
    /// True after the last level of a challenge. No level follows, so the lift stays up and dead players do not return.
    bool HasWonChallenge() const;
    void OnRulesReceived();
    void OnChallengePicked(const std::string& challengeID);
    void OnLevelDefeated();
    /// Stops waiting for players.
    void EndWaiting();
    /// The next run starts in the waiting room.
    void OnWantsToPlayAgain(const std::string& playFabID);

private:
    bool isPrivate() const;
    void listen();
    void createUpgradeRobots();
    void waitForRules();
    void applyRules();
    int startNumLevelsWon() const;
    void initializePlayer(MultiplayerPlayerInfoState& player);
    void giveSkillpointsToNewPlayers();
    int pointsSpentOnTeam(const std::string& playFabID) const;

    void wait();
    void showTimeLeft(float seconds);
    void sendWaitingRoomEnemy();
    void bringInNewcomers();
    bool assignAllies();
    void bringTeamIntoLift();
    void onCharacterKilled(Character* character);
    void onPlayerDisconnected(const std::string& playFabID);
    void onLiftArrived();
    void beginUpgradeTime();
    bool isAnyoneOut() const;
    bool isAnyoneComing() const;
    void refreshHasLostGame();
    void reviveTeam();
    void watchLift();
    void endOrBeginAgain();

    ArenaCoopManager& _run;
    std::vector<std::string> _playersAwaitingSkillPoints;
    /// The clones that each player has bought for the team. Kept for players who come back.
    std::map<std::string, int> _teamRevives;
    /// Players who have died, and the game time at which they can get a new robot. Those who died in a fight wait until
    /// it is over.
    std::map<std::string, double> _fallen;
    Rematch _rematch;
    /// True once the players can get robots. They keep them if the host has to be asked for the rules again.
    bool _isWaitingRoomOpen = false;
    bool _hasSpawnedLevelBeyondWaitingRoom = false, _hasMarkedGameAsInProgress = false;
    /// The living robots when all allies were last assigned.
    std::vector<Ref<Character>> _robotsWithAssignedAllies;
    // In game time; negative for never.
    double _firstArrival = -1, _hostLastSeen = -1, _nextWaitingRoomEnemy = -1, _teamReturn = -1, _liftLeaves = -1,
           _end = -1;
    /// Whether the team had won when its last player died. The next level may be loaded before the team returns.
    bool _hadWonBeforeReturn = false;
};

} // namespace tarnwick
