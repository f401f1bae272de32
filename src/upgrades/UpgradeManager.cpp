#include "upgrades/UpgradeManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/MultiplayerLoginManager.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
std::string orLocalPlayer(const std::string& playFabID)
{
    return playFabID.empty() ? MultiplayerLoginManager::Instance()->GetLocalPlayFabID() : playFabID;
}

bool mayBeLockedByStory(const UpgradeDescription& upgrade)
{
    return !GameModeManager::UsesMultiplayerUpgrades() && upgrade.RequiredMetagameProgress != MetagameProgress::P0_None;
}
} // namespace

void UpgradeManager::Describe(TypeOf<UpgradeManager>& type)
{
    type.Field("SkillPointsPerLevel", &UpgradeManager::SkillPointsPerLevel).AtLeast(0);
    type.Field("UpgradeDescriptions", &UpgradeManager::UpgradeDescriptions);
    type.Field("PlayerStartUpgrades", &UpgradeManager::PlayerStartUpgrades);
    type.Field("CloseUIDelay", &UpgradeManager::CloseUIDelay);
    type.Field("CloseUIDelayIfRandomSelection", &UpgradeManager::CloseUIDelayIfRandomSelection);
    type.Field("CloseUIDelayIfRandomSelectionCoop", &UpgradeManager::CloseUIDelayIfRandomSelectionCoop);
    type.Field("UpgradeStation", &UpgradeManager::UpgradeStation);
    type.Field("CoopUpgradeStations", &UpgradeManager::CoopUpgradeStations);
    type.Field("Chapter3SkillPoints", &UpgradeManager::Chapter3SkillPoints);
}

void UpgradeManager::OnCreated()
{
    Singleton::OnCreated();
    for (UpgradeDescription* definition : Self().AllBelow<UpgradeDescription>(Look::Everywhere))
        if (std::ranges::count(UpgradeDescriptions, definition, &Ref<UpgradeDescription>::Get) == 0)
            UpgradeDescriptions.emplace_back(definition);
}

void UpgradeManager::Initialize()
{
    for (const UpgradeDescription* definition : UpgradeDescriptions)
    {
        if (dynamic_cast<const AbilityUpgrade*>(definition))
            _abilityUpgradeTypes.insert(definition->UpgradeType);
        size_t steps = 0;
        for (const UpgradeDescription* before = definition; before; before = before->Requirement)
            if (++steps > UpgradeDescriptions.size())
            {
                TheLog().Error("The requirements of the upgrade " + definition->Name() + " are circular");
                break;
            }
    }
    RefreshUpgradeStationsVisibility();
    _upgradesWaitingOnServerConfirmation.clear();
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::MultiplayerUpgradesUpdated, this,
                            &UpgradeManager::onMultiplayerUpgradesUpdated);
    events.AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateAdded, this,
                            &UpgradeManager::onMultiplayerPlayerInfoStateAdded);
}

// --- Definitions ---

UpgradeDescription* UpgradeManager::GetUpgrade(UpgradeType upgradeType, int level) const
{
    for (UpgradeDescription* one : UpgradeDescriptions)
        if (one && one->UpgradeType == upgradeType && one->Level == level)
            return one;
    return nullptr;
}

bool UpgradeManager::UpgradesMatch(const UpgradeTypeAndLevel& upgradeTypeAndLevel,
                                   const UpgradeDescription& upgradeDescription)
{
    return upgradeTypeAndLevel.UpgradeType == upgradeDescription.UpgradeType &&
           (upgradeTypeAndLevel.Level == upgradeDescription.Level || upgradeDescription.IsRepeatable);
}

