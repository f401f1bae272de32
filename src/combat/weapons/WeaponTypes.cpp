#include "combat/weapons/WeaponTypes.h"
#include "combat/AutomatedLaserManager.h"
#include "combat/weapons/ArrowCutArea.h"
#include "combat/weapons/BowString.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/MeleeImpactAreaReference.h"
#include "combat/weapons/MovingLaserImpactArea.h"
#include "combat/weapons/PushCharacterIfTouchingEnvironment.h"
#include "combat/weapons/SpearWeaponModel.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/SwordHitArea.h"
#include "combat/weapons/WeaponManager.h"

namespace tarnwick
{

void AddWeaponTypes(Types& types)
{
    types.Add<AutomatedLaserManager, WeaponModel, KickTriggerProbe, WeaponManager, BladeCutArea, SwordHitArea>();
    types.Add<ArrowCutArea, BowString, HammerImpactMeleeArea, NonMovingHammerMeleeArea, MovingLaserImpactArea,
              MeleeImpactAreaReference, SwordBlockArea, PushCharacterIfTouchingEnvironment, SpearWeaponModel>();
}

} // namespace tarnwick
