#pragma once
#include "engine/world/RefValue.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

class AbilityUpgrade;
class MechLegsAnimator;

/// An active skill of a robot, made below it from the upgrade that grants it. At most one of a robot's abilities is the
/// current one; only that can be in use.
class Ability : public Component
{
public:
    /// Its user does not begin by himself: he waits for the server.
    bool RequireServerToActivate = false;

    static void Describe(TypeOf<Ability>& type);

    /// Abilities that read values of their upgrade override it.
    virtual void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner);
    /// Every ability overrides it; this one throws.
    virtual void TryActivateAbility(int serverFrame);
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
    void SetIsUsingAbility(bool value, int serverFrame);
    /// This peer need not wait for another to start it.
    bool IsAuthorizedToStartAbility() const;
    bool IsUsingAbility() const;
    UpgradeType GetUpgradeType() const;
    const AbilityUpgrade& GetDefinition() const { return *_abilityUpgradeDescription; }

protected:
    /// While it rides or lies on the floor a robot uses none.
    bool isOwnerFree() const;
    /// False when its owner has less energy than that; the player is told. What has no energy pays nothing.
    bool canPay(float energy) const;
    void pay(float energy) const;
    /// For those that end by themselves.
    void stop();

    Ref<FirstPersonMover> _owner;
    Ref<const AbilityUpgrade> _abilityUpgradeDescription;

private:
    bool _isUsingAbility = false;
};

/// Grants an ability.
class AbilityUpgrade : public UpgradeDescription
{
public:
    Ref<Ability> AbilityTemplate;

    static void Describe(TypeOf<AbilityUpgrade>& type);
};

class FlameBreathUpgrade : public AbilityUpgrade
{
public:
    float ParticlesPerSecond = 0;
    float ConeAngleOffset = 0;
    float EnergyDrainPerSecond = 0, MinEnergy = 0;

    static void Describe(TypeOf<FlameBreathUpgrade>& type);
};

class GiveArmorUpgrade : public AbilityUpgrade
{
public:
    float EnergyCost = 0;

    static void Describe(TypeOf<GiveArmorUpgrade>& type);
};

class ShootDownArrowsUpgrade : public AbilityUpgrade
{
};

/// A robot that fires it turns slowly.
class EnergyLaserUpgrade : public AbilityUpgrade
{
public:
    Ref<MechLegsAnimator> FleetOverseerLegsTemplate;
    float LaserXRotationSpeedMultiplier = 1;
    /// Degrees a second; 0 for any.
    float MaxRotationSpeed = 0;
    float EnergyCost = 0;

    static void Describe(TypeOf<EnergyLaserUpgrade>& type);
};

class SummonAllyUpgrade : public AbilityUpgrade
{
public:
    float EnergyCost = 0;
    int MaxEnemies = 0;

    static void Describe(TypeOf<SummonAllyUpgrade>& type);
};

} // namespace tarnwick
