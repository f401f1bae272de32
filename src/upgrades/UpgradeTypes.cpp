#include "upgrades/UpgradeTypes.h"
#include "flow/CloneArea.h"
#include "ui/upgrades/CloneUI.h"
#include "ui/upgrades/CrosshairsUI.h"
#include "ui/upgrades/EnergyUI.h"
#include "ui/upgrades/UpgradeAvailableText.h"
#include "ui/upgrades/UpgradeConfigUIIcon.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "ui/upgrades/UpgradeUITooltip.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorOverride.h"
#include "upgrades/ArmorPiece.h"
#include "upgrades/EnergySource.h"
#include "upgrades/RepairIncinerator.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeRoomHider.h"
#include "upgrades/UpgradeStation.h"
#include "upgrades/abilities/ConstructionCube.h"
#include "upgrades/abilities/EnergyLaser.h"
#include "upgrades/abilities/EnergyLaserAbility.h"
#include "upgrades/abilities/FlameBreathAbility.h"
#include "upgrades/abilities/GiveArmorAbility.h"
#include "upgrades/abilities/ShootDownArrowsAbility.h"
#include "upgrades/abilities/SmashJumpAbility.h"
#include "upgrades/abilities/SummonAllyAbility.h"
#include "upgrades/abilities/VoxelVolumeConstructor.h"

namespace tarnwick
{

void AddUpgradeTypes(Types& types)
{
    types.Add<ArmorManager, ArmorOverride, ArmorPiece, EnergySource, PlayerUpgradeCollection,
              PreconfiguredUpgradeCollection, UpgradeManager>();
    types.Add<UpgradeDescription, AbilityUpgrade, AimTimeUpgrade, ArmorUpgrade, BlockProjectilesUpgrade,
              BlockSwordsUpgrade, CloneUpgrade, CoopCloneUpgrade, DashUpgrade, EMPUpgrade, EnergyLaserUpgrade,
              FireResistanceUpgrade, FireUpgrade, FlameBreathUpgrade, GiveArmorUpgrade, GrenadeUpgrade, JetpackUpgrade,
              JumpDashUpgrade, PowerKickUpgrade, RaptorMountUpgrade, RepairUpgrade, ShieldSizeUpgrade,
              ShootDownArrowsUpgrade, SingleValueFloatUpgrade, SingleValueUpgrade, SizeUpgrade, SummonAllyUpgrade,
              UnbalanceOpponentUpgrade>();
    types.Add<ConstructionCube, EnergyLaser, EnergyLaserAbility, FlameBreathAbility, GiveArmorAbility,
              ShootDownArrowsAbility, ShootDownArrowsLaserBeam, SmashJumpAbility, SummonAllyAbility,
              VoxelVolumeConstructor>();
    types.Add<CloneArea, CloneUpgradeRoomController, RepairIncinerator, UpgradeRobotAnimator, UpgradeRoomHider,
              UpgradeStation>();
    types.Add<CloneUI, CloneUIIcon, CrosshairSizeOverride, CrosshairsUI, EnergyUI, UpgradeAvailableText, UpgradeUI,
              UpgradeUIIcon, UpgradeConfigUIIcon, UpgradeUITooltip>();
}

} // namespace tarnwick
