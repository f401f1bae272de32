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
};

} // namespace tarnwick
