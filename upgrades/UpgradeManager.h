#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeLevels.h"

namespace tarnwick
{

class UpgradeStation;

/// Knows what every upgrade does at each of its levels, and sells them.
class UpgradeManager : public Singleton<UpgradeManager>
{
public:
    std::vector<Ref<UpgradeDescription>> UpgradeDescriptions;
    /// None in a scene without an upgrade room.
    Ref<tarnwick::UpgradeStation> UpgradeStation;

    /// For exactly that level; or none.
    UpgradeDescription* GetUpgrade(UpgradeType upgradeType, int level) const
    {
        for (UpgradeDescription* one : UpgradeDescriptions)
            if (one && one->UpgradeType == upgradeType && one->Level == level)
                return one;
        return nullptr;
    }
    /// Of a new run.
    virtual UpgradeLevels CreateDefaultPlayerUpgrades() const
    {
        NotYet();
        return {};
    }
    /// For runs from before everybody had them.
    virtual void AddStartUpgradesIfMissing(UpgradeLevels&) const { NotYet(); }
};

} // namespace tarnwick
