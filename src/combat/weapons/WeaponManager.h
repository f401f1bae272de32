#pragma once
#include "combat/WeaponType.h"
#include "core/foundation/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct WeaponVariant;

/// Knows how robots move with each weapon, and how special variants of weapons look.
class WeaponManager : public Singleton<WeaponManager>
{
public:
    using Controller = std::shared_ptr<AnimatorController>;

    /// The default animator is for swords, and for all weapons without their own.
    Controller DefaultUpperBodyAnimator, HammerUpperBodyAnimator, SpearUpperBodyAnimator;
    Controller DualSwordHammerBodyAnimatior, DualSwordHammerBodyAnimatior_Crawling;
    /// For modes with greatswords, which swing more slowly.
    Controller Multiplayer_DefaultUpperBodyAnimator, Multiplayer_HammerUpperBodyAnimator,
        Multiplayer_SpearUpperBodyAnimator;
    Controller DefaultLegsAnimator;
    // Models that replace a weapon's own if it burns, stuns, or is used in a mode with longer swords.
    Ref<Object> GreatSwordModelTemplate, FireSwordModelTemplate, FireGreatSwordModelTemplate;
    Ref<Object> FireHammerModelTemplate, EMPHammerModelTemplate, FireSpearModelTemplate;
    /// Size and position of a greatsword's hit volume.
    float MultiplayerSwordScaleY = 1, MultiplayerSwordPosX = -0.587f, MultiplayerSwordScaleZ = 1;
    /// The colour on weapons that is replaced with the robot's favourite colour.
    Colour DefaultPatternColor;

    static void Describe(TypeOf<WeaponManager>& type);

    Controller GetDefaultUpperBodyAnimator() const;
    Controller GetHammerUpperBodyAnimator() const;
    Controller GetSpearUpperBodyAnimator() const;
    Controller GetDualSwordHammerUpperBodyAnimator(bool isCrawling) const;
    // null if the weapon keeps its own model.
    const Object* GetMultiplayerVariant(WeaponType weaponType) const;
    const Object* GetWeaponModelReplacementTemplate(WeaponType weaponType, const WeaponVariant& variant) const;
    /// True for controllers whose clips must all have a known length.
    bool IsCombatAnimationController(const AnimatorController* controller) const;
};

} // namespace tarnwick
