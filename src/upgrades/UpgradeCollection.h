#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

/// The upgrades of a robot, with their levels. Empty until initialised.
class UpgradeCollection : public Component
{
public:
    /// Called once, when the robot is set up.
    virtual void InitializeUpgrades() = 0;

    bool HasUpgrade(UpgradeType upgradeType) const { return levels().contains(upgradeType); }
    /// 0 if the robot does not have the upgrade.
    int GetUpgradeLevel(UpgradeType upgradeType) const;
    std::vector<UpgradeTypeAndLevel> GetUpgradeTypesAndLevels() const;
    /// Never lowers a level.
    void AddUpgradeIfMissing(UpgradeType upgradeType, int level);
    /// The definition for the current level. Null if it is not a T.
    template <class T>
    T* GetUpgrade(UpgradeType upgradeType) const
    {
        return dynamic_cast<T*>(definitionOf(upgradeType));
    }
    float GetUpgradedInt(UpgradeType upgradeType, float defaultValue) const;
    float GetUpgradedFloat(UpgradeType upgradeType, float defaultValue) const;
    std::vector<AbilityUpgrade*> GetAllAbilityUpgrades() const;

protected:
    virtual const UpgradeLevels& levels() const { return _upgradeLevels; }
    virtual void setLevel(UpgradeType upgradeType, int level) { _upgradeLevels[upgradeType] = level; }

    UpgradeLevels _upgradeLevels;

private:
    UpgradeDescription* definitionOf(UpgradeType upgradeType) const;
};

/// Upgrades that are defined in the robot's template.
class PreconfiguredUpgradeCollection : public UpgradeCollection
{
public:
    std::vector<UpgradeTypeAndLevel> Upgrades;

    static void Describe(TypeOf<PreconfiguredUpgradeCollection>& type);

    void InitializeUpgrades() override;
    bool CheckHasUpgradeBeforeInitialized(UpgradeType upgradeType) const;
};

/// The upgrades of the robot's player. In single player these are the upgrades stored in the run, so purchases apply
/// immediately. In a match, they follow the data from the server.
class PlayerUpgradeCollection : public UpgradeCollection
{
public:
    void InitializeUpgrades() override;
    /// Uses these upgrades instead of the player's. For allies.
    void SetUpgradeCollectionOverride(const UpgradeLevels& overrideCollection);

private:
    enum class Source
    {
        None,
        Run,
        Own
    };

    const UpgradeLevels& levels() const override;
    void setLevel(UpgradeType upgradeType, int level) override;
    void onMultiplayerUpgradesUpdated();

    Source _source = Source::None;
};

/// A set of upgrades in a drop in a match.
struct UpgradeTypeAndLevelList
{
    /// Its name, which the commentators also use.
    std::string Description;
    Ref<Object> IconTemplate;
    std::vector<UpgradeTypeAndLevel> Upgrades;
    /// No limit if less than 1.
    int MaxSpawnCount = -1;
    bool IsPowerUpgrade = false, IsFinalUpgrade = false;

    static void Describe(TypeOf<UpgradeTypeAndLevelList>& type);

    bool Contains(UpgradeType upgradeType) const;
    /// Throws if one of them has no definition.
    bool AreAllUpgradesCompatible(FirstPersonMover* character) const;
};

} // namespace tarnwick
