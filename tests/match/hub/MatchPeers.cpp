/*
 * Runs a server and its clients in one process and lets time pass for them by hand. Ticks moves
 * the network and then gives a frame to the server and to each client that isn't lost, and the
 * waiting methods are built on it. Managers are found through the current App, so code for a peer
 * has to run inside In or AtServer. Serve has to come before the clients if they are to have
 * robots, because Ask looks at what Serve has noted.
 */
#include "tests/match/hub/MatchPeers.h"
#include "core/foundation/GameVersionManager.h"
#include "core/input/InputManager.h"
#include "core/util/CacheManager.h"
#include "engine/session/GlobalListener.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/hub/MatchServer.h"
#include "online/MultiplayerLoginManager.h"
#include "tests/support/Await.h"
#include "tests/support/game/LevelListOfTest.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
/// Notes whether the server has turned a client away.
struct Refusal : GlobalListener
{
    // Each client gets a Refusal of its own in Ask, so this doesn't mix up the answers to
    // different clients.
    bool HasCome = false;
    void OnConnectRefused() override { HasCome = true; }
};

/// Adds what moves robots, and what a scene would contain.
void furnish(GameApp& peer)
{
    // Keeps this peer current until the function returns.
    App::Entered here(peer);
    peer.AddManager<InputManager>();
    peer.AddManager<MobileCtrLib>();
    for (const char* part : {"robots/Animations", "effects/Combat"})
        peer.World.Instantiate(*peer.Resources.Template(part));
    if (GameModeManager::IsMultiplayerDuel()) // levels of last bot standing have their own floor
        peer.World.Instantiate(*peer.Resources.Template("stadium/Arena")->FindNamed("Ground"));
    peer.World.Instantiate(*peer.Resources.Template("flow/Lift")->FindNamed("Catcher below all"));
}
} // namespace

MatchPeers::MatchPeers(GameMode mode, Levels levels) : _mode(mode), _levels(levels)
{
    Server.SetMode(mode);
    Server.AddManager<CacheManager>();
    if (_levels == Levels::Empty)
        UseLevelList({"Pit||Empty"});
}

// A vector promises no order in which it destroys its elements, so the clients are ended
// explicitly.
MatchPeers::~MatchPeers() { EndClients(); }

void MatchPeers::EndClients()
{
    while (!_clients.empty()) // in reverse order, since each one restores the App that was current before it
        _clients.pop_back();
}

void MatchPeers::Serve(const std::string& gameModeString, const std::string& titleOfPlayers)
{
    // The old value is tested while the new one is stored. A second call doesn't furnish the
    // server again, and Ask sees that later clients need the same.
    if (!std::exchange(_haveRobots, true))
        furnish(Server);
    GameVersionManager::SetMultiplayerServerBuild(Server);
    AtServer(
        [&]
        {
            MatchServerSettings& settings = MatchServer::Settings();
            settings.Listen = [this] { return Network->Server(); };
            // Answers at once, within the call. With the title "Sir ", the ticket "ada" becomes
            // the id "ada" and the name "Sir ada". The title is captured by value because the
            // function is used long after Serve has returned.
            settings.Identify = [titleOfPlayers](const ConnectProtocolToken& token, const auto& whenKnown) {
                whenKnown(PlayerIdentity{token.MatchMakingTicket, titleOfPlayers + token.MatchMakingTicket});
            };
            MultiplayerMatchManager::Instance()->SetGameModeString(gameModeString);
            MultiplayerMatchManager::Instance()->Server().Listen();
        });
    Ticks(20);
}

GameApp& MatchPeers::Ask(const std::string& playFabID, GameRequestType request, const std::string& ticket)
{
    GameApp& client = *_clients.emplace_back(std::make_unique<GameApp>());
    // Has to grow together with _clients, since Ticks and Lose use the same index for both.
    _areLost.push_back(false);
    client.SetMode(_mode);
    client.AddManager<CacheManager>();
    if (_haveRobots)
        furnish(client);
    Session& session = client.Get<Session>();
    In(client,
       [&]
       {
           if (_levels == Levels::Empty)
               UseLevelList({"Pit||Empty"});
           MultiplayerLoginManager::Instance()->OnLoggedIn(playFabID);
           session.StartClient(Network->Client());
       });
    // The offer reaches the client only while ticks pass, and joining needs its id.
    Until([&] { return !session.Offers().empty(); });
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = ticket.empty() ? playFabID : ticket;
    token->GameRequestType = request;
    // Has to exist before the request is sent, so that no refusal is missed. Join looks it up
    // afterwards.
    client.AddManager<Refusal>();
    In(client, [&] { session.Join(session.Offers().at(0).Id, token); });
    return client;
}

GameApp* MatchPeers::Join(const std::string& playFabID, GameRequestType request, const std::string& ticket)
{
    GameApp& client = Ask(playFabID, request, ticket);
    const Session& session = client.Get<Session>();
    const Refusal& refusal = *client.World.First<Refusal>();
    const auto hasAnswer = [&] { return session.IsConnected() || refusal.HasCome; };
    // First waits for up to one second of game time, which passes quickly and suffices for a
    // server that decides by itself. Only then does it wait in real time for a backend. A client
    // without any answer gives null too.
    return (Until(hasAnswer, 1) || UntilAnswered(hasAnswer)) && session.IsConnected() ? &client : nullptr;
}

void MatchPeers::Introduce(const std::string& playFabID)
{
    AtServer(
        [&]
        {
            // Takes the newest connection for this player, so it has to be called before anybody
            // else joins.
            MultiplayerPlayerInfoManager::Instance()->AddPlayer(*TheSession().Connections().back(),
                                                                {playFabID, "The " + playFabID});
        });
    Ticks(10);
}

void MatchPeers::Lose(GameApp& client)
{
    // From here on Ticks gives this client no more frames.
    for (size_t i = 0; i < _clients.size(); ++i)
        if (_clients[i].get() == &client)
            _areLost[i] = true;
    In(client, [] { TheSession().Leave(); });
    // Drops what the client has logged up to its leaving. Errors from the two frames below still
    // count.
    client.Errors.clear();
    In(client, [&] { client.Frames(2); });
    Ticks(10);
}

void MatchPeers::Ticks(int count)
{
    for (; count > 0; --count)
    {
        Network->Pass(1.0 / 60);
        AtServer([this] { Server.Frames(); });
        for (size_t i = 0; i < _clients.size(); ++i)
            if (!_areLost[i])
                In(*_clients[i], [&] { _clients[i]->Frames(); });
    }
}

bool MatchPeers::Until(const std::function<bool()>& condition, double seconds)
{
    // Ten seconds are at most 600 ticks, and none pass if the condition already holds. It is asked
    // once more after the loop, since the last tick may have fulfilled it.
    for (int left = static_cast<int>(seconds * 60); left > 0 && !condition(); --left)
        Ticks(1);
    return condition();
}

bool MatchPeers::UntilAnswered(const std::function<bool()>& condition)
{
    // One tick of a sixtieth of a second for every 16 milliseconds of sleep keeps game time close
    // to real time.
    return Await(condition,
                 [this]
                 {
                     Ticks(1);
                     std::this_thread::sleep_for(std::chrono::milliseconds(16));
                 });
}

std::vector<std::string> MatchPeers::Errors()
{
    std::vector<std::string> all = Server.Errors;
    for (const auto& client : _clients)
        all.insert(all.end(), client->Errors.begin(), client->Errors.end());
    return all;
}

} // namespace tarnwick
