#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/Listeners.h"

namespace tarnwick
{

/// An entity's behaviour that knows the class of its state and hears the events raised on the entity. Override OnEvent
/// for those you care about.
template <class TState = tarnwick::State>
class EntityEventListener : public EventsOfEntities::HeardBy<EntityBehaviourOf<TState>>
{
};

} // namespace tarnwick
