#pragma once
#include "modes/BattleRoyaleManager.h"
#include <map>
#include <set>

namespace tarnwick
{

class BattleRoyaleFinalZone;
class BattleRoyaleTransportBot;

/// What the server of a match of last bot standing decides: when it goes on, who comes into the ring and how, who has
/// won, and when all is over. A player may leave at any moment; his robot waits a little for him to come back.
class BattleRoyaleReferee
{
public:
    explicit BattleRoyaleReferee(BattleRoyaleManager& match);

    /// What the match's state calls him if he wins: without foreign letters, and never so that nobody seems to have
    /// won.
    static std::string WinnerNameOf(const MultiplayerPlayerInfoState& player);

    /// The match is at that step from now on.
    void Begin(BattleRoyaleMatchProgress step);
    void OnFrame();
    void OnCharacterKilled(const Character& character);
    void OnPlayerDisconnected(const std::string& playFabID);
    void OnClientWantsToPlayAgain(const std::string& playFabID);

private:
    double secondsInStep() const { return Time().Now - _stepBegan; }
    bool isFighting() const;
    bool leaveIfEverybodyHas();
    void removeRobotsOfThoseWhoLeft();

    void waitForPlayers();
    void sendTransportBots();
    void waitForPassengers();
    void waitForRing();
    void dropPlayers();
    void referee();
    void beginFinalZone();
    void settle(bool hasWinner);
    void waitForEnd();
    bool doAllWantToPlayAgain() const;
    void startOver();

    BattleRoyaleManager& _match;
    double _stepBegan = 0, _fightBegan = 0, _lastDeath = 0;
    /// When the last robot but one has fallen.
    std::optional<double> _timeDecided;
    /// Whom transport robots were sent for, and who came into the fight.
    int _fetched = 0, _participants = 0;
    std::vector<Ref<BattleRoyaleTransportBot>> _transportBots;
    Ref<BattleRoyaleFinalZone> _zone;
    /// By player: when his next robot comes; and until when the one he has left stands.
    std::map<std::string, double> _respawns, _absent;
    std::set<std::string> _wantToPlayAgain;
    bool _hasAnybodyCome = false;
    std::optional<double> _timeEverybodyLeft;
};

} // namespace tarnwick
