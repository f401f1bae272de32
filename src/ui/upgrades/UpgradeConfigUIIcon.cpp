#include "ui/upgrades/UpgradeConfigUIIcon.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/challenges/LevelEditorChallengeData.h"
#include "ui/GameUIRoot.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
using Upgrades = std::vector<UpgradeTypeAndLevel>;

ChallengeConfigUI& editor() { return *GameUIRoot::Instance()->LevelEditorUI->ChallengeConfigUI; }
LevelEditorChallengeData& edited() { return *editor().GetCurrentlyEditedChallenge(); }

bool holds(const Upgrades& upgrades, const UpgradeDescription& wanted)
{
    return std::ranges::any_of(upgrades, [&](const auto& one) { return UpgradeManager::UpgradesMatch(one, wanted); });
}

Upgrades::const_iterator findType(const Upgrades& upgrades, UpgradeType type)
{
    return std::ranges::find(upgrades, type, &UpgradeTypeAndLevel::UpgradeType);
}

void eraseType(Upgrades& upgrades, UpgradeType type)
{
    std::erase_if(upgrades, [type](const auto& one) { return one.UpgradeType == type; });
}
} // namespace

Upgrades& UpgradeConfigUIIcon::GetAdditionalStartUpgrades() { return edited().AdditionalStartUpgrades; }
Upgrades& UpgradeConfigUIIcon::RemovedFromStartUpgrades() { return edited().RemovedFromStartUpgrades; }
Upgrades& UpgradeConfigUIIcon::GetDisabledUpgrades() { return edited().DisabledUpgrades; }

// --- What the challenge says about it ---

bool UpgradeConfigUIIcon::IsInAdditionalStartUpgrades(const UpgradeDescription& upgradeDescription)
{
    return holds(GetAdditionalStartUpgrades(), upgradeDescription);
}

bool UpgradeConfigUIIcon::IsUpgradeDisabledForChallenge(const UpgradeDescription& upgradeDescription)
{
    const auto isDisabled = [](const UpgradeDescription* needed)
    { return needed && IsUpgradeDisabledForChallenge(*needed); };
    return holds(GetDisabledUpgrades(), upgradeDescription) || isDisabled(upgradeDescription.Requirement) ||
           isDisabled(upgradeDescription.Requirement2);
}

bool UpgradeConfigUIIcon::isInStartUpgrades() const
{
    // A higher level than every player starts with still has to be given.
    const Upgrades& all = UpgradeManager::Instance()->PlayerStartUpgrades;
    const auto found = findType(all, GetDescription().UpgradeType);
    return found != all.end() && found->Level >= GetDescription().Level;
}

bool UpgradeConfigUIIcon::isInRemoveFromStartUpgrades() const
{
    return findType(RemovedFromStartUpgrades(), GetDescription().UpgradeType) != RemovedFromStartUpgrades().end();
}

bool UpgradeConfigUIIcon::isLowerLevelThanIncludedStartUpgrade() const
{
    return std::ranges::any_of(
        GetAdditionalStartUpgrades(), [this](const UpgradeTypeAndLevel& one)
        { return one.UpgradeType == GetDescription().UpgradeType && one.Level > GetDescription().Level; });
}

bool UpgradeConfigUIIcon::GetAlreadyUnlocked(const std::string& /*playFabID*/) const
{
    return IsInAdditionalStartUpgrades(GetDescription()) || (isInStartUpgrades() && !isInRemoveFromStartUpgrades()) ||
           isLowerLevelThanIncludedStartUpgrade();
}

bool UpgradeConfigUIIcon::isHighestLevelInStartUpgrades() const
{
    return GetAlreadyUnlocked({}) && !isLowerLevelThanIncludedStartUpgrade();
}

int UpgradeConfigUIIcon::getRepeatableUpgradeLevel() const
{
    const auto found = findType(GetAdditionalStartUpgrades(), GetDescription().UpgradeType);
    return found == GetAdditionalStartUpgrades().end() ? 0 : found->Level;
}

std::string UpgradeConfigUIIcon::GetUpgradeMaxRepetitions(const std::string& /*playFabID*/) const
{
    return std::to_string(getRepeatableUpgradeLevel()) + "/" + std::to_string(GetDescription().GetMaxRepetitions());
}

// --- Changing it ---

void UpgradeConfigUIIcon::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0)
        editStartUpgrades();
    else if (event.Button == 1)
        toggleDisabled();
    showClicked();
}

void UpgradeConfigUIIcon::editStartUpgrades()
{
    const UpgradeDescription& upgrade = GetDescription();
    const UpgradeTypeAndLevel own{upgrade.UpgradeType, upgrade.Level};
    const bool isHighest = isHighestLevelInStartUpgrades();
    removeFromDisabledUpgrades();
    if (upgrade.IsRepeatable)
        clickRepeatableUpgrade();
    else
    {
        eraseType(GetAdditionalStartUpgrades(), upgrade.UpgradeType);
        if (!isHighest)
            GetAdditionalStartUpgrades().push_back(own);
    }
    if (isHighest && isInStartUpgrades() && !isInRemoveFromStartUpgrades())
        RemovedFromStartUpgrades().push_back(own);
    save();
}

void UpgradeConfigUIIcon::clickRepeatableUpgrade()
{
    const UpgradeDescription& upgrade = GetDescription();
    const int count = getRepeatableUpgradeLevel();
    eraseType(GetAdditionalStartUpgrades(), upgrade.UpgradeType);
    if (count < upgrade.GetMaxRepetitions() || (count == 0 && upgrade.ConsumableSelectableForChallenge))
        GetAdditionalStartUpgrades().push_back({upgrade.UpgradeType, count + 1});
}

void UpgradeConfigUIIcon::toggleDisabled()
{
    const UpgradeDescription& upgrade = GetDescription();
    const bool wasDisabled = GetIsDisabledForChallenge();
    removeFromAllSpecialLists();
    if (!wasDisabled)
        GetDisabledUpgrades().push_back({upgrade.UpgradeType, upgrade.Level});
    save();
}

void UpgradeConfigUIIcon::removeFromDisabledUpgrades()
{
    eraseType(GetDisabledUpgrades(), GetDescription().UpgradeType);
}

void UpgradeConfigUIIcon::removeFromAdditionalStartUpgrades()
{
    std::erase_if(GetAdditionalStartUpgrades(),
                  [this](const auto& one) { return UpgradeManager::UpgradesMatch(one, GetDescription()); });
}

void UpgradeConfigUIIcon::removeFromAllSpecialLists()
{
    removeFromDisabledUpgrades();
    removeFromAdditionalStartUpgrades();
}

void UpgradeConfigUIIcon::save()
{
    editor().BumpSavedVersionNumber();
    editor().SaveChallengeData();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::UpgradeCompleted, &GetDescription());
}

} // namespace tarnwick
