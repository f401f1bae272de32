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

/// Drops upgrades into a match of Last Bot Standing, and only exists during one. The server chooses when, where and
/// what, as fairly as chance allows, and records who got what.
class BattleRoyaleUpgradeDropManager : public Singleton<BattleRoyaleUpgradeDropManager>
{
public:
    using Analytics = std::map<std::string, std::variant<std::string, bool, int>>;

    /// The bundles that can be dropped.
    std::vector<UpgradeTypeAndLevelList> UpgradeAlternatives;
    /// After this many drops, the last of these intervals applies.
    int NumberOfDropsBeforeLimitingRate = 0;
    /// In seconds.
    float WaitBeforeFirstDrop = 0, WaitAfterFirstAndSecondDrop = 0, WaitBetweenDrops = 0, WaitAfterDropLimitReached = 0;

    static void Describe(TypeOf<BattleRoyaleUpgradeDropManager>& type);

    void RegisterSpawnPoint(UpgradeDropRobotStationSpawner& spawnPoint);
    /// For the server. The first drop follows after a while.
    void StartSpawningUpgrades() { _timeUntilNextDrop = WaitBeforeFirstDrop; }
    /// Frees the drop's place. Does nothing on clients.
    void OnDropConsumedAndRemoved(const UpgradeDropRobotStation& upgradeDropRobotStation);
    std::vector<UpgradeDropRobotStation*> GetAllUpgradeDrops() const;
    /// Null if the text is not in the list.
    Object* GetIconTemplate(const std::string& upgradeDescriptionText) const;

    // Who got what, by player id.
    void IncreaseDropClaimCount(const std::string& playfabID, const std::string& dropDescription);
    int GetDropClaimCount(const std::string& playfabID) const;
    /// True if nobody else has as many.
    bool HasMostUpgradeDrops(const std::string& winnerPlayfabID, int dropsClaimedByWinner) const;
    void SetDropOwnershipForAnalytics(Analytics& dropDictionary, const std::string& playfabID) const;

    void OnCreated() override;
    void OnFrame() override;

private:
    void tryStartNextDrop();
    float getWaitUntilNextDrop() const;
    /// Null if all places that are due are taken.
    UpgradeDropRobotStationSpawner* getRandomSpawnerForUpgradeDrop() const;
    /// -1 if nothing can be dropped any more.
    int PickNextUpgradeIndex();
    bool hasReachedLimit(const UpgradeTypeAndLevelList& bundle) const;

    float _timeUntilNextDrop = -1;
    int _spawnCount = 0;
    /// One entry for each of UpgradeAlternatives.
    std::vector<int> _upgradeAlternativeDropCount;
    std::map<std::string, int> _dropTypeSpawnCounts;
    std::vector<Ref<UpgradeDropRobotStationSpawner>> _upgradeDropSpawnPointsAvailable;
    std::map<std::string, int> _dropClaimsPerPlayfabID;
    std::set<std::pair<std::string, std::string>> _dropTypesPerPlayfabID;
};

} // namespace tarnwick
