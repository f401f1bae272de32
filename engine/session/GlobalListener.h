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

/// Somebody asks to join this server. Accepted unless a listener refuses.
struct JoinRequest
{
    std::shared_ptr<const tarnwick::Token> Token;
    bool IsRefused = false;
    /// For a listener that has to ask elsewhere first: nobody is let in before Answer is called, once, whenever that
    /// is.
    bool IsPostponed = false;
    std::function<void(bool isWelcome)> Answer;
};

/// Hears what concerns the session as a whole. The notices below come once a frame, also in pause, and reach every
/// listener, active or not. Events (see Listener) come in ticks and reach those that are enabled on active objects.
class GlobalListener : public Component
{
public:
    GlobalListener();
    ~GlobalListener() override;

    /// Before any message can come: classes of tokens are registered here.
    virtual void OnSessionBegins() {}
    virtual void OnSessionStarted() {}
    virtual void OnSessionStartFailed(const std::string& /*reason*/) {}
    /// Also when nobody here asked for it: a client whose server is lost hears this.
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

private:
    friend class Session;
    /// Shared, because templates end after the session.
    struct All
    {
        std::vector<GlobalListener*> Listeners;
    };
    std::shared_ptr<All> _all;
};

} // namespace tarnwick
