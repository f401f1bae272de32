#pragma once
#include "engine/session/Entity.h"

namespace tarnwick
{

/// What an entity does on the peers of a session. All of it also works on an object that is no entity, or no longer:
/// then nothing here is called, and every question has an answer.
class EntityBehaviour : public Component
{
public:
    /// It takes part from now on, and its state may be read; by the owner, written. Register change callbacks here.
    virtual void Attached() {}
    /// The state is gone.
    virtual void Detached() {}
    virtual void ControlGained() {}
    virtual void ControlLost() {}
    /// Once a tick on the owner, and on the controller. The controller queues its input here.
    virtual void SimulateOwner() {}
    virtual void SimulateController() {}
    /// On the controller at once and on the owner on arrival. With `resetState` the command brings back what the owner
    /// made of it: take over its result and execute nothing; the later ones run again after it.
    virtual void ExecuteCommand(Command&, bool /*resetState*/) {}
    /// On the owner, in a tick for which its remote controller's command has not come.
    virtual void MissingCommand() {}

    /// Throws when the object has none.
    Entity& Net() const;
    bool IsAttached() const { return entity() && entity()->IsAttached(); }
    bool IsOwner() const { return entity() && entity()->IsOwner(); }
    bool HasControl() const { return entity() && entity()->HasControl(); }
    /// No running, connected session, or not attached to it.
    bool IsDetached() const;

private:
    friend class Entity;
    Entity* entity() const;
    virtual void takeState(tarnwick::State*) {}
    mutable Ref<Entity> _entity;
};

/// One that knows the class of its entity's state.
template <class S>
class EntityBehaviourOf : public EntityBehaviour
{
public:
    /// None while it is detached; using it then throws MissingReference.
    Found<S> State() const { return _state; }

private:
    void takeState(tarnwick::State* state) override { _state = dynamic_cast<S*>(state); }
    S* _state = nullptr;
};

} // namespace tarnwick
