#pragma once
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

class UpgradeDescription;

/// What lower folders ask of the upgrade manager. Ask through Neighbour<UpgradeDefinitions>(); while there is none, no
/// upgrade does anything.
class UpgradeDefinitions
{
public:
    virtual ~UpgradeDefinitions() = default;
    /// For exactly that level; or none.
    virtual UpgradeDescription* GetUpgrade(UpgradeType /*upgradeType*/, int /*level*/) const { return nullptr; }
};

} // namespace tarnwick
