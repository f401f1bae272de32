#pragma once
#include "core/foundation/Singleton.h"
#include "engine/session/GlobalListener.h"
#include "net/schema/Listeners.h"

namespace tarnwick
{

/// Hears every event that concerns everybody, while it is enabled. Override OnEvent for those you care about.
class GlobalEventListener : public EventsForAll::HeardBy<GlobalListener>
{
};

/// Base of the managers that hear them.
template <class T>
using TavrinGlobalEventListenerSingleton = Singleton<T, GlobalEventListener>;

} // namespace tarnwick
