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
};

} // namespace tarnwick
