#include "combat/weapons/WeaponManager.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

void WeaponManager::Describe(TypeOf<WeaponManager>& type)
{
    type.Field("DefaultUpperBodyAnimator", &WeaponManager::DefaultUpperBodyAnimator);
    type.Field("HammerUpperBodyAnimator", &WeaponManager::HammerUpperBodyAnimator);
    type.Field("SpearUpperBodyAnimator", &WeaponManager::SpearUpperBodyAnimator);
    type.Field("DualSwordHammerBodyAnimatior", &WeaponManager::DualSwordHammerBodyAnimatior);
    type.Field("DualSwordHammerBodyAnimatior_Crawling", &WeaponManager::DualSwordHammerBodyAnimatior_Crawling);
    type.Field("Multiplayer_DefaultUpperBodyAnimator", &WeaponManager::Multiplayer_DefaultUpperBodyAnimator);
    type.Field("Multiplayer_HammerUpperBodyAnimator", &WeaponManager::Multiplayer_HammerUpperBodyAnimator);
    type.Field("Multiplayer_SpearUpperBodyAnimator", &WeaponManager::Multiplayer_SpearUpperBodyAnimator);
    type.Field("DefaultLegsAnimator", &WeaponManager::DefaultLegsAnimator);
    type.Field("DefaultPatternColor", &WeaponManager::DefaultPatternColor);
}

WeaponManager::Controller WeaponManager::GetDefaultUpperBodyAnimator() const
{
    return GameModeManager::UsesMultiplayerSpeedMultiplier() ? Multiplayer_DefaultUpperBodyAnimator
                                                             : DefaultUpperBodyAnimator;
}

WeaponManager::Controller WeaponManager::GetHammerUpperBodyAnimator() const
{
    return GameModeManager::UsesMultiplayerSpeedMultiplier() ? Multiplayer_HammerUpperBodyAnimator
                                                             : HammerUpperBodyAnimator;
}

WeaponManager::Controller WeaponManager::GetSpearUpperBodyAnimator() const
{
    return GameModeManager::UsesMultiplayerSpeedMultiplier() ? Multiplayer_SpearUpperBodyAnimator
                                                             : SpearUpperBodyAnimator;
}

WeaponManager::Controller WeaponManager::GetDualSwordHammerUpperBodyAnimator(bool isCrawling) const
{
    return isCrawling ? DualSwordHammerBodyAnimatior_Crawling : DualSwordHammerBodyAnimatior;
}

bool WeaponManager::IsCombatAnimationController(const AnimatorController* controller) const
{
    for (const Controller& one : {DefaultUpperBodyAnimator, HammerUpperBodyAnimator, SpearUpperBodyAnimator,
                                  Multiplayer_DefaultUpperBodyAnimator, Multiplayer_HammerUpperBodyAnimator,
                                  Multiplayer_SpearUpperBodyAnimator, DefaultLegsAnimator})
        if (controller && one.get() == controller)
            return true;
    return false;
}

} // namespace tarnwick
