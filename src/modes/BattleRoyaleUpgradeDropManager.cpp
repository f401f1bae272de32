#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "engine/session/Session.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "net/schema/EntityTemplateTable.h"

namespace tarnwick
{

void BattleRoyaleUpgradeDropManager::Describe(TypeOf<BattleRoyaleUpgradeDropManager>& type)
{
    using T = BattleRoyaleUpgradeDropManager;
    type.Field("UpgradeAlternatives", &T::UpgradeAlternatives);
    type.Field("NumberOfDropsBeforeLimitingRate", &T::NumberOfDropsBeforeLimitingRate);
    type.Field("WaitBeforeFirstDrop", &T::WaitBeforeFirstDrop);
    type.Field("WaitAfterFirstAndSecondDrop", &T::WaitAfterFirstAndSecondDrop);
    type.Field("WaitBetweenDrops", &T::WaitBetweenDrops);
    type.Field("WaitAfterDropLimitReached", &T::WaitAfterDropLimitReached);
}

void BattleRoyaleUpgradeDropManager::OnCreated()
{
    Singleton::OnCreated();
    _upgradeAlternativeDropCount.assign(UpgradeAlternatives.size(), 0);
}

void BattleRoyaleUpgradeDropManager::RegisterSpawnPoint(UpgradeDropRobotStationSpawner& spawnPoint)
{
    if (std::ranges::count(_upgradeDropSpawnPointsAvailable, Ref(spawnPoint)) == 0)
        _upgradeDropSpawnPointsAvailable.emplace_back(spawnPoint);
}

// --- Drops ---

void BattleRoyaleUpgradeDropManager::OnFrame()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (_timeUntilNextDrop <= 0 || !TheSession().IsServer() ||
        (match && match->IsProgressAtLeast(BattleRoyaleMatchProgress::CombatAreaShrinking)))
        return;
    _timeUntilNextDrop -= Time().Delta;
    if (_timeUntilNextDrop <= 0)
        tryStartNextDrop();
}

void BattleRoyaleUpgradeDropManager::tryStartNextDrop()
{
    UpgradeDropRobotStationSpawner* spawner = getRandomSpawnerForUpgradeDrop();
    const int chosen = spawner ? PickNextUpgradeIndex() : -1;
    if (chosen < 0)
    {
        _timeUntilNextDrop = WaitBetweenDrops;
        return;
    }
    ++_spawnCount;
    const UpgradeTypeAndLevelList& bundle = UpgradeAlternatives[static_cast<size_t>(chosen)];
    Entity& entity = TheSession().Instantiate(EntityTemplateTable::UpgradeDropRobotStation,
                                              Placement(spawner->Position(), spawner->Rotation()));
    UpgradeDropRobotStation& station = *entity.Find<UpgradeDropRobotStation>();
    spawner->SetClaimedByUpgradeStation(&station);
    station.SetUpgrades(bundle);
    ++_dropTypeSpawnCounts[bundle.Description];
    _timeUntilNextDrop = getWaitUntilNextDrop();
}

float BattleRoyaleUpgradeDropManager::getWaitUntilNextDrop() const
{
    if (_spawnCount >= NumberOfDropsBeforeLimitingRate)
        return WaitAfterDropLimitReached;
    return _spawnCount < 3 ? WaitAfterFirstAndSecondDrop : WaitBetweenDrops;
}

UpgradeDropRobotStationSpawner* BattleRoyaleUpgradeDropManager::getRandomSpawnerForUpgradeDrop() const
{
    std::vector<UpgradeDropRobotStationSpawner*> candidates;
    for (UpgradeDropRobotStationSpawner* one : _upgradeDropSpawnPointsAvailable)
        if (one)
            candidates.push_back(one);
    if (candidates.empty())
        return nullptr;
    const int fewest =
        (*std::ranges::min_element(candidates, {}, &UpgradeDropRobotStationSpawner::GetClaimCount))->GetClaimCount();
    std::erase_if(candidates, [&](const UpgradeDropRobotStationSpawner* one)
                  { return one->IsClaimedByAnyRobotStation() || one->GetClaimCount() != fewest; });
    return candidates.empty() ? nullptr : Chance().Pick(candidates);
}

