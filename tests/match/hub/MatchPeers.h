#pragma once
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/ConnectProtocolToken.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// A server and its clients on one line, each a game of its own with all managers.
class MatchPeers
{
public:
    enum class Levels
    {
        Empty, ///< one called "Pit"
        Own    ///< those of the game
    };
    explicit MatchPeers(GameMode mode, Levels levels = Levels::Empty);
    ~MatchPeers();

    std::shared_ptr<LocalNetwork> Network = LocalNetwork::Make();
    GameApp Server;

    /// The server leads such a match from now on, in which robots move and fight. It lets in whoever comes as the one
    /// whom his ticket names, with that title before his name.
    void Serve(const std::string& gameModeString, const std::string& titleOfPlayers = {});
    /// A player who is logged in under that id, and shows it as his ticket if he has no other. Null when the server
    /// turns him away.
    GameApp* Join(const std::string& playFabID, GameRequestType request = GameRequestType::DuelInviteCodeJoin,
                  const std::string& ticket = {});
    /// On a server that lets in whoever comes: what the backend says of the latest one.
    void Introduce(const std::string& playFabID);
    /// Ends the games of all clients. Do it yourself when another game was made between them and the server.
    void EndClients();
    /// The client is gone without a word.
    void Lose(GameApp& client);
    void Ticks(int count);
    bool Until(const std::function<bool()>& condition, double seconds = 10);
    /// For answers that come in real time, as a backend's do: keeps to its pace, and has patience with a busy machine.
    bool UntilAnswered(const std::function<bool()>& condition);
    /// What all peers have logged as errors.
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
