#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class Connection;
class Entity;
class Token;

/// The end of a session.
class Shutdown
{
public:
    std::string Reason;
    /// Called once, when the session is over.
    void WhenDone(std::function<void()> call) { Calls.push_back(std::move(call)); }
    std::vector<std::function<void()>> Calls;
};

/// A peer asks to join this server. It is accepted unless a listener refuses.
struct JoinRequest
{
    std::shared_ptr<const tarnwick::Token> Token;
    bool IsRefused = false;
    /// For a listener that has to ask elsewhere first. The peer is not let in until Answer is called, once, at any
    /// later time.
    bool IsPostponed = false;
    std::function<void(bool isWelcome)> Answer;
};

/// Receives notices and events that concern the session as a whole. The notices below are sent once per frame, even in
/// pause, and reach every listener, active or not. Events (see Listener) arrive in ticks, and only reach enabled
/// listeners on active objects, unless they ask for more.
class GlobalListener : public Component
{
public:
    GlobalListener();
    ~GlobalListener() override;

    /// Called before any message can arrive. Register the classes of tokens here.
    virtual void OnSessionBegins() {}
    virtual void OnSessionStarted() {}
    virtual void OnSessionStartFailed(const std::string& /*reason*/) {}
    /// Also called if nobody here asked for it, for example on a client that has lost its server.
    virtual void OnShutdownBegins(Shutdown&) {}
    virtual void OnSessionListUpdated() {}
    virtual void OnJoinRequested(JoinRequest&) {}
    virtual void OnConnected(Connection&) {}
    virtual void OnConnectFailed() {}
    virtual void OnConnectRefused() {}
    virtual void OnDisconnected(Connection&) {}
    virtual void OnControlGained(Entity&) {}
    virtual void OnControlLost(Entity&) {}
    virtual void OnEntityAttached(Entity&) {}
    virtual void OnEntityDetached(Entity&) {}

    /// If true, events also reach it while it is inactive, once it has started.
    virtual bool HearsWhileInactive() const { return false; }

private:
    friend class Session;
    /// Shared, because templates are destroyed after the session.
    struct All
    {
        std::vector<GlobalListener*> Listeners;
    };
    std::shared_ptr<All> _all;
};

} // namespace tarnwick
