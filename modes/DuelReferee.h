#pragma once
#include "engine/world/Ref.h"
#include <map>
#include <set>

namespace tarnwick
{

class Character;
class GameFlow1v1Manager;
class MultiplayerPlayerInfoState;
class PlayerInfoState;

/// Leads a duel, on its server. Both players have to be in the arena before they choose their upgrades; then both
/// robots are built at the same time, and the fight begins. Who falls goes on in his next clone. Who falls without one
/// has lost, and so has whoever leaves. Before the fight, the one who stays waits for somebody else.
class DuelReferee
{
public:
    explicit DuelReferee(GameFlow1v1Manager& duel) : _duel(duel) {}

    void Begin();
    /// Once a tick.
    void Advance();
    /// When all who are still there do, there is another duel in another arena.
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
    /// An empty id for nobody.
    void settle(const std::string& winner);
    void countDownToEnd();
    bool doAllWantToPlayAgain() const;
    void beginAnew();

    GameFlow1v1Manager& _duel;
    /// In this tick.
    std::vector<Ref<Character>> _fallen;
    /// When their next clones are due.
    std::map<std::string, double> _returns;
    std::set<std::string> _wantToPlayAgain;
    /// Of the present step, in game time.
    double _end = 0;
};

} // namespace tarnwick
