#pragma once
#include "net/schema/UpgradeType.h"
#include <map>

namespace tarnwick
{

/// The levels of the upgrades that somebody has.
using UpgradeLevels = std::map<UpgradeType, int>;

} // namespace tarnwick
