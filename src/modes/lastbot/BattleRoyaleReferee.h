#pragma once
#include "modes/BattleRoyaleManager.h"
#include "modes/Rematch.h"
#include <map>

namespace tarnwick
{

class BattleRoyaleFinalZone;
class BattleRoyaleTransportBot;

/// Makes the server's decisions in a match of Last Bot Standing: when the next phase starts, who enters the ring and
/// how, who has won, and when the match ends. If a player leaves, their robot waits a little in case they come back.
class BattleRoyaleReferee
{
public:
    explicit BattleRoyaleReferee(BattleRoyaleManager& match);

    /// Returns the player's name as the match's state contains it if they win. It has no foreign letters, and never
    /// equals the name that means "nobody".
    static std::string WinnerNameOf(const MultiplayerPlayerInfoState& player);

    /// Starts this phase of the match.
    void Begin(BattleRoyaleMatchProgress step);
    void OnFrame();
    void OnCharacterKilled(const Character& character);
    void OnPlayerDisconnected(const std::string& playFabID);
    void OnClientWantsToPlayAgain(const std::string& playFabID);

private:
    double secondsInStep() const { return Time().Now - _stepBegan; }
    bool isFighting() const;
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
    void startOver();

    BattleRoyaleManager& _match;
    double _stepBegan = 0, _fightBegan = 0, _lastDeath = 0;
    /// When only one robot or none was left.
    std::optional<double> _timeDecided;
    /// How many players transport robots were sent for, and how many entered the fight.
    int _fetched = 0, _participants = 0;
    std::vector<Ref<BattleRoyaleTransportBot>> _transportBots;
    Ref<BattleRoyaleFinalZone> _zone;
    /// By player id: when the next robot spawns, and until when the robot of an absent player stays.
    std::map<std::string, double> _respawns, _absent;
    Rematch _rematch;
};

} // namespace tarnwick
