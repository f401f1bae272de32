#pragma once
#include "engine/world/RefValue.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"

namespace tarnwick
{

class AbilityUpgrade;
class MechLegsAnimator;
class WorldAudioSource;
struct AudioClipDefinition;

/// An active skill of a robot, created on a child object from the upgrade that grants it. A robot can have several
/// abilities. Only the currently selected one can be in use.
class Ability : public Component
{
public:
    /// If set, the peer that controls the robot also follows the server. Needed if only the server knows when the
    /// ability ends. An energy laser would then also wait for the server before it starts.
    bool RequireServerToActivate = false;

    static void Describe(TypeOf<Ability>& type);

    /// Overridden by abilities that read values from their upgrade.
    virtual void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner);
    /// Must be overridden by every ability; this one throws.
    virtual void TryActivateAbility(int serverFrame);
    virtual void OnStartedUsingAbility(int /*serverFrame*/) {}
    virtual void OnStoppedUsingAbility() {}
    virtual void OnOwnerKicked() {}
    virtual void OnJumpedOnJumpPad() {}
    virtual void SetCharacterBeingSummoned(FirstPersonMover&) {}
    /// Used by the energy laser.
    virtual bool IsBeingFiredAfterWarmup() const { return false; }
    /// Called for each command while the ability is in use.
    virtual void ExecuteCommand(const FPMoveCommand&) {}

    /// The only way to start and stop an ability.
    void SetIsUsingAbility(bool value, int serverFrame);
    /// True if this peer may start the ability without waiting for another one.
    bool IsAuthorizedToStartAbility() const;
    bool IsUsingAbility() const;
    UpgradeType GetUpgradeType() const;
    const AbilityUpgrade& GetDefinition() const { return *_abilityUpgradeDescription; }

protected:
    /// A robot cannot use abilities while it rides or lies on the floor.
    bool isOwnerFree() const;
    /// False if the owner has less energy than this, in which case the player is notified. Always true for a robot
    /// without an EnergySource.
    bool canPay(float energy) const;
    void pay(float energy) const;
    /// For abilities that end by themselves.
    void stop();
    /// The sound fades out when the ability ends.
    void playWhileInUse(const AudioClipDefinition& sound, Object& at);

    Ref<FirstPersonMover> _owner;
    Ref<const AbilityUpgrade> _abilityUpgradeDescription;

private:
    void endSound();

    bool _isUsingAbility = false;
    Ref<WorldAudioSource> _sound;
};

/// Grants an ability.
class AbilityUpgrade : public UpgradeDescription
{
public:
    Ref<Ability> AbilityTemplate;
    /// What its key does, as a localisation id.
    std::string KeyHint;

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

/// A robot that fires the laser turns slowly.
class EnergyLaserUpgrade : public AbilityUpgrade
{
public:
    Ref<MechLegsAnimator> FleetOverseerLegsTemplate;
    float LaserXRotationSpeedMultiplier = 1;
    /// Degrees per second; 0 means no limit.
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
