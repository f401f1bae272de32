#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Talks to the panel that viewers see beside the stream.
class TwitchExtensionManager : public Singleton<TwitchExtensionManager>
{
public:
    void DispatchInitialData() { NotYet(); }
};

} // namespace tarnwick