std::vector<UpgradeDescription*> UpgradeManager::GetVisibleUpgradesWithRequirement(const UpgradeDescription* req) const
{
    std::vector<UpgradeDescription*> found;
    for (UpgradeDescription* one : UpgradeDescriptions)
        if (one && one->Requirement.Get() == req && one->IsUpgradeCurrentlyVisible())
            found.push_back(one);
    std::ranges::stable_sort(found, [](const UpgradeDescription* a, const UpgradeDescription* b)
                             { return UpgradeDescription::CompareSortOrder(*a, *b) < 0; });
    return found;
}

UpgradeDescription* UpgradeManager::GetUpgradeUnlockedByChallenge(const std::string& challengeID) const
{
    for (UpgradeDescription* one : UpgradeDescriptions)
        if (one && !challengeID.empty() && one->RequiredChallengeID == challengeID)
            return one;
    return nullptr;
}

// --- The player's upgrades and points ---

const UpgradeLevels* UpgradeManager::GetPlayerUpgradeDictionary(const std::string& playFabID) const
{
    if (GameModeManager::UsesMultiplayerUpgrades())
        return MultiplayerPlayerInfoManager::Instance()->GetUpgradeDictionary(orLocalPlayer(playFabID));
    return &GameDataManager::Instance()->GetPlayerUpgradeDictionary();
}

int UpgradeManager::GetPlayerUpgradeLevel(UpgradeType upgradeType, const std::string& playFabID) const
{
    const UpgradeLevels* his = GetPlayerUpgradeDictionary(playFabID);
    return his ? LevelIn(*his, upgradeType) : 0;
}

bool UpgradeManager::IsUnlocked(UpgradeType upgradeType, int level, const std::string& playFabID) const
{
    const UpgradeLevels* his = GetPlayerUpgradeDictionary(playFabID);
    return his && his->contains(upgradeType) && his->at(upgradeType) >= level;
}

bool UpgradeManager::IsUnlocked(const UpgradeDescription& upgradeDescription, const std::string& playFabID) const
{
    return IsUnlocked(upgradeDescription.UpgradeType, upgradeDescription.Level, playFabID);
}

int UpgradeManager::GetAvailableSkillPoints(const std::string& playFabID) const
{
    if (!GameModeManager::UsesMultiplayerUpgrades())
        return GameDataManager::Instance()->GetAvailableSkillPoints();
    int points = MultiplayerPlayerInfoManager::Instance()->GetSkillPoints(orLocalPlayer(playFabID));
    for (const Order& order : _upgradesWaitingOnServerConfirmation)
        if (const UpgradeDescription* definition = GetUpgrade(order.Upgrade.UpgradeType, order.Upgrade.Level))
            points -= definition->GetSkillPointCost();
    return points;
}

void UpgradeManager::SetAvailableSkillPoints(int value) { GameDataManager::Instance()->SetAvailableSkillPoints(value); }

int UpgradeManager::GetNumNonCloneUpgrades() const
{
    int sum = 0;
    if (const UpgradeLevels* his = GetPlayerUpgradeDictionary())
        for (const auto& [upgradeType, level] : *his)
            if (upgradeType != UpgradeType::BlockSwords && upgradeType != UpgradeType::Clone)
                sum += level;
    return sum;
}

bool UpgradeManager::HasLocalPlayerOneOfTheseUpgrades(std::span<const UpgradeType> upgradeTypes) const
{
    return std::ranges::any_of(upgradeTypes, [this](UpgradeType one) { return GetPlayerUpgradeLevel(one) > 0; });
}

bool UpgradeManager::AreAllNonRepeatableUpgradesUnlocked() const
{
    return std::ranges::all_of(UpgradeDescriptions, [this](const UpgradeDescription* one)
                               { return one->IsRepeatable || !one->IsUpgradeCurrentlyVisible() || IsUnlocked(*one); });
}

// --- What the player may buy ---

bool UpgradeManager::IsOwnedForGood(const UpgradeDescription& upgradeDescription) const
{
    return !upgradeDescription.IsRepeatable && IsUnlocked(upgradeDescription);
}

