#pragma once
#include "engine/world/RefValue.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

/// An active skill of a robot, made below it from the upgrade that grants it. At most one of a robot's abilities is the
/// current one; only that can be in use.
class Ability : public Component
{
public:
    /// Its user does not begin by himself: he waits for the server.
    bool RequireServerToActivate = false;

    static void Describe(TypeOf<Ability>& type)
    {
        type.Field("RequireServerToActivate", &Ability::RequireServerToActivate);
    }

    /// Abilities that read values of their upgrade override it.
    virtual void Initialize(const UpgradeDescription& abilityUpgrade, FirstPersonMover& owner)
    {
        _upgradeType = abilityUpgrade.UpgradeType;
        _owner = owner;
    }
    virtual void TryActivateAbility(int /*serverFrame*/) {}
    virtual void OnStartedUsingAbility(int /*serverFrame*/) {}
    virtual void OnStoppedUsingAbility() {}
    virtual void OnOwnerKicked() {}
    virtual void OnJumpedOnJumpPad() {}
    virtual void SetCharacterBeingSummoned(FirstPersonMover&) {}
    /// Of the energy laser.
    virtual bool IsBeingFiredAfterWarmup() const { return false; }
    /// In each command, while it is in use.
    virtual void ExecuteCommand(const FPMoveCommand&) {}

    /// The only way in which it starts and stops.
    void SetIsUsingAbility(bool value, int serverFrame)
    {
        if (value && !_isUsingAbility)
            OnStartedUsingAbility(serverFrame);
        else if (!value && _isUsingAbility)
            OnStoppedUsingAbility();
        _isUsingAbility = value;
        if (_owner && _owner->IsOwner() && _owner->IsAttachedAndAlive())
            _owner->GetState()->IsUsingCurrentAbility = value;
    }
    bool IsUsingAbility() const { return _isUsingAbility && _owner && _owner->CurrentAbilityIs(_upgradeType); }
    UpgradeType GetUpgradeType() const { return _upgradeType; }

protected:
    Ref<FirstPersonMover> _owner;

private:
    UpgradeType _upgradeType = UpgradeType::None;
    bool _isUsingAbility = false;
};

/// Grants an ability.
class AbilityUpgrade : public UpgradeDescription
{
public:
    Ref<Ability> AbilityTemplate;

    static void Describe(TypeOf<AbilityUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("AbilityTemplate", &AbilityUpgrade::AbilityTemplate);
    }
};

/// A robot that fires it turns slowly.
class EnergyLaserUpgrade : public AbilityUpgrade
{
public:
    float LaserXRotationSpeedMultiplier = 1;
    /// Degrees a second; 0 for any.
    float MaxRotationSpeed = 0;

    static void Describe(TypeOf<EnergyLaserUpgrade>& type)
    {
        type.Base<AbilityUpgrade>();
        type.Field("LaserXRotationSpeedMultiplier", &EnergyLaserUpgrade::LaserXRotationSpeedMultiplier);
        type.Field("MaxRotationSpeed", &EnergyLaserUpgrade::MaxRotationSpeed);
    }
};

} // namespace tarnwick
