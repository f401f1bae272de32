#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// How far a duel has come. The numbers travel.
enum class MatchProgress1v1
{
    NotStarted = 0,
    SelectingUpgrades = 1,
    WaitingForOpponent = 2,
    CountingDownToStart = 3,
    Fighting = 4,
    MatchSettled = 5
};

/// Leads through a duel. There is one only while a duel lasts.
class GameFlow1v1Manager : public Singleton<GameFlow1v1Manager>
{
public:
    bool IsProgress(MatchProgress1v1) const
    {
        NotYet();
        return false;
    }
    /// Somebody has won.
    bool IsMatchSettled() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
