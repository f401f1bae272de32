#pragma once
#include "engine/world/Routine.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class Ability;

/// Its active skills, of which one is at hand.
class Abilities : public Faculty
{
public:
    using Faculty::Faculty;

    /// Makes those that its upgrades grant and it lacks.
    void Refresh();
    void Execute(const CommandStep& step);
    void StopUsing();

    /// In the order of their upgrades.
    const std::vector<Ref<Ability>>& All() const { return _abilities; }
    /// May be none.
    Ability* Current() const { return _currentAbility; }
    bool Has(UpgradeType upgradeType) const;
    bool CurrentIs(UpgradeType upgradeType) const;
    bool IsUsing(UpgradeType upgradeType) const;
    bool IsUsingAny() const;
    bool IsUsingSpecialAttack() const;

    void SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter);
    /// Tells the robot that summons this one.
    void RefreshBeingSummonedByLink();

    void Listen(FirstPersonMoverState& state) override;

private:
    void selectNextAbility();
    Routine followAbilityAtEndOfFrame();
    void onCurrentAbilityIndexChanged();
    void onUsingCurrentAbilityChanged();

    std::vector<Ref<Ability>> _abilities;
    Ref<Ability> _currentAbility;
};

} // namespace tarnwick
