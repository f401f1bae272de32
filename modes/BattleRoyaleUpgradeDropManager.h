#pragma once
#include "core/foundation/Singleton.h"
#include "upgrades/UpgradeCollection.h"
#include <map>
#include <set>
#include <variant>

namespace tarnwick
{

class UpgradeDropRobotStation;
class UpgradeDropRobotStationSpawner;

/// Lets upgrades fall into a match of last bot standing; there is one only then. The server chooses when, where and
/// what, as fairly as chance allows, and keeps account of who got what.
class BattleRoyaleUpgradeDropManager : public Singleton<BattleRoyaleUpgradeDropManager>
{
public:
    using Analytics = std::map<std::string, std::variant<std::string, bool, int>>;

    /// What may fall.
    std::vector<UpgradeTypeAndLevelList> UpgradeAlternatives;
    /// After so many, drops come at the last of these intervals.
    int NumberOfDropsBeforeLimitingRate = 0;
    /// Seconds.
    float WaitBeforeFirstDrop = 0, WaitAfterFirstAndSecondDrop = 0, WaitBetweenDrops = 0, WaitAfterDropLimitReached = 0;

    static void Describe(TypeOf<BattleRoyaleUpgradeDropManager>& type);

    void RegisterSpawnPoint(UpgradeDropRobotStationSpawner& spawnPoint);
    /// On the server: the first one comes in a while.
    void StartSpawningUpgrades() { _timeUntilNextDrop = WaitBeforeFirstDrop; }
    /// Its place is free again. Clients ignore it.
    void OnDropConsumedAndRemoved(const UpgradeDropRobotStation& upgradeDropRobotStation);
    std::vector<UpgradeDropRobotStation*> GetAllUpgradeDrops() const;
    /// None for what is not in the list.
    Object* GetIconTemplate(const std::string& upgradeDescriptionText) const;

    // Who got what, by the ids of players.
    void IncreaseDropClaimCount(const std::string& playfabID, const std::string& dropDescription);
    int GetDropClaimCount(const std::string& playfabID) const;
    /// Nobody else has as many.
    bool HasMostUpgradeDrops(const std::string& winnerPlayfabID, int dropsClaimedByWinner) const;
    void SetDropOwnershipForAnalytics(Analytics& dropDictionary, const std::string& playfabID) const;

    void OnCreated() override;
    void OnFrame() override;

private:
    void tryStartNextDrop();
    float getWaitUntilNextDrop() const;
    /// None while all that are due are taken.
    UpgradeDropRobotStationSpawner* getRandomSpawnerForUpgradeDrop() const;
    /// -1 when nothing may fall any more.
    int PickNextUpgradeIndex();
    bool hasReachedLimit(const UpgradeTypeAndLevelList& bundle) const;

    float _timeUntilNextDrop = -1;
    int _spawnCount = 0;
    /// For each of UpgradeAlternatives.
    std::vector<int> _upgradeAlternativeDropCount;
    std::map<std::string, int> _dropTypeSpawnCounts;
    std::vector<Ref<UpgradeDropRobotStationSpawner>> _upgradeDropSpawnPointsAvailable;
    std::map<std::string, int> _dropClaimsPerPlayfabID;
    std::set<std::pair<std::string, std::string>> _dropTypesPerPlayfabID;
};

} // namespace tarnwick
