#pragma once
#include "engine/app/TestApp.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/SchemaTypes.h"

namespace tarnwick
{

/// Records what a session reports.
class Ear : public GlobalEventListener
{
public:
    std::vector<std::string> Life;
    std::string RefusedTicket;
    /// Accepts or refuses the client that has joined with the ticket "later".
    std::function<void(bool)> AnswerJoin;

    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens), Life.push_back("begins"); }
    void OnSessionStarted() override { Life.push_back("started"); }
    void OnSessionStartFailed(const std::string& reason) override { Life.push_back("failed: " + reason); }
    void OnShutdownBegins(Shutdown& shutdown) override;
    void OnSessionListUpdated() override { Life.push_back("list " + std::to_string(TheSession().Offers().size())); }
    void OnJoinRequested(JoinRequest& request) override;
    void OnConnected(Connection&) override { Life.push_back("connected"); }
    void OnConnectRefused() override { Life.push_back("refused"); }
    void OnConnectFailed() override { Life.push_back("connect failed"); }
    void OnDisconnected(Connection&) override { Life.push_back("disconnected"); }
};

/// One peer of a game, with an App of its own.
class Peer
{
public:
    explicit Peer(const std::function<void(Peer&)>& prepare = {});

    TestApp Own;
    Session& Net;
    Ear& Hears;
    std::vector<std::string> Warnings;

    template <class F>
    auto In(F&& call)
    {
        App::Entered here(Own);
        return call();
    }
    /// Adds a template with an Entity of that state and a behaviour. An id must mean the same on every peer.
    template <class Behaviour>
    void AddTemplate(int id, const std::string& state)
    {
        Own.Types.Add<Behaviour>();
        Object& root = Own.World.CreateTemplate(state);
        auto& entity = root.Add<Entity>();
        entity.TemplateId = id;
        entity.StateType = state;
        root.Add<Behaviour>();
        Net.AddTemplate(id, root);
    }
};

/// Counts the change callbacks of each property in its state.
class Watcher : public EntityBehaviourOf<State>
{
public:
    std::map<std::string, int> Changes;
    bool IsGone = false;
    void Attached() override;
    void Detached() override { IsGone = !State()->Printed().empty(); }
};

/// The events that have reached a peer, of any type.
struct Heard
{
    std::vector<std::string> Texts;
    Hold<NetworkEvent> Last;
};
/// Replaces the listeners of all event types.
void HearEverything(Peer& peer);
/// Returns the events received since the last call.
std::vector<std::string> HeardBy(Peer& peer);

std::vector<std::string> StateNames(Session& session);
/// Returns everything that a peer knows about its entities, as text.
std::vector<std::string> Known(Peer& peer);
/// Adds a template for each class of state, numbered from 1.
template <class Behaviour>
void AddAllStates(Peer& peer)
{
    int id = 0;
    for (const std::string& name : StateNames(peer.Net))
        peer.AddTemplate<Behaviour>(++id, name);
}

/// A server and clients on one network, already connected. `prepare` runs for each peer before its session starts.
class Game
{
public:
    explicit Game(std::function<void(Peer&)> prepare, int clients = 2, double delay = 0, float loss = 0);

    ~Game(); // in reverse order, since each App restores the one that was current before it
    std::shared_ptr<LocalNetwork> Network;
    Peer Server;
    std::vector<std::unique_ptr<Peer>> Clients;

    Peer& AddClient();
    Peer& operator[](int index) { return index == 0 ? Server : *Clients[static_cast<size_t>(index) - 1]; }
    void Ticks(int count);
    /// Runs until the condition is true. Returns false if that takes longer.
    bool Until(const std::function<bool()>& condition, double seconds = 30);

private:
    std::function<void(Peer&)> _prepare;
};

} // namespace tarnwick
