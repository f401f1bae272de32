#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class UpgradeDropRobotStation;

/// Lets upgrades fall into a match of last bot standing; there is one only then.
class BattleRoyaleUpgradeDropManager : public Singleton<BattleRoyaleUpgradeDropManager>
{
public:
    std::vector<UpgradeDropRobotStation*> GetAllUpgradeDrops() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
