#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class MultiplayerSpawnPoint;

/// Leads the peers of a match through it.
class MultiplayerMatchManager : public Singleton<MultiplayerMatchManager>
{
public:
    /// This peer has.
    bool HasLoadedCurrentLevel() const
    {
        NotYet();
        return false;
    }
    /// May be none.
    MultiplayerSpawnPoint* GetSpawnPointClosestTo(const Vector3& /*position*/) const
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
