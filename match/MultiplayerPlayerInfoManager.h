#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "upgrades/UpgradeLevels.h"

namespace tarnwick
{

class ClientCustomizeCharacterEvent;
class Connection;
class MultiplayerPlayerInfoState;
class PlayerInfoState;

/// Somebody who joins a server, as the backend knows him.
struct PlayerIdentity
{
    std::string PlayFabID, DisplayName;
    /// Of the service by which he logs in; 0 for none that is known.
    int PlatformID = 0;
    int LastBotStandingWins = 0;
    /// Whom he does not want to meet.
    std::vector<std::string> BlockedUserIds;
    /// The server obeys him.
    bool IsAdministrator = false;

    static void Describe(TypeOf<PlayerIdentity>& type);
};

/// Knows the players of a match by their ids, in the order in which they first came; who has left stays in the list.
/// Questions about strangers have answers, and orders about them do nothing. Only a server gives orders.
///
/// A server takes whoever asks it for something from his connection, never from what he says: most questions can be
/// put about a Connection as well.
class MultiplayerPlayerInfoManager : public Singleton<MultiplayerPlayerInfoManager>
{
public:
    /// Seconds.
    int TimeBetweenPlayerPingUpdates = 1;

    static void Describe(TypeOf<MultiplayerPlayerInfoManager>& type);

    // Who is there. What is not there is none.
    MultiplayerPlayerInfoState* GetPlayerInfoState(const std::string& playFabID) const;
    MultiplayerPlayerInfoState* GetPlayerInfoState(const Connection& connection) const;
    MultiplayerPlayerInfoState* GetLocalPlayerInfoState() const;
    std::vector<MultiplayerPlayerInfoState*> GetAllPlayerInfoStates() const;
    /// Without those who have left.
    std::vector<MultiplayerPlayerInfoState*> GetPresentPlayerInfoStates() const;
    /// On the server: whose connection it is; empty for nobody's.
    std::string GetPlayFabID(const Connection& connection) const;
    /// On the server: null when he has left.
    Connection* GetConnection(const std::string& playFabID) const;
    /// Those who are still there.
    int GetPlayerCount() const;
    int GetPlayerCountIncludingDisconnects() const;
    /// The opponent in a duel; empty for none.
    std::string GetPlayFabIDOfOtherPlayer(const std::string& victimPlayFabID) const;
    bool HasPlayerDisconnected(const Connection& connection) const;

    // What they are.
    /// At once or later; empty for strangers.
    void TryGetDisplayName(const std::string& playFabID,
                           const std::function<void(const std::string&)>& onNameReceived) const;
    /// -1 for strangers.
    int GetTeamIndex(const std::string& playFabID) const;
    int GetTeamIndex(const Connection& connection) const { return GetTeamIndex(GetPlayFabID(connection)); }
    int GetNumLastBotStandingWins(const std::string& playFabID) const;
    int GetNumLastBotStandingWins(const Connection& connection) const
    {
        return GetNumLastBotStandingWins(GetPlayFabID(connection));
    }
    int GetLocalPing() const;
    /// 0 for none that is known.
    int GetPlayerPlatform(const std::string& playFabID) const;
    bool IsConsolePlayer(const std::string& playFabID) const;
    MultiplayerPlayerInfoState* GetHostPlayerInfoState(int platformID) const;

    // Kills, clones and places.
    int GetKillCount(const std::string& playFabID) const;
    void IncreaseKillCount(const std::string& playFabID);
    void ResetKillCounts();
    /// Alone: not together with somebody else.
    bool HasMostKills(const std::string& playFabID) const;
    void SetNumClones(const std::string& playFabID, int value);
    void SetGamePlacement(const std::string& playFabID, int gamePlacement);
    int GetGamePlacementOfLocalPlayer() const;

