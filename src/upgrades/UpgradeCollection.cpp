/*
 * Answers which upgrades a robot has and at which level, whatever store they come from. Shared
 * queries read through levels() and changes go through setLevel(), so a player's collection can
 * redirect both to the run without changing the shared code. Definitions are looked up in
 * UpgradeManager with the level found there. InitializeUpgrades fills the map or chooses the
 * store, unless an override has already done so for a player.
 */
#include "upgrades/UpgradeCollection.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"

namespace tarnwick
{

namespace
{
bool namesKind(const std::vector<UpgradeTypeAndLevel>& upgrades, UpgradeType upgradeType)
{
    return std::ranges::count(upgrades, upgradeType, &UpgradeTypeAndLevel::UpgradeType) > 0;
}
} // namespace

int UpgradeCollection::GetUpgradeLevel(UpgradeType upgradeType) const { return LevelIn(levels(), upgradeType); }

std::vector<UpgradeTypeAndLevel> UpgradeCollection::GetUpgradeTypesAndLevels() const { return AsList(levels()); }

void UpgradeCollection::AddUpgradeIfMissing(UpgradeType upgradeType, int level)
{
    // The first test matters for level 0: a missing upgrade also reports 0, so the comparison
    // alone would not add it. With level 2 present, a request for 3 raises it and a request for 1
    // changes nothing.
    if (!HasUpgrade(upgradeType) || GetUpgradeLevel(upgradeType) < level)
        setLevel(upgradeType, level);
}

UpgradeDescription* UpgradeCollection::definitionOf(UpgradeType upgradeType) const
{
    const UpgradeLevels& all = levels();
    const auto found = all.find(upgradeType);
    // Null for an upgrade that the robot does not have. The cast in GetUpgrade passes null on, so
    // callers need only one check for a missing upgrade and for one of another class.
    return found == all.end() ? nullptr : UpgradeManager::Instance()->GetUpgrade(upgradeType, found->second);
}

float UpgradeCollection::GetUpgradedInt(UpgradeType upgradeType, float defaultValue) const
{
    const auto* definition = GetUpgrade<SingleValueUpgrade>(upgradeType);
    // The default also applies if the robot has the upgrade but its definition is not a
    // SingleValueUpgrade.
    return definition ? static_cast<float>(definition->Value) : defaultValue;
}

float UpgradeCollection::GetUpgradedFloat(UpgradeType upgradeType, float defaultValue) const
{
    const auto* definition = GetUpgrade<SingleValueFloatUpgrade>(upgradeType);
    return definition ? definition->Value : defaultValue;
}

std::vector<AbilityUpgrade*> UpgradeCollection::GetAllAbilityUpgrades() const
{
    std::vector<AbilityUpgrade*> all;
    for (const auto& entry : levels())
        if (auto* definition = GetUpgrade<AbilityUpgrade>(entry.first))
            all.push_back(definition);
    return all;
}

// --- Defined in a template ---

void PreconfiguredUpgradeCollection::Describe(TypeOf<PreconfiguredUpgradeCollection>& type)
{
    type.Field("Upgrades", &PreconfiguredUpgradeCollection::Upgrades);
}

void PreconfiguredUpgradeCollection::InitializeUpgrades()
{
    // Starting from an empty map makes a repeated call give the same result. If the template names
    // an upgrade twice, the later entry wins, even with a lower level: 3 followed by 1 gives 1.
    _upgradeLevels.clear();
    for (const UpgradeTypeAndLevel& upgrade : Upgrades)
        _upgradeLevels[upgrade.UpgradeType] = upgrade.Level;
}

bool PreconfiguredUpgradeCollection::CheckHasUpgradeBeforeInitialized(UpgradeType upgradeType) const
{
    // Reads the template's list, because the map is still empty before initialisation.
    return namesKind(Upgrades, upgradeType);
}

// --- Belonging to a player ---

void PlayerUpgradeCollection::InitializeUpgrades()
{
    // The source is already set after an earlier call or an override. Returning keeps the
    // override's levels and avoids adding the listener a second time.
    if (_source != Source::None)
        return;
    _source = GameModeManager::UsesMultiplayerUpgrades() ? Source::Own : Source::Run;
    // Only Source::Own needs a copy, since levels() reads the run directly. If no data exists for
    // the player yet, the map stays empty until an update arrives.
    if (_source == Source::Own)
        if (const UpgradeLevels* his =
                UpgradeManager::Instance()->GetPlayerUpgradeDictionary(Find<Character>()->GetPlayFabID()))
            _upgradeLevels = *his;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerUpgradesUpdated, this,
                                                     &PlayerUpgradeCollection::onMultiplayerUpgradesUpdated);
}

