#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"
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
    type.Field("GreatSwordModelTemplate", &WeaponManager::GreatSwordModelTemplate);
    type.Field("FireSwordModelTemplate", &WeaponManager::FireSwordModelTemplate);
    type.Field("FireGreatSwordModelTemplate", &WeaponManager::FireGreatSwordModelTemplate);
    type.Field("FireHammerModelTemplate", &WeaponManager::FireHammerModelTemplate);
    type.Field("EMPHammerModelTemplate", &WeaponManager::EMPHammerModelTemplate);
    type.Field("FireSpearModelTemplate", &WeaponManager::FireSpearModelTemplate);
    type.Field("MultiplayerSwordScaleY", &WeaponManager::MultiplayerSwordScaleY);
    type.Field("MultiplayerSwordPosX", &WeaponManager::MultiplayerSwordPosX);
    type.Field("MultiplayerSwordScaleZ", &WeaponManager::MultiplayerSwordScaleZ);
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

const Object* WeaponManager::GetMultiplayerVariant(WeaponType weaponType) const
{
    return GetWeaponModelReplacementTemplate(weaponType, {.IsMultiplayer = true});
}

const Object* WeaponManager::GetWeaponModelReplacementTemplate(WeaponType weaponType,
                                                               const WeaponVariant& variant) const
{
    switch (weaponType)
    {
    case WeaponType::Spear:
        return variant.IsOnFire ? FireSpearModelTemplate.Get() : nullptr;
    case WeaponType::Hammer:
        return variant.IsOnFire ? FireHammerModelTemplate.Get()
               : variant.IsEMP  ? EMPHammerModelTemplate.Get()
                                : nullptr;
    case WeaponType::Sword:
        if (variant.IsMultiplayer)
            return variant.IsOnFire ? FireGreatSwordModelTemplate : GreatSwordModelTemplate;
        return variant.IsOnFire ? FireSwordModelTemplate.Get() : nullptr;
    default:
        return nullptr; // the others have no variants
    }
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
