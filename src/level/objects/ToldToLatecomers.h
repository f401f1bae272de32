#pragma once
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

struct Route;

/// Base of placed objects that every peer moves or switches by itself, such as doors. On clients, they also follow the
/// server, which tells players who join late about the present state of all of them. Objects that are hidden at that
/// moment hear it as well, so they are right when they appear.
class ToldToLatecomers : public GlobalEventListener
{
public:
    /// For the server.
    static void TellAll(Connection& latecomer);

    bool HearsWhileInactive() const override { return true; }

protected:
    /// Sends the present state. May send nothing if it is still the one in which the level begins.
    virtual void tell(const Route& route) const = 0;
    /// Grows with each change that it makes to other objects. If several have changed the same one, the last counts.
    virtual int64_t numberOfLastChange() const { return 0; }
    /// See ObjectPlacedInLevel; 0 if it is not a placed object.
    int networkIndex() const;
    /// True on a client if an event with that index is about this object.
    bool isMeant(int networkIndex) const;
};

/// An object of this kind that is either on or off.
class SwitchedByServer : public ToldToLatecomers
{
public:
    using ToldToLatecomers::OnEvent;
    void OnEvent(LevelObjectStateEvent& event) override;

protected:
    void tell(const Route& route) const override;
    virtual bool isOn() const = 0;
    /// Called on clients, also if nothing has changed.
    virtual void takeState(bool isOn) = 0;
};

} // namespace tarnwick