bool UpgradeManager::IsUpgradeLockedByChallengeCompletion(const UpgradeDescription& upgradeDescription) const
{
    return !GameModeManager::UsesMultiplayerUpgrades() && !upgradeDescription.RequiredChallengeID.empty() &&
           !ChallengeManager::Instance()->HasCompletedChallenge(upgradeDescription.RequiredChallengeID);
}

bool UpgradeManager::IsUpgradeLockedByLifetimeMetagameProgress(const UpgradeDescription& upgradeDescription) const
{
    return mayBeLockedByStory(upgradeDescription) &&
           !MetagameProgressManager::Instance()->HighestProgressReached(upgradeDescription.RequiredMetagameProgress);
}

bool UpgradeManager::IsUpgradeLockedByCurrentMetagameProgress(const UpgradeDescription& upgradeDescription) const
{
    return mayBeLockedByStory(upgradeDescription) &&
           !MetagameProgressManager::Instance()->CurrentProgressHasReached(upgradeDescription.RequiredMetagameProgress);
}

bool UpgradeManager::IsUpgradeDisabled(const UpgradeDescription& upgradeDescription, const std::string& playFabID)
{
    return ChallengeManager::Instance()->IsUpgradeDisabledForChallenge(upgradeDescription, playFabID) ||
           (GameModeManager::UsesEndlessLevelEditorPlaytestLevel() &&
            WorkshopLevelManager::Instance()->PlaytestDisablesUpgrade(upgradeDescription));
}

bool UpgradeManager::CanUpgrade(const UpgradeDescription& upgradeDescription, const std::string& playFabID) const
{
    const UpgradeDescription& upgrade = upgradeDescription;
    if (!upgrade.IsUpgradeCurrentlyVisible() || GetAvailableSkillPoints(playFabID) < upgrade.GetSkillPointCost() ||
        IsUpgradeDisabled(upgrade, playFabID) || IsUpgradeLockedByChallengeCompletion(upgrade) ||
        IsUpgradeLockedByLifetimeMetagameProgress(upgrade))
        return false;
    auto isMet = [&](const UpgradeDescription* requirement)
    { return !requirement || IsUnlocked(*requirement, playFabID); };
    if (!IsUnlocked(upgrade, playFabID))
        return isMet(upgrade.Requirement) && isMet(upgrade.Requirement2);
    const UpgradeUI* screen = UpgradeUI::OfScene();
    if (screen && screen->IsInCutSceneMode()) // its robots have not used up anything yet
        return false;
    const int limit = upgrade.GetMaxRepetitions();
    return upgrade.IsRepeatable && (limit < 1 || GetPlayerUpgradeLevel(upgrade.UpgradeType, playFabID) < limit);
}

bool UpgradeManager::HasAnyUpgradesAvailable(const std::string& playFabID) const
{
    if (GameModeManager::UsesMultiplayerUpgrades() &&
        (playFabID.empty() || !MultiplayerPlayerInfoManager::Instance()->HasPlayerStateWithUpgrades(playFabID)))
        return false;
    return std::ranges::any_of(UpgradeDescriptions,
                               [&](const UpgradeDescription* one) { return CanUpgrade(*one, playFabID); });
}

// --- Runs ---

std::vector<UpgradeTypeAndLevel> UpgradeManager::allowedStartUpgrades() const
{
    const ChallengeManager& challenge = *ChallengeManager::Instance();
    std::vector<UpgradeTypeAndLevel> allowed = PlayerStartUpgrades;
    std::erase_if(
        allowed, [&](const UpgradeTypeAndLevel& one)
        { return challenge.IsUpgradeDisabledForChallenge(one) || challenge.IsUpgradeRemovedFromStartUpgrades(one); });
    return allowed;
}

