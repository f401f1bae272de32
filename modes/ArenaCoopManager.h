#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Leads through a run of several players. There is one only while that lasts.
class ArenaCoopManager : public Singleton<ArenaCoopManager>
{
public:
    // Clients follow these two.
    void SetHasRoundStarted(bool /*value*/) { NotYet(); }
    void SetHasWonRound(bool /*value*/) { NotYet(); }
    bool HasRoundStarted() const
    {
        NotYet();
        return false;
    }
    void OnLevelDefeatedServer() { NotYet(); }
    int GetNumberOfLevelsWon() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
