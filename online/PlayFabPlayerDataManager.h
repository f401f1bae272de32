#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Reads what else the backend keeps of players.
class PlayFabPlayerDataManager : public Singleton<PlayFabPlayerDataManager>
{
public:
    void Initialize() { NotYet(); }
    // Emotes that were given to single players.
    bool IsPlayerExclusiveEmoteUnlocked(const std::string& /*emoteID*/) const
    {
        NotYet();
        return false;
    }
    bool IsPlayerExclusiveEmoteUnlocked(const std::string& /*playFabID*/, const std::string& /*emoteID*/) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
