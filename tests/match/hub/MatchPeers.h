#pragma once
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/ConnectProtocolToken.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// A server and its clients on one network. Each is a game of its own with all managers.
class MatchPeers
{
public:
    enum class Levels
    {
        Empty, ///< a single one called "Pit"
        Own    ///< the game's own levels
    };
    explicit MatchPeers(GameMode mode, Levels levels = Levels::Empty);
    ~MatchPeers();

    std::shared_ptr<LocalNetwork> Network = LocalNetwork::Make();
    GameApp Server;

    /// Starts such a match on the server, in which robots move and fight. The server accepts everybody as the player
    /// named by their ticket, with that title in front of the name.
    void Serve(const std::string& gameModeString, const std::string& titleOfPlayers = {});
    /// Joins as a player who is logged in with that id. The id is also the ticket, unless there is another one. Returns
    /// null if the server refuses.
    GameApp* Join(const std::string& playFabID, GameRequestType request = GameRequestType::DuelInviteCodeJoin,
                  const std::string& ticket = {});
    /// The same, but does not wait for the server's answer.
    GameApp& Ask(const std::string& playFabID, GameRequestType request = GameRequestType::DuelInviteCodeJoin,
                 const std::string& ticket = {});
    /// For a server that accepts everybody: provides the backend's answer about the latest player.
    void Introduce(const std::string& playFabID);
    /// Ends the games of all clients. Call it yourself if another game was created between them and the server.
    void EndClients();
    /// Disconnects the client without a message.
    void Lose(GameApp& client);
    void Ticks(int count);
    bool Until(const std::function<bool()>& condition, double seconds = 10);
    /// For answers that arrive in real time, such as a backend's. Runs at real speed, and allows for a busy machine.
    bool UntilAnswered(const std::function<bool()>& condition);
    /// Returns the errors that all peers have logged.
    std::vector<std::string> Errors();

    template <class F>
    static auto In(GameApp& peer, F&& call)
    {
        App::Entered here(peer);
        return call();
    }
    template <class F>
    auto AtServer(F&& call)
    {
        return In(Server, call);
    }

private:
    const GameMode _mode;
    const Levels _levels;
    bool _haveRobots = false;
    std::vector<std::unique_ptr<GameApp>> _clients;
    std::vector<bool> _areLost;
};

} // namespace tarnwick
