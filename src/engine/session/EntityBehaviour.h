#pragma once
#include "engine/session/Entity.h"

namespace tarnwick
{

/// What an entity does on the peers of a session. It also works on an object that is not an entity, or no longer one.
/// Then none of these callbacks is called, but all queries still return a result.
class EntityBehaviour : public Component
{
public:
    /// The entity is now part of the session. Its state can be read, and written by the owner. Register change
    /// callbacks here.
    virtual void Attached() {}
    /// The state no longer exists.
    virtual void Detached() {}
    virtual void ControlGained() {}
    virtual void ControlLost() {}
    /// Called once per tick on the owner, and on the controller. The controller queues its input here.
    virtual void SimulateOwner() {}
    virtual void SimulateController() {}
    /// Called on the controller at once, and on the owner when the command arrives. If `resetState` is true, the
    /// command brings back the owner's result: apply that result and do not execute anything. Later commands are
    /// executed again after it.
    virtual void ExecuteCommand(Command&, bool /*resetState*/) {}
    /// Called on the owner in a tick for which no command of its remote controller has arrived.
    virtual void MissingCommand() {}

    /// Throws MissingReference if the object has no Entity component.
    Entity& Net() const;
    bool IsAttached() const { return entity() && entity()->IsAttached(); }
    bool IsOwner() const { return entity() && entity()->IsOwner(); }
    bool HasControl() const { return entity() && entity()->HasControl(); }
    /// True if the object is not attached, or if there is no running, connected session.
    bool IsDetached() const;

private:
    friend class Entity;
    Entity* entity() const;
    virtual void takeState(tarnwick::State*) {}
    mutable Ref<Entity> _entity;
};

/// A behaviour that knows the class of its entity's state.
template <class S>
class EntityBehaviourOf : public EntityBehaviour
{
public:
    /// Null while the entity is detached. Using it then throws MissingReference.
    Found<S> State() const { return _state; }

private:
    void takeState(tarnwick::State* state) override { _state = dynamic_cast<S*>(state); }
    S* _state = nullptr;
};

} // namespace tarnwick
