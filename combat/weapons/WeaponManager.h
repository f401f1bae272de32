#pragma once
#include "combat/WeaponType.h"
#include "core/foundation/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct WeaponVariant;

/// Knows how robots move with each weapon.
class WeaponManager : public Singleton<WeaponManager>
{
public:
    using Controller = std::shared_ptr<AnimatorController>;

    /// With the sword, and with all that has none of its own.
    Controller DefaultUpperBodyAnimator, HammerUpperBodyAnimator, SpearUpperBodyAnimator;
    Controller DualSwordHammerBodyAnimatior, DualSwordHammerBodyAnimatior_Crawling;
    /// For greatswords, which take longer.
    Controller Multiplayer_DefaultUpperBodyAnimator, Multiplayer_HammerUpperBodyAnimator,
        Multiplayer_SpearUpperBodyAnimator;
    Controller DefaultLegsAnimator;
    // What weapons look like that burn, stun, or belong to a mode with longer swords.
    Ref<Object> GreatSwordModelTemplate, FireSwordModelTemplate, FireGreatSwordModelTemplate;
    Ref<Object> FireHammerModelTemplate, EMPHammerModelTemplate, FireSpearModelTemplate;
    /// Of the volume by which a greatsword hits.
    float MultiplayerSwordScaleY = 1, MultiplayerSwordPosX = -0.587f, MultiplayerSwordScaleZ = 1;
    /// On weapons, where a robot has its favourite colour.
    Colour DefaultPatternColor;

    static void Describe(TypeOf<WeaponManager>& type);

    Controller GetDefaultUpperBodyAnimator() const;
    Controller GetHammerUpperBodyAnimator() const;
    Controller GetSpearUpperBodyAnimator() const;
    Controller GetDualSwordHammerUpperBodyAnimator(bool isCrawling) const;
    // None where the weapon keeps its own look.
    const Object* GetMultiplayerVariant(WeaponType weaponType) const;
    const Object* GetWeaponModelReplacementTemplate(WeaponType weaponType, const WeaponVariant& variant) const;
    /// One of those whose clips must all have a known length.
    bool IsCombatAnimationController(const AnimatorController* controller) const;
};

} // namespace tarnwick
