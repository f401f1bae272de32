#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Logs the player in at the backend.
class MultiplayerLoginManager : public Singleton<MultiplayerLoginManager>
{
public:
    void AuthorizeWithPlayfab(bool /*tryResolvePrivileges*/) { NotYet(); }
    /// Empty until he is logged in.
    std::string GetLocalPlayFabID() const
    {
        NotYet();
        return {};
    }
    /// The same in a match; empty for one who plays alone.
    std::string GetLocalPlayFabIDForUpgrades() const
    {
        NotYet();
        return {};
    }
    bool IsBanned() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
