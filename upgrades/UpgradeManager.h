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

/// Knows what every upgrade does at each of its levels, and sells them.
///
/// What a player has, upgrades and skill points, stands in his run when he plays alone, and in what the server says of
/// him in a match. Only there does his `playFabID` count; an empty one is the player of this peer.
class UpgradeManager : public Singleton<UpgradeManager>
{
public:
    /// For a level that is won.
    int SkillPointsPerLevel = 1;
    /// Those that stand below it come after these.
    std::vector<Ref<UpgradeDescription>> UpgradeDescriptions;
    std::vector<UpgradeTypeAndLevel> PlayerStartUpgrades;
    /// Seconds from the last purchase until the screen closes.
    float CloseUIDelay = 0, CloseUIDelayIfRandomSelection = 0, CloseUIDelayIfRandomSelectionCoop = 0;
    /// None in a scene without an upgrade room.
    Ref<tarnwick::UpgradeStation> UpgradeStation;
    std::vector<Ref<tarnwick::UpgradeStation>> CoopUpgradeStations;
    /// What each of the two humans may spend before the story's third chapter.
    int Chapter3SkillPoints = 0;

    static void Describe(TypeOf<UpgradeManager>& type);
    void Initialize();

    // Definitions.
    /// For exactly that level; or none.
    UpgradeDescription* GetUpgrade(UpgradeType upgradeType, int level) const;
    /// One that can be repeated stands for all its levels.
    static bool UpgradesMatch(const UpgradeTypeAndLevel& upgradeTypeAndLevel,
                              const UpgradeDescription& upgradeDescription);
    bool IsAbilityUpgrade(UpgradeType upgradeType) const { return _abilityUpgradeTypes.contains(upgradeType); }
    /// In the order of the tree; its roots for none.
    std::vector<UpgradeDescription*> GetVisibleUpgradesWithRequirement(const UpgradeDescription* req) const;
    UpgradeDescription* GetUpgradeUnlockedByChallenge(const std::string& challengeID) const;

    // What a player has.
    /// None for a player of whom the server has said nothing yet. Good until the end of the frame.
    const UpgradeLevels* GetPlayerUpgradeDictionary(const std::string& playFabID = {}) const;
    int GetPlayerUpgradeLevel(UpgradeType upgradeType, const std::string& playFabID = {}) const;
    bool IsUnlocked(UpgradeType upgradeType, int level, const std::string& playFabID = {}) const;
    bool IsUnlocked(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {}) const;
    /// Without what he has ordered and not got yet.
    int GetAvailableSkillPoints(const std::string& playFabID = {}) const;
    /// These two are for the run; in a match the server gives the points.
    void SetAvailableSkillPoints(int value);
    void IncreaseSkillPoints() { SetAvailableSkillPoints(GetAvailableSkillPoints() + SkillPointsPerLevel); }
    /// The sum of his levels, without clones and blocking.
    int GetNumNonCloneUpgrades() const;
    bool HasLocalPlayerOneOfTheseUpgrades(std::span<const UpgradeType> upgradeTypes) const;
    bool AreAllNonRepeatableUpgradesUnlocked() const;

    // What he may buy. Nothing is locked in a match.
    bool IsUpgradeLockedByChallengeCompletion(const UpgradeDescription& upgradeDescription) const;
    /// The story has never come that far; or not in this playing of it.
    bool IsUpgradeLockedByLifetimeMetagameProgress(const UpgradeDescription& upgradeDescription) const;
    bool IsUpgradeLockedByCurrentMetagameProgress(const UpgradeDescription& upgradeDescription) const;
    /// By the challenge that is being played, or tried out.
    static bool IsUpgradeDisabled(const UpgradeDescription& upgradeDescription);
    bool CanUpgrade(const UpgradeDescription& upgradeDescription, const std::string& playFabID = {}) const;
    bool HasAnyUpgradesAvailable(const std::string& playFabID = {}) const;

    // Runs.
    /// Of a new run.
    UpgradeLevels CreateDefaultPlayerUpgrades() const;
    std::vector<UpgradeTypeAndLevel> GetDefaultPlayerUpgradesArray() const
    {
        return AsList(CreateDefaultPlayerUpgrades());
    }
    /// For runs from before everybody had them.
    void AddStartUpgradesIfMissing(UpgradeLevels& playerUpgrades) const;
    /// "UpgradesReset" follows.
    void ResetPlayerUpgrades(int availableSkillPoints);

    // Buying.
    /// For one who plays alone. "UpgradeCompleted" follows, and the screen closes after the last.
    bool TryUpgradeAbility(UpgradeDescription& upgradeDescription, bool isRandomSelection);
    void TryUpgradeAll();
    void SetUpgradeButtonsDisabled(bool disabled) { _areUpgradeButtonsDisabled = disabled; }
    /// The station needs its hands for these.
    static bool ClosesUpgradeUIAfterUpgrade(const UpgradeDescription& upgradeDescription);

    // Buying in a match; see UpgradeManagerMatch.cpp. A client orders, and has it when the server says so.
    bool TryRequestMultiplayerUpgradeFromServer(const UpgradeDescription& upgradeDescription, bool isRandomSelection);
    bool IsWaitingForServerToConfirmUnlock(const UpgradeDescription& upgradeDescription) const;
    /// On the server, whose rules decide. The sender buys, for himself.
    void OnRemoteClientSelectedUpgradeEvent(const ClientSelectedUpgradeEvent& upgradeEvent);
    // On the server: for nothing.
    void AddUpgradesToPlayerAsMultiplayerServer(const std::string& playFabID,
                                                std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel);
    /// What he takes from a robot that he has beaten: not everything passes on.
    void TransferUpgradesToPlayerAsMultiplayerServer(const std::string& playFabID,
                                                     std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel);

    // Stations.
    bool IsRepairInProgress() const;
    tarnwick::UpgradeStation* GetCoopUpgradeStation(int upgradeStationID) const;
    /// One for each player of a co-op game, at least two; else the single one.
    void RefreshUpgradeStationsVisibility();

    void OnCreated() override;

private:
    /// Those of everybody's start upgrades that the challenge leaves him.
    std::vector<UpgradeTypeAndLevel> allowedStartUpgrades() const;
    void hideUI();
    void onMultiplayerUpgradesUpdated();
    void onMultiplayerPlayerInfoStateAdded(MultiplayerPlayerInfoState*) { RefreshUpgradeStationsVisibility(); }
    void creditUpgradeInMultiplayer(const std::string& playFabID, UpgradeDescription& upgradeDescription);

    /// What a client has asked the server for.
    struct Order
    {
        UpgradeTypeAndLevel Upgrade;
        /// From then on it counts as refused.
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
