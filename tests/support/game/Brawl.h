#pragma once
#include "engine/session/LocalNetwork.h"
#include "tests/support/game/DuelGround.h"
#include "tests/support/game/pilot/PilotFighter.h"

namespace tarnwick
{

/// Creates a bare floor with everything that a peer of a match needs, in duel mode. Its only level is empty.
std::unique_ptr<DuelGround> MakeMatchPeer();

/// A match in one process: the server, and a separate game for each player, over a network as bad as you like.
/// Everybody fights everybody else with every weapon, by keyboard and mouse, and reacts only to what their own game
/// shows. No game mode controls the match, and fallen players respawn.
class Brawl
{
public:
    /// When this returns, every player has a robot. Until then the network is a good one.
    explicit Brawl(int players, uint64_t seed = 1);
    ~Brawl();

    std::shared_ptr<LocalNetwork> Network;
    GameApp& Server() { return *_server; }

    /// The players keep holding their keys until Settle, so several calls in a row make one fight.
    void Fight(double seconds);
    /// Stops the fight, and waits until fires are out and all messages have arrived.
    void Settle();
    /// Runs one tick of the server and of all players.
    void Tick();

    /// Returns how living robots differ between the server and the players' games. Empty if they agree, voxel for
    /// voxel.
    std::vector<std::string> Differences() const;
    /// Voxels that living robots have lost, as the server sees them.
    int VoxelsLost() const;
    int Deaths() const { return _deaths; }
    /// Everything that any of the games has logged as an error.
    std::vector<std::string> Errors() const;

    /// The server's load: the processor time of its ticks, and the bytes it has sent.
    double SecondsOfServer() const { return _secondsOfServer; }
    uint64_t BytesSent() const;

private:
    struct Player;

    template <class F>
    static auto in(const App& peer, F&& call)
    {
        App::Entered here(const_cast<App&>(peer));
        return call();
    }
    void join(Player& player);
    void until(const char* what, const std::function<bool()>& condition);
    void bringBackTheFallen();

    std::unique_ptr<DuelGround> _server;
    std::vector<std::unique_ptr<Player>> _players;
    double _secondsOfServer = 0;
    int _ticks = 0, _deaths = 0;
};

} // namespace tarnwick
