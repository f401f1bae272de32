#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include "ui/upgrades/UpgradeUIIcon.h"

namespace tarnwick
{

struct LevelEditorChallengeData;

/// An upgrade as challenge authors see it. A click gives it to the player from the start, or takes it away again. A
/// repeatable upgrade is given once more with each click. A right click makes it unavailable.
class UpgradeConfigUIIcon : public UpgradeUIIcon
{
public:
    static void Describe(TypeOf<UpgradeConfigUIIcon>& type) { type.Base<UpgradeUIIcon>(); }

    // The upgrades of the challenge that is being edited.
    static std::vector<UpgradeTypeAndLevel>& GetAdditionalStartUpgrades();
    static std::vector<UpgradeTypeAndLevel>& RemovedFromStartUpgrades();
    static std::vector<UpgradeTypeAndLevel>& GetDisabledUpgrades();
    static bool IsInAdditionalStartUpgrades(const UpgradeDescription& upgradeDescription);
    /// Also true if an upgrade that it requires is disabled.
    static bool IsUpgradeDisabledForChallenge(const UpgradeDescription& upgradeDescription);

    bool GetAlreadyUnlocked(const std::string& playFabID) const override;
    bool GetCanUpgradeRightNow(const std::string&) const override { return true; }
    bool GetIsUnlocked(const std::string&) const override { return true; }
    bool GetIsDisabledForChallenge() const override { return IsUpgradeDisabledForChallenge(GetDescription()); }
    std::string GetUpgradeMaxRepetitions(const std::string& playFabID) const override;
    bool GetIsUpgradeLocked() const override { return false; }
    bool OnClickToUpgradeAbility(bool) override { return false; }

    void OnPointerClick(const PointerEvent& event) override;

private:
    /// True if every player starts with it, unless the challenge takes it away.
    bool isInStartUpgrades() const;
    bool isInRemoveFromStartUpgrades() const;
    bool isLowerLevelThanIncludedStartUpgrade() const;
    bool isHighestLevelInStartUpgrades() const;
    int getRepeatableUpgradeLevel() const;

    void editStartUpgrades();
    void clickRepeatableUpgrade();
    void toggleDisabled();
    void removeFromDisabledUpgrades();
    void removeFromAdditionalStartUpgrades();
    void removeFromAllSpecialLists();
    void save();
};

} // namespace tarnwick
