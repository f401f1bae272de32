#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

/// The upgrades of a robot: each kind at its level. Until it is initialised it has none.
class UpgradeCollection : public Component
{
public:
    /// Once, when the robot is set up.
    virtual void InitializeUpgrades() = 0;

    bool HasUpgrade(UpgradeType upgradeType) const { return levels().contains(upgradeType); }
    /// 0 for those that it does not have.
    int GetUpgradeLevel(UpgradeType upgradeType) const;
    std::vector<UpgradeTypeAndLevel> GetUpgradeTypesAndLevels() const;
    /// Never lowers a level.
    void AddUpgradeIfMissing(UpgradeType upgradeType, int level);
    /// The definition for exactly its level, if that is a T.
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

/// Upgrades that stand in the robot's template.
class PreconfiguredUpgradeCollection : public UpgradeCollection
{
public:
    std::vector<UpgradeTypeAndLevel> Upgrades;

    static void Describe(TypeOf<PreconfiguredUpgradeCollection>& type);

    void InitializeUpgrades() override;
    bool CheckHasUpgradeBeforeInitialized(UpgradeType upgradeType) const;
};

/// The upgrades of the robot's player. For one who plays alone they are those of his run itself, so what he buys is
/// there at once; in a match they follow what the server says of him.
class PlayerUpgradeCollection : public UpgradeCollection
{
public:
    void InitializeUpgrades() override;
    /// These in place of the player's: those of an ally.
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

/// Upgrades that come together, from a drop in a match.
struct UpgradeTypeAndLevelList
{
    /// Its name, by which the commentators know it too.
    std::string Description;
    Ref<Object> IconTemplate;
    std::vector<UpgradeTypeAndLevel> Upgrades;
    /// Below 1 there is no limit.
    int MaxSpawnCount = -1;
    bool IsPowerUpgrade = false, IsFinalUpgrade = false;

    static void Describe(TypeOf<UpgradeTypeAndLevelList>& type);

    bool Contains(UpgradeType upgradeType) const;
    /// Throws when one of them has no definition.
    bool AreAllUpgradesCompatible(FirstPersonMover* character) const;
};

} // namespace tarnwick
