#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/Listeners.h"

namespace tarnwick
{

/// An entity's behaviour that knows the class of its state and receives the events raised on its entity. Override
/// OnEvent for the events that you need.
template <class TState = tarnwick::State>
class EntityEventListener : public EventsOfEntities::HeardBy<EntityBehaviourOf<TState>>
{
};

} // namespace tarnwick
