#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Reads the statistics that the backend keeps of players.
class PlayFabPlayerStatsManager : public Singleton<PlayFabPlayerStatsManager>
{
public:
    void Initialize() { NotYet(); }
    /// 0 until they have been read.
    int GetLocalLastBotStandingWins() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
