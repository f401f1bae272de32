#pragma once
#include "net/schema/UpgradeTypeAndLevel.h"
#include "ui/upgrades/UpgradeUIIcon.h"

namespace tarnwick
{

struct LevelEditorChallengeData;

/// An upgrade as the author of a challenge sees it. A click gives it to the player from the start, or takes it away;
/// one that can be repeated is given once more with each click. The right button says that it cannot be bought.
class UpgradeConfigUIIcon : public UpgradeUIIcon
{
public:
    static void Describe(TypeOf<UpgradeConfigUIIcon>& type) { type.Base<UpgradeUIIcon>(); }

    // Of the challenge that is being edited.
    static std::vector<UpgradeTypeAndLevel>& GetAdditionalStartUpgrades();
    static std::vector<UpgradeTypeAndLevel>& RemovedFromStartUpgrades();
    static std::vector<UpgradeTypeAndLevel>& GetDisabledUpgrades();
    static bool IsInAdditionalStartUpgrades(const UpgradeDescription& upgradeDescription);
    /// Also by one that it needs.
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
    /// Everybody has it, as far as the challenge does not take it away.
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
