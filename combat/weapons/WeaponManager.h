#pragma once
#include "core/foundation/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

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
    /// On weapons, where a robot has its favourite colour.
    Colour DefaultPatternColor;

    static void Describe(TypeOf<WeaponManager>& type);

    Controller GetDefaultUpperBodyAnimator() const;
    Controller GetHammerUpperBodyAnimator() const;
    Controller GetSpearUpperBodyAnimator() const;
    Controller GetDualSwordHammerUpperBodyAnimator(bool isCrawling) const;
    /// One of those whose clips must all have a known length.
    bool IsCombatAnimationController(const AnimatorController* controller) const;
};

} // namespace tarnwick
