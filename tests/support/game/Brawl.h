#pragma once
#include "engine/session/LocalNetwork.h"
#include "tests/support/game/DuelGround.h"
#include "tests/support/game/pilot/PilotFighter.h"

namespace tarnwick
{

/// A bare floor with all that a peer of a match needs, in a duel's mode. Its only level is empty.
std::unique_ptr<DuelGround> MakeMatchPeer();

/// A match in one process: its server, and a game of his own for each player, on a line as bad as you like. All fight
/// all with every weapon, by keyboard and mouse, each by what he sees. Nobody leads the match: who has fallen comes
/// back.
class Brawl
{
public:
    /// Each player stands in his robot when this returns. Until then the line is a good one.
    explicit Brawl(int players, uint64_t seed = 1);
    ~Brawl();

    std::shared_ptr<LocalNetwork> Network;
    GameApp& Server() { return *_server; }

    void Fight(double seconds);
    /// Nobody strikes any more, fires go out, and all news arrives.
    void Settle();
    /// Runs everybody for a tick.
    void Tick();

    /// What others than the server see of the living. Empty when they see the same, voxel for voxel.
    std::vector<std::string> Differences() const;
    /// Of the living, as the server sees them.
    int VoxelsLost() const;
    int Deaths() const { return _deaths; }
    /// What all games have logged.
    std::vector<std::string> Errors() const;

    /// The server's: processor time of its ticks, and bytes that it has sent.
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
