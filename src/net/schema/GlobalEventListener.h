#pragma once
#include "core/foundation/Singleton.h"
#include "engine/session/GlobalListener.h"
#include "net/schema/Listeners.h"

namespace tarnwick
{

/// Receives all global events while it is enabled. Override OnEvent for the events that you need.
class GlobalEventListener : public EventsForAll::HeardBy<GlobalListener>
{
};

/// The base class of managers that receive global events.
template <class T>
using TavrinGlobalEventListenerSingleton = Singleton<T, GlobalEventListener>;

} // namespace tarnwick
