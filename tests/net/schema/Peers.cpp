#include "tests/net/schema/Peers.h"
#include "net/schema/ConnectProtocolToken.h"
#include "tests/net/schema/Samples.h"
#include <gtest/gtest.h>

namespace tarnwick
{

void Ear::OnShutdownBegins(Shutdown& shutdown)
{
    Life.push_back("shutdown: " + shutdown.Reason);
    shutdown.WhenDone([this] { Life.push_back(TheSession().IsRunning() ? "done too early" : "done"); });
}

void Ear::OnJoinRequested(JoinRequest& request)
{
    auto* token = dynamic_cast<const ConnectProtocolToken*>(request.Token.get());
    request.IsRefused = token && token->MatchMakingTicket == RefusedTicket && !RefusedTicket.empty();
    request.IsPostponed = token && token->MatchMakingTicket == "later";
    if (request.IsPostponed)
        AnswerJoin = request.Answer;
    Life.push_back(token ? "asked: " + token->MatchMakingTicket : "asked");
}

Peer::Peer(const std::function<void(Peer&)>& prepare)
    : Net(Own.Get<Session>()), Hears((Own.Types.Add<Ear>(), Own.World.Create("Ear").Add<Ear>()))
{
    AddSchema(Net);
    Own.Log.Subscribe(
        [this](const LogEntry& entry)
        {
            if (entry.Kind == LogKind::Warning)
                Warnings.push_back(entry.Text);
        });
    if (prepare)
        prepare(*this);
}

void Watcher::Attached()
{
    BindPlaces(*State(), Self());
    const SchemaType& type = State()->Type();
    for (size_t i = 0; i < type.Properties.size(); ++i)
        if (std::string name(type.Properties[i].Name); i == 0 || type.Properties[i - 1].Name != name)
            State()->AddCallback(static_cast<int>(i), Callback<>(*this, [this, name] { ++Changes[name]; }));
}

void HearEverything(Peer& peer)
{
    for (const auto& type : peer.Net.Schema.All())
        if (type && type->Dispatch)
            type->Dispatch = [](NetworkEvent& event, Component&)
            {
                auto& heard = App::Current().Kept<Heard>();
                heard.Texts.push_back(event.Printed());
                heard.Last = event;
            };
}

std::vector<std::string> HeardBy(Peer& peer) { return std::exchange(peer.Own.Kept<Heard>().Texts, {}); }

std::vector<std::string> StateNames(Session& session)
{
    std::vector<std::string> names;
    for (const auto& type : session.Schema.All())
        if (type && type->Kind == SchemaKind::State)
            names.emplace_back(type->Name);
    return names;
}

std::vector<std::string> Known(Peer& peer)
{
    std::vector<std::string> texts;
    for (Entity* entity : peer.Net.Entities())
        texts.push_back(ToText(entity->Id()) + entity->State()->Printed());
    return texts;
}

Game::Game(std::function<void(Peer&)> prepare, int clients, double delay, float loss)
    : Network(LocalNetwork::Make()), Server(prepare), _prepare(std::move(prepare))
{
    Network->Delay = delay;
    Network->Loss = loss;
    Server.In([&] { Server.Net.StartServer(Network->Server(), "here"); });
    Ticks(1);
    for (int i = 0; i < clients; ++i)
        AddClient();
}

Game::~Game()
{
    while (!Clients.empty())
        Clients.pop_back();
}

Peer& Game::AddClient()
{
    Peer& client = *Clients.emplace_back(std::make_unique<Peer>(_prepare));
    client.In([&] { client.Net.StartClient(Network->Client()); });
    EXPECT_TRUE(Until([&] { return !client.Net.Offers().empty(); }));
    client.In([&] { client.Net.Join(client.Net.Offers()[0].Id); });
    EXPECT_TRUE(Until([&] { return client.Net.IsConnected(); }));
    return client;
}

void Game::Ticks(int count)
{
    for (; count > 0; --count)
    {
        Network->Pass(1.0 / 60);
        Server.Own.Frames();
        for (const auto& client : Clients)
            client->Own.Frames();
    }
}

bool Game::Until(const std::function<bool()>& condition, double seconds)
{
    for (int left = static_cast<int>(seconds * 60); left > 0 && !condition(); --left)
        Ticks(1);
    return condition();
}

} // namespace tarnwick
