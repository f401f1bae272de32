#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include <map>

namespace tarnwick
{

/// The upgrades that somebody has, with their levels.
using UpgradeLevels = std::map<UpgradeType, int>;

/// 0 if the upgrade is missing.
inline int LevelIn(const UpgradeLevels& levels, UpgradeType upgradeType)
{
    const auto found = levels.find(upgradeType);
    return found == levels.end() ? 0 : found->second;
}

inline std::vector<UpgradeTypeAndLevel> AsList(const UpgradeLevels& levels)
{
    std::vector<UpgradeTypeAndLevel> all;
    for (const auto& [upgradeType, level] : levels)
        all.push_back({upgradeType, level});
    return all;
}

} // namespace tarnwick
