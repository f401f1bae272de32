#pragma once
#include "engine/world/Ref.h"
#include "modes/Rematch.h"
#include <map>

namespace tarnwick
{

class Character;
class GameFlow1v1Manager;
class MultiplayerPlayerInfoState;
class PlayerInfoState;

/// Runs a duel on its server. When both players are in the arena, they choose their upgrades. Then both robots are
/// assembled at the same time, and the fight starts. A player who dies continues in the next clone. A player who dies
/// without a clone, or leaves, has lost. If a player leaves before the fight, the other one waits for a new opponent.
class DuelReferee
{
public:
    explicit DuelReferee(GameFlow1v1Manager& duel) : _duel(duel) {}

    void Begin();
    /// Called every tick.
    void Advance();
    /// When all players who are still connected want it, another duel starts in another arena.
    void OnWantsToPlayAgain(const std::string& playFabID);

private:
    bool canBegin() const;
    void letPlayersChoose();
    void buildRobotsOnceChosen();
    void replace(const MultiplayerPlayerInfoState& player);
    void startFightOnceBuilt();
    void waitForSomebodyElse();
    void countFallen();
    void bringBackFallen();
    /// An empty id means that nobody has won.
    void settle(const std::string& winner);
    void countDownToEnd();
    void beginAnew();

    GameFlow1v1Manager& _duel;
    /// The robots that died in this tick.
    std::vector<Ref<Character>> _fallen;
    /// When each player's next clone is due.
    std::map<std::string, double> _returns;
    Rematch _rematch;
    /// When the current phase ends, in game time.
    double _end = 0;
};

} // namespace tarnwick
