#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Lets a player who is out watch the others.
class MultiplayerSpectateManager : public Singleton<MultiplayerSpectateManager>
{
public:
    /// Empty for nobody.
    std::string GetSpectatedPlayFabID() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
