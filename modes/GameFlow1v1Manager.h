#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Leads through a duel. There is one only while a duel lasts.
class GameFlow1v1Manager : public Singleton<GameFlow1v1Manager>
{
public:
    /// Somebody has won.
    bool IsMatchSettled() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
