#pragma once
#include "core/foundation/Singleton.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeLevels.h"
#include <set>
#include <span>

namespace tarnwick
{

class ClientSelectedUpgradeEvent;
class MultiplayerPlayerInfoState;
class UpgradeStation;

/// Holds the definition of every upgrade at each of its levels, and sells upgrades.
///
/// A player's upgrades and skill points are stored in the run in single player. In a match, they come from the server.
/// `playFabID` is used only in a match; an empty id means the player of this peer.
class UpgradeManager : public Singleton<UpgradeManager>
{
public:
    /// Awarded for each level that is won.
    int SkillPointsPerLevel = 1;
    /// Definitions on child objects are added after these.
    std::vector<Ref<UpgradeDescription>> UpgradeDescriptions;
    std::vector<UpgradeTypeAndLevel> PlayerStartUpgrades;
    /// Seconds between the last purchase and the closing of the screen.
    float CloseUIDelay = 0, CloseUIDelayIfRandomSelection = 0, CloseUIDelayIfRandomSelectionCoop = 0;
    /// Null in a scene without an upgrade room.
    Ref<tarnwick::UpgradeStation> UpgradeStation;
    std::vector<Ref<tarnwick::UpgradeStation>> CoopUpgradeStations;
    /// The number of points that each of the two humans can spend before the third chapter of the story.
    int Chapter3SkillPoints = 0;

    static void Describe(TypeOf<UpgradeManager>& type);
    void Initialize();

    // Definitions.
    /// The definition for exactly that level. Null if there is none.
    UpgradeDescription* GetUpgrade(UpgradeType upgradeType, int level) const;
    /// A repeatable upgrade matches at any level.
    static bool UpgradesMatch(const UpgradeTypeAndLevel& upgradeTypeAndLevel,
                              const UpgradeDescription& upgradeDescription);
    bool IsAbilityUpgrade(UpgradeType upgradeType) const { return _abilityUpgradeTypes.contains(upgradeType); }
    /// Returns them in the order of the tree. Pass null for the roots.
    std::vector<UpgradeDescription*> GetVisibleUpgradesWithRequirement(const UpgradeDescription* req) const;
    UpgradeDescription* GetUpgradeUnlockedByChallenge(const std::string& challengeID) const;

    // The player's upgrades and points.
    /// Null if the server has not sent any data about the player yet. Valid until the end of the frame.
    const UpgradeLevels* GetPlayerUpgradeDictionary(const std::string& playFabID = {}) const;
    int GetPlayerUpgradeLevel(UpgradeType upgradeType, const std::string& playFabID = {}) const;
    bool IsUnlocked(UpgradeType upgradeType, int level, const std::string& playFabID = {}) const;
    bool IsUnlocked(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {}) const;
    /// Excludes the cost of upgrades that have been requested but not confirmed yet.
    int GetAvailableSkillPoints(const std::string& playFabID = {}) const;
    /// These two change the run. In a match, the server awards the points.
    void SetAvailableSkillPoints(int value);
    void IncreaseSkillPoints() { SetAvailableSkillPoints(GetAvailableSkillPoints() + SkillPointsPerLevel); }
    /// The sum of the player's levels, without clones and blocking.
    int GetNumNonCloneUpgrades() const;
    bool HasLocalPlayerOneOfTheseUpgrades(std::span<const UpgradeType> upgradeTypes) const;
    bool AreAllNonRepeatableUpgradesUnlocked() const;

    // What the player may buy. Nothing is locked in a match.
    /// True if the player has it and cannot buy it again, so that no lock matters any more.
    bool IsOwnedForGood(const UpgradeDescription& upgradeDescription) const;
    bool IsUpgradeLockedByChallengeCompletion(const UpgradeDescription& upgradeDescription) const;
    /// True if the story has never been played to the required point, or has not reached it in the current playthrough.
    bool IsUpgradeLockedByLifetimeMetagameProgress(const UpgradeDescription& upgradeDescription) const;
    bool IsUpgradeLockedByCurrentMetagameProgress(const UpgradeDescription& upgradeDescription) const;
    /// True if it is disabled by the challenge that is being played or playtested.
    static bool IsUpgradeDisabled(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {});
    bool CanUpgrade(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {}) const;
    bool HasAnyUpgradesAvailable(const std::string& playFabID = {}) const;

    // Runs.
    /// The upgrades at the start of a new run.
    UpgradeLevels CreateDefaultPlayerUpgrades() const;
    std::vector<UpgradeTypeAndLevel> GetDefaultPlayerUpgradesArray() const
    {
        return AsList(CreateDefaultPlayerUpgrades());
    }
    /// For runs that were saved before everybody had these upgrades.
    void AddStartUpgradesIfMissing(UpgradeLevels& playerUpgrades) const;
    /// Raises "UpgradesReset".
    void ResetPlayerUpgrades(int availableSkillPoints);

    // Buying.
    /// For single player. Raises "UpgradeCompleted". The screen closes after the last possible purchase.
    bool TryUpgradeAbility(UpgradeDescription& upgradeDescription, bool isRandomSelection);
    void TryUpgradeAll();
    void SetUpgradeButtonsDisabled(bool disabled) { _areUpgradeButtonsDisabled = disabled; }
    /// True for upgrades that the station performs itself.
    static bool ClosesUpgradeUIAfterUpgrade(const UpgradeDescription& upgradeDescription);

    // Buying in a match; see UpgradeManagerMatch.cpp. A client sends a request, and owns the upgrade once the server
    // confirms it.
    bool TryRequestMultiplayerUpgradeFromServer(const UpgradeDescription& upgradeDescription, bool isRandomSelection);
    bool IsWaitingForServerToConfirmUnlock(const UpgradeDescription& upgradeDescription) const;
    /// Called on the server, which checks the rules. The sender can buy only for themselves.
    void OnRemoteClientSelectedUpgradeEvent(const ClientSelectedUpgradeEvent& upgradeEvent);
    // Called on the server. These upgrades are free.
    void AddUpgradesToPlayerAsMultiplayerServer(const std::string& playFabID,
                                                std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel);
    /// Upgrades that the player takes from a defeated robot. Some cannot be transferred.
    void TransferUpgradesToPlayerAsMultiplayerServer(const std::string& playFabID,
                                                     std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel);

    // Stations.
    bool IsRepairInProgress() const;
    tarnwick::UpgradeStation* GetCoopUpgradeStation(int upgradeStationID) const;
    /// Shows one station per player in a co-op game, and at least two. Otherwise, shows the single one.
    void RefreshUpgradeStationsVisibility();

    void OnCreated() override;

private:
    /// The standard start upgrades, without those that the current challenge takes away.
    std::vector<UpgradeTypeAndLevel> allowedStartUpgrades() const;
    void hideUI();
    void onMultiplayerUpgradesUpdated();
    void onMultiplayerPlayerInfoStateAdded(MultiplayerPlayerInfoState*) { RefreshUpgradeStationsVisibility(); }
    void creditUpgradeInMultiplayer(const std::string& playFabID, UpgradeDescription& upgradeDescription);

    /// A request that a client has sent to the server.
    struct Order
    {
        UpgradeTypeAndLevel Upgrade;
        /// After this time, the request counts as refused.
        double EndOfPatience;
    };
    template <class Test>
    void forgetOrders(Test&& test);

    bool _areUpgradeButtonsDisabled = false;
    std::set<UpgradeType> _abilityUpgradeTypes;
    std::vector<Order> _upgradesWaitingOnServerConfirmation;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
