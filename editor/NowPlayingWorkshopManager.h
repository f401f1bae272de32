#pragma once
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Knows which level or challenge of another player is being played.
class NowPlayingWorkshopManager
{
public:
    static bool IsCurrentlyPlayingWorkshopItem()
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
