#include "tests/match/hub/MatchPeers.h"
#include "core/util/CacheManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/MultiplayerLoginManager.h"
#include "tests/support/game/LevelListOfTest.h"

namespace tarnwick
{

MatchPeers::MatchPeers(GameMode mode, Levels levels) : _mode(mode), _levels(levels)
{
    Server.SetMode(mode);
    Server.AddManager<CacheManager>();
    if (_levels == Levels::Empty)
        UseLevelList({"Pit||Empty"});
}

MatchPeers::~MatchPeers() { EndClients(); }

void MatchPeers::EndClients()
{
    while (!_clients.empty()) // each gives way to the one before
        _clients.pop_back();
}

GameApp* MatchPeers::Join(const std::string& playFabID, GameRequestType request, const std::string& ticket)
{
    GameApp& client = *_clients.emplace_back(std::make_unique<GameApp>());
    _areLost.push_back(false);
    client.SetMode(_mode);
    client.AddManager<CacheManager>();
    if (FurnishClient)
        FurnishClient(client);
    Session& session = client.Get<Session>();
    In(client,
       [&]
       {
           if (_levels == Levels::Empty)
               UseLevelList({"Pit||Empty"});
           MultiplayerLoginManager::Instance()->OnLoggedIn(playFabID);
           session.StartClient(Network->Client());
       });
    Until([&] { return !session.Offers().empty(); });
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = ticket.empty() ? playFabID : ticket;
    token->GameRequestType = request;
    In(client, [&] { session.Join(session.Offers().at(0).Id, token); });
    return Until([&] { return session.IsConnected(); }, 1) ? &client : nullptr;
}

void MatchPeers::Introduce(const std::string& playFabID)
{
    AtServer(
        [&]
        {
            MultiplayerPlayerInfoManager::Instance()->AddPlayer(*TheSession().Connections().back(),
                                                                {playFabID, "The " + playFabID});
        });
    Ticks(10);
}

void MatchPeers::Lose(GameApp& client)
{
    for (size_t i = 0; i < _clients.size(); ++i)
        if (_clients[i].get() == &client)
            _areLost[i] = true;
    In(client, [] { TheSession().Leave(); });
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
    for (int left = static_cast<int>(seconds * 60); left > 0 && !condition(); --left)
        Ticks(1);
    return condition();
}

std::vector<std::string> MatchPeers::Errors()
{
    std::vector<std::string> all = Server.Errors;
    for (const auto& client : _clients)
        all.insert(all.end(), client->Errors.begin(), client->Errors.end());
    return all;
}

} // namespace tarnwick