bool BattleRoyaleUpgradeDropManager::hasReachedLimit(const UpgradeTypeAndLevelList& bundle) const
{
    const auto dropped = _dropTypeSpawnCounts.find(bundle.Description);
    return bundle.MaxSpawnCount >= 1 && dropped != _dropTypeSpawnCounts.end() &&
           dropped->second >= bundle.MaxSpawnCount;
}

int BattleRoyaleUpgradeDropManager::PickNextUpgradeIndex()
{
    std::vector<int> candidates;
    int fewest = std::numeric_limits<int>::max();
    for (size_t i = 0; i < UpgradeAlternatives.size(); ++i)
    {
        if (hasReachedLimit(UpgradeAlternatives[i]) || _upgradeAlternativeDropCount[i] > fewest)
            continue;
        if (_upgradeAlternativeDropCount[i] < fewest)
            candidates.clear();
        fewest = _upgradeAlternativeDropCount[i];
        candidates.push_back(static_cast<int>(i));
    }
    if (candidates.empty())
        return -1;
    const int chosen = Chance().Pick(candidates);
    ++_upgradeAlternativeDropCount[static_cast<size_t>(chosen)];
    return chosen;
}

void BattleRoyaleUpgradeDropManager::OnDropConsumedAndRemoved(const UpgradeDropRobotStation& upgradeDropRobotStation)
{
    if (!TheSession().IsServer())
        return;
    for (UpgradeDropRobotStationSpawner* one : _upgradeDropSpawnPointsAvailable)
        if (one && one->IsClaimedBy(upgradeDropRobotStation))
            one->SetClaimedByUpgradeStation(nullptr);
}

std::vector<UpgradeDropRobotStation*> BattleRoyaleUpgradeDropManager::GetAllUpgradeDrops() const
{
    std::vector<UpgradeDropRobotStation*> all;
    for (const UpgradeDropRobotStationSpawner* one : _upgradeDropSpawnPointsAvailable)
        if (one && one->IsClaimedByAnyRobotStation())
            all.push_back(one->GetClaimedByRobotStation());
    return all;
}

Object* BattleRoyaleUpgradeDropManager::GetIconTemplate(const std::string& upgradeDescriptionText) const
{
    const auto found =
        std::ranges::find(UpgradeAlternatives, upgradeDescriptionText, &UpgradeTypeAndLevelList::Description);
    return found == UpgradeAlternatives.end() ? nullptr : found->IconTemplate.Get();
}

// --- Statistics ---

void BattleRoyaleUpgradeDropManager::IncreaseDropClaimCount(const std::string& playfabID,
                                                            const std::string& dropDescription)
{
    _dropTypesPerPlayfabID.emplace(playfabID, dropDescription);
    ++_dropClaimsPerPlayfabID[playfabID];
}

int BattleRoyaleUpgradeDropManager::GetDropClaimCount(const std::string& playfabID) const
{
    const auto found = _dropClaimsPerPlayfabID.find(playfabID);
    return playfabID.empty() || found == _dropClaimsPerPlayfabID.end() ? 0 : found->second;
}

bool BattleRoyaleUpgradeDropManager::HasMostUpgradeDrops(const std::string& winnerPlayfabID,
                                                         int dropsClaimedByWinner) const
{
    return std::ranges::none_of(_dropClaimsPerPlayfabID, [&](const auto& claims)
                                { return claims.first != winnerPlayfabID && claims.second >= dropsClaimedByWinner; });
}

void BattleRoyaleUpgradeDropManager::SetDropOwnershipForAnalytics(Analytics& dropDictionary,
                                                                  const std::string& playfabID) const
{
    for (const UpgradeTypeAndLevelList& bundle : UpgradeAlternatives)
        dropDictionary["HasDrop_" + bundle.Description] =
            _dropTypesPerPlayfabID.contains({playfabID, bundle.Description});
}

} // namespace tarnwick