void PlayerUpgradeCollection::SetUpgradeCollectionOverride(const UpgradeLevels& overrideCollection)
{
    // From here on, levels() and setLevel() use the local map, even if the robot read from the run
    // before. The refresh is requested last, when the new levels are in place.
    _source = Source::Own;
    _upgradeLevels = overrideCollection;
    Find<FirstPersonMover>()->SetUpgradesNeedsRefreshing();
}

void PlayerUpgradeCollection::onMultiplayerUpgradesUpdated()
{
    const std::string playFabID = Find<Character>()->GetPlayFabID();
    // A robot that reads from the run must not be switched to its own copy, which the call below
    // would do.
    if (playFabID.empty() || _source == Source::Run)
        return;
    if (const UpgradeLevels* his = UpgradeManager::Instance()->GetPlayerUpgradeDictionary(playFabID))
        SetUpgradeCollectionOverride(*his);
}

const UpgradeLevels& PlayerUpgradeCollection::levels() const
{
    // Before initialisation the source is None, so this falls through to the local map.
    GameDataManager* run = _source == Source::Run ? GameDataManager::Instance() : Found<GameDataManager>();
    return run ? run->GetPlayerUpgradeDictionary() : _upgradeLevels;
}

void PlayerUpgradeCollection::setLevel(UpgradeType upgradeType, int level)
{
    // Follows the same choice as levels(), so that a level that has just been set is also the one
    // read back.
    if (_source == Source::Run)
        GameDataManager::Instance()->SetUpgradeLevel(upgradeType, level);
    else
        UpgradeCollection::setLevel(upgradeType, level);
}

// --- Contained in a drop ---

void UpgradeTypeAndLevelList::Describe(TypeOf<UpgradeTypeAndLevelList>& type)
{
    type.Field("Description", &UpgradeTypeAndLevelList::Description);
    type.Field("IconTemplate", &UpgradeTypeAndLevelList::IconTemplate);
    type.Field("Upgrades", &UpgradeTypeAndLevelList::Upgrades);
    type.Field("MaxSpawnCount", &UpgradeTypeAndLevelList::MaxSpawnCount);
    type.Field("IsPowerUpgrade", &UpgradeTypeAndLevelList::IsPowerUpgrade);
    type.Field("IsFinalUpgrade", &UpgradeTypeAndLevelList::IsFinalUpgrade);
}

bool UpgradeTypeAndLevelList::Contains(UpgradeType upgradeType) const { return namesKind(Upgrades, upgradeType); }

bool UpgradeTypeAndLevelList::AreAllUpgradesCompatible(FirstPersonMover* character) const
{
    // True for an empty list. The check stops at the first incompatible upgrade, so a missing
    // definition after it is not noticed.
    return std::ranges::all_of(Upgrades,
                               [&](const UpgradeTypeAndLevel& upgrade)
                               {
                                   const Found<UpgradeDescription> definition =
                                       UpgradeManager::Instance()->GetUpgrade(upgrade.UpgradeType, upgrade.Level);
                                   return definition->IsCompatibleWithCharacter(character);
                               });
}

} // namespace tarnwick
