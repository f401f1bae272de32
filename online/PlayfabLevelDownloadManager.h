#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Fetches what the backend says to all players, and the levels that it hosts.
class PlayfabLevelDownloadManager : public Singleton<PlayfabLevelDownloadManager>
{
public:
    /// Last bot standing draws from the built-in levels as well.
    bool ShouldIncludeStandardLevels() const
    {
        NotYet();
        return false;
    }
    /// Empty for none.
    std::string GetServerVersionOverride() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