    // Upgrades.
    int GetSkillPoints(const std::string& playFabID) const;
    int GetSkillPoints(const Connection& connection) const { return GetSkillPoints(GetPlayFabID(connection)); }
    int GetLocalPlayerSkillPoints() const;
    void IncreaseSkillPoints(const std::string& playFabID, int skillPointsToAdd);
    void IncreaseSkillPointsForAllPlayers(int skillPointsToAdd);
    /// May be none. Good until the end of the frame.
    const UpgradeLevels* GetUpgradeDictionary(const MultiplayerPlayerInfoState* player) const;
    const UpgradeLevels* GetUpgradeDictionary(const std::string& playFabID) const;
    /// -1 for one that he does not have.
    int GetUgradeLevel(const std::string& playFabID, UpgradeType upgradeType) const;
    void SetUpgradeLevel(MultiplayerPlayerInfoState* player, UpgradeType upgradeType, int level);
    void SetUpgradeLevel(const std::string& playFabID, UpgradeType upgradeType, int level);
    /// For clients.
    bool AnyoneHasUpgradeThatIsNotTheLocalPlayer(UpgradeType upgradeType) const;
    bool HasPlayerStateWithUpgrades(const std::string& playFabID) const;
    bool HasPlayerStateWithUpgradesForConnection(const Connection& connection) const
    {
        return HasPlayerStateWithUpgrades(GetPlayFabID(connection));
    }
    /// His looks have arrived, too.
    bool HasPlayerStateWithUpgradesAndCustomization(const std::string& playFabID) const;
    bool HasPlayerStateWithUpgradesAndCustomizationForConnection(const Connection& connection) const
    {
        return HasPlayerStateWithUpgradesAndCustomization(GetPlayFabID(connection));
    }
    bool HasLocalPlayerReceivedCustomizationEvent() const;

    // Choosing upgrades, which ends with a confirmation.
    bool HasConfirmedUpgrades(const std::string& playFabID) const;
    bool HasConfirmedUpgrades(const Connection& connection) const
    {
        return HasConfirmedUpgrades(GetPlayFabID(connection));
    }
    bool HasLocalPlayerConfirmedUpgrades() const;
    /// Also when there is nobody.
    bool HaveAllPlayersConfirmedUpgrades() const;
    void SetUpgradesSelected(const std::string& playFabID);
    void SetUpgradesSelected(const Connection& connection) { SetUpgradesSelected(GetPlayFabID(connection)); }
    void SetUpgradesNeedsToBeSelected(const std::string& playFabID);
    void SetUpgradesNeedsToBeSelectedForAllPlayersWithSkillPoints();
    /// A sword for those who can pay for one; the rest is lost.
    void GiveAllPlayersWithSkillPointsDefaultUpgradesAndSetConfirmed();
    void SetUpgradeSelectingStartTimeToNow(const std::string& playFabID);
    /// Seconds, also below zero; -1 where nobody counts them.
    float GetTimeLeftForLocalPlayerToSelectUpgrades() const;

    // What a server does with those who come and go.
    /// Gives him a record, with a team of his own. Who comes back finds what he had. An older connection of the same
    /// player is nobody's from now on.
    MultiplayerPlayerInfoState& AddPlayer(Connection& connection, const PlayerIdentity& identity);
    /// The one of his platform.
    void MakeHost(MultiplayerPlayerInfoState& player);
    /// Records say themselves that they are there.
    void AddPlayerInfoState(MultiplayerPlayerInfoState& player);
    /// A host hands that on to the next player of his platform.
    void MarkPlayerDisconnected(const std::string& playFabID);
    /// A client's looks, for the sender's record.
    void AddClientCustomizationDataToState(const ClientCustomizeCharacterEvent& customizationEvent);

    void OnFrame() override;

private:
    struct Entry
    {
        std::string PlayFabID;
        Ref<MultiplayerPlayerInfoState> Player;
    };
    /// Null for strangers and for what is detached.
    PlayerInfoState* recordOf(const std::string& playFabID) const;
    PlayerInfoState* localRecord() const;
    std::vector<PlayerInfoState*> records() const;
    int getNextTeamIndex() const;
    bool isPlatformHost(const PlayerInfoState& record) const;
    int chooseFavouriteColor(const PlayerInfoState& record) const;

    std::vector<Entry> _playerInfoStates;
    /// By the number of the connection.
    std::map<uint32_t, std::string> _playersOfConnections;
    double _nextPingUpdateTime = 0;
};

} // namespace tarnwick