UpgradeLevels UpgradeManager::CreateDefaultPlayerUpgrades() const
{
    UpgradeLevels levels;
    for (const UpgradeTypeAndLevel& one : allowedStartUpgrades())
        levels[one.UpgradeType] = one.Level;
    for (const UpgradeTypeAndLevel& one : ChallengeManager::Instance()->GetStartUpgrades())
        levels[one.UpgradeType] = one.Level;
    return levels;
}

void UpgradeManager::AddStartUpgradesIfMissing(UpgradeLevels& playerUpgrades) const
{
    for (const UpgradeTypeAndLevel& one : allowedStartUpgrades())
        playerUpgrades.insert({one.UpgradeType, one.Level});
}

void UpgradeManager::ResetPlayerUpgrades(int availableSkillPoints)
{
    SetAvailableSkillPoints(availableSkillPoints);
    GameDataManager::Instance()->ResetPlayerUpgrades();
    DispatchEvent(GlobalEvents::UpgradesReset);
}

// --- Buying ---

bool UpgradeManager::TryUpgradeAbility(UpgradeDescription& upgradeDescription, bool isRandomSelection)
{
    UpgradeDescription& upgrade = upgradeDescription;
    const bool areRandom = ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::UpgradesAreRandom);
    if ((areRandom && !isRandomSelection) || _areUpgradeButtonsDisabled || !CanUpgrade(upgrade))
        return false;
    GameDataManager::Instance()->SetUpgradeLevel(
        upgrade.UpgradeType, upgrade.IsRepeatable ? GetPlayerUpgradeLevel(upgrade.UpgradeType) + 1 : upgrade.Level);
    SetAvailableSkillPoints(GetAvailableSkillPoints() - upgrade.GetSkillPointCost());
    upgrade.OnUpgradeCredited();

    const UpgradeUI* screen = UpgradeUI::OfScene();
    const bool mustClose = ClosesUpgradeUIAfterUpgrade(upgrade);
    if (!(screen && screen->IsInCutSceneMode()) &&
        (mustClose || GetAvailableSkillPoints() <= 0 || !HasAnyUpgradesAvailable()))
    {
        _areUpgradeButtonsDisabled = true;
        DelegateScheduler::Instance()->Schedule(this, &UpgradeManager::hideUI,
                                                areRandom && !mustClose ? CloseUIDelayIfRandomSelection : CloseUIDelay);
    }
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::UpgradeCompleted, &upgrade);
    return true;
}

void UpgradeManager::TryUpgradeAll()
{
    for (UpgradeDescription* one : UpgradeDescriptions)
        TryUpgradeAbility(*one, false);
}

bool UpgradeManager::ClosesUpgradeUIAfterUpgrade(const UpgradeDescription& upgradeDescription)
{
    return upgradeDescription.UpgradeType == UpgradeType::Clone ||
           upgradeDescription.UpgradeType == UpgradeType::Repair;
}

void UpgradeManager::hideUI()
{
    _areUpgradeButtonsDisabled = false;
    if (UpgradeUI* screen = UpgradeUI::OfScene())
        screen->Hide();
}

// --- Stations ---

bool UpgradeManager::IsRepairInProgress() const { return UpgradeStation && UpgradeStation->IsRepairInProgress(); }

UpgradeStation* UpgradeManager::GetCoopUpgradeStation(int upgradeStationID) const
{
    for (tarnwick::UpgradeStation* station : CoopUpgradeStations)
        if (station && station->MultiplayerID == upgradeStationID)
            return station;
    return nullptr;
}

void UpgradeManager::RefreshUpgradeStationsVisibility()
{
    const bool isCoop = GameModeManager::IsCoop();
    int wanted = isCoop ? std::max(2, MultiplayerPlayerInfoManager::Instance()->GetPlayerCount()) : 0;
    for (tarnwick::UpgradeStation* station : CoopUpgradeStations)
        station->Self().SetActive(wanted-- > 0);
    if (UpgradeStation)
        UpgradeStation->Self().SetActive(!isCoop);
}

} // namespace tarnwick
