#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Carries the levels of players between host, server and clients.
class MultiplayerLevelStreamingManager : public Singleton<MultiplayerLevelStreamingManager>
{
public:
    std::string GetLevelJSON(const std::string& /*levelID*/) const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
