#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the connection to the streamer's chat.
class TwitchManager : public Singleton<TwitchManager>
{
public:
    void LogOut() { NotYet(); }
};

} // namespace tarnwick
