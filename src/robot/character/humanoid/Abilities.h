#pragma once
#include "engine/world/Routine.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class Ability;

/// The robot's active abilities. One of them is selected.
class Abilities : public Faculty
{
public:
    using Faculty::Faculty;

    /// Creates the abilities that its upgrades grant and that it does not have yet.
    void Refresh();
    void Execute(const CommandStep& step);
    void StopUsing();

    /// Sorted by the type of their upgrades, which is the same order on every peer.
    const std::vector<Ref<Ability>>& All() const { return _abilities; }
    /// Can be null.
    Ability* Current() const { return _currentAbility; }
    bool Has(UpgradeType upgradeType) const;
    bool CurrentIs(UpgradeType upgradeType) const;
    bool IsUsing(UpgradeType upgradeType) const;
    bool IsUsingAny() const;
    bool IsUsingSpecialAttack() const;

    void SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter);
    /// Notifies the robot that is summoning this one.
    void RefreshBeingSummonedByLink();
    /// On a client, its allies may have arrived before it.
    void RecognizeAllies() const;

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override;

private:
    void selectNextAbility();
    Routine followAbilityAtEndOfFrame();
    void onCurrentAbilityIndexChanged();
    void selectReplicated();
    void onUsingCurrentAbilityChanged();

    std::vector<Ref<Ability>> _abilities;
    Ref<Ability> _currentAbility;
    double _timeOfIndexChange = 0;
};

} // namespace tarnwick
