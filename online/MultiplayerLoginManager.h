#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Whom a player wants nothing to do with.
struct BlockListData
{
    struct Entry
    {
        std::string PlayfabId;
    };
    std::vector<Entry> BlockList;
};

/// Logs the player in at the backend.
class MultiplayerLoginManager : public Singleton<MultiplayerLoginManager>
{
public:
    void AuthorizeWithPlayfab(bool /*tryResolvePrivileges*/) { NotYet(); }
    /// Empty until he is logged in.
    const std::string& GetLocalPlayFabID() const { return App::Current().Kept<Login>().PlayFabID; }
    /// The same in a match; empty for one who plays alone.
    std::string GetLocalPlayFabIDForUpgrades() const;
    /// The backend has said who he is. That outlives the scene.
    void OnLoggedIn(std::string playFabID) { App::Current().Kept<Login>().PlayFabID = std::move(playFabID); }
    /// Null until he is logged in.
    const BlockListData* GetLocalPlayerBlockList() const
    {
        NotYet();
        return nullptr;
    }
    bool IsBanned() const
    {
        NotYet();
        return false;
    }

private:
    struct Login
    {
        std::string PlayFabID;
    };
};

} // namespace tarnwick
