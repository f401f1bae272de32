#pragma once
#include "net/schema/UpgradeType.h"
#include <map>

namespace tarnwick
{

class UpgradeDescription;

/// The levels of the upgrades that somebody has.
using UpgradeLevels = std::map<UpgradeType, int>;

/// What lower folders ask of the upgrade manager. Ask through Neighbour<UpgradeDefinitions>(); while there is none, no
/// upgrade does anything.
class UpgradeDefinitions
{
public:
    virtual ~UpgradeDefinitions() = default;
    /// For exactly that level; or none.
    virtual UpgradeDescription* GetUpgrade(UpgradeType /*upgradeType*/, int /*level*/) const { return nullptr; }
    /// Of a new run.
    virtual UpgradeLevels CreateDefaultPlayerUpgrades() const { return {}; }
    /// For runs from before everybody had them.
    virtual void AddStartUpgradesIfMissing(UpgradeLevels&) const {}
    /// The station of the upgrade room is mending a robot.
    virtual bool IsRepairInProgress() const { return false; }
};

} // namespace tarnwick
