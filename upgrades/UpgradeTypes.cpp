/*
 * Adds five upgrade types to the caller's Types in a single call; a type missing from that list
 * isn't added here.
 */
#include "upgrades/UpgradeTypes.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorOverride.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void AddUpgradeTypes(Types& types)
{
    types.Add<ArmorManager, ArmorOverride, EnergySource, PreconfiguredUpgradeCollection, UpgradeManager>();
}

} // namespace tarnwick
