#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class Texture;
struct LevelDescription;

/// Fetches what the backend says to all players, and the levels that it hosts.
class PlayfabLevelDownloadManager : public Singleton<PlayfabLevelDownloadManager>
{
public:
    /// Those that a match may need.
    bool HasDownloadedAllRequiredLevels() const
    {
        NotYet();
        return true;
    }
    /// The one that all matches of last bot standing play; or none.
    const LevelDescription* GetLastBotStandingOverrideLevel() const
    {
        NotYet();
        return nullptr;
    }
    /// Last bot standing draws from the built-in levels as well.
    bool ShouldIncludeStandardLevels() const
    {
        NotYet();
        return false;
    }
    /// The picture of a hosted level. Only one of the two is called, at once or later.
    void TryDownloadLevelThumbnail(const std::string& /*onlineFileLevelPath*/,
                                   const Callback<std::shared_ptr<Texture>>& /*completeCallback*/,
                                   const Callback<>& /*downloadFailedCallback*/)
    {
        NotYet();
    }
    /// Empty for none.
    std::string GetServerVersionOverride() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
