#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeManager.h"
#include <map>

namespace tarnwick
{

/// The upgrades of a robot: each kind at its level.
class UpgradeCollection : public Component
{
public:
    /// Once, when the robot is set up; until then it has none.
    virtual void InitializeUpgrades() = 0;

    bool HasUpgrade(UpgradeType upgradeType) const { return _upgradeLevels.contains(upgradeType); }
    /// 0 for those that it does not have.
    int GetUpgradeLevel(UpgradeType upgradeType) const
    {
        auto found = _upgradeLevels.find(upgradeType);
        return found == _upgradeLevels.end() ? 0 : found->second;
    }
    std::vector<UpgradeTypeAndLevel> GetUpgradeTypesAndLevels() const
    {
        std::vector<UpgradeTypeAndLevel> all;
        for (const auto& [type, level] : _upgradeLevels)
            all.push_back({type, level});
        return all;
    }
    /// Never lowers a level.
    void AddUpgradeIfMissing(UpgradeType upgradeType, int level)
    {
        int& stored = _upgradeLevels[upgradeType];
        stored = std::max(stored, level);
    }
    /// Its definition, if that is a T.
    template <class T>
    T* GetUpgrade(UpgradeType upgradeType) const
    {
        if (!HasUpgrade(upgradeType))
            return nullptr;
        return dynamic_cast<T*>(UpgradeManager::Instance()->GetUpgrade(upgradeType, GetUpgradeLevel(upgradeType)));
    }
    float GetUpgradedInt(UpgradeType upgradeType, float defaultValue) const
    {
        auto* definition = GetUpgrade<SingleValueUpgrade>(upgradeType);
        return definition ? static_cast<float>(definition->Value) : defaultValue;
    }
    float GetUpgradedFloat(UpgradeType upgradeType, float defaultValue) const
    {
        auto* definition = GetUpgrade<SingleValueFloatUpgrade>(upgradeType);
        return definition ? definition->Value : defaultValue;
    }
    std::vector<AbilityUpgrade*> GetAllAbilityUpgrades() const
    {
        std::vector<AbilityUpgrade*> all;
        for (const auto& entry : _upgradeLevels)
            if (auto* definition = GetUpgrade<AbilityUpgrade>(entry.first))
                all.push_back(definition);
        return all;
    }

protected:
    std::map<UpgradeType, int> _upgradeLevels;
};

/// Upgrades that stand in the robot's template.
class PreconfiguredUpgradeCollection : public UpgradeCollection
{
public:
    std::vector<UpgradeTypeAndLevel> Upgrades;

    static void Describe(TypeOf<PreconfiguredUpgradeCollection>& type)
    {
        type.Field("Upgrades", &PreconfiguredUpgradeCollection::Upgrades);
    }

    void InitializeUpgrades() override
    {
        _upgradeLevels.clear();
        for (const UpgradeTypeAndLevel& upgrade : Upgrades)
            _upgradeLevels[upgrade.UpgradeType] = upgrade.Level;
    }
};

} // namespace tarnwick
