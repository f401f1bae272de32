#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Tells all peers of a co-op game whom one UpgradeStation holds.
class MultiplayerUpgradeBotController : public Component
{
public:
    /// False while it is detached.
    virtual bool HasAnyGrabbedPlayer() const
    {
        NotYet();
        return false;
    }
    virtual void OnServerGrabbedPlayer(FirstPersonMover&) { NotYet(); }
    virtual void ServerReleaseGrabbedPlayer(bool /*useWelding*/) { NotYet(); }
};

} // namespace tarnwick
