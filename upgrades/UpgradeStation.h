#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The robot of the upgrade room, which grabs, welds and mends.
class UpgradeStation : public Component
{
public:
    virtual bool IsRepairInProgress() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
