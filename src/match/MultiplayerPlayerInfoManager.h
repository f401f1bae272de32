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

/// The backend's data about a player who joins a server.
struct PlayerIdentity
{
    std::string PlayFabID, DisplayName;
    /// The platform that the player logs in with; 0 if unknown.
    int PlatformID = 0;
    int LastBotStandingWins = 0;
    /// True if the player can give administrator commands.
    bool IsAdministrator = false;

    static void Describe(TypeOf<PlayerIdentity>& type);
};

/// Manages the players of a match by their ids, in the order in which they first joined. Players who leave stay in the
/// list. For unknown players, getters return a default and setters do nothing. Only a server may call the setters.
///
/// A server must identify the sender of a request by the connection, never by an id in the request. So most getters
/// also accept a Connection.
class MultiplayerPlayerInfoManager : public Singleton<MultiplayerPlayerInfoManager>
{
public:
    /// In seconds.
    int TimeBetweenPlayerPingUpdates = 1;

    static void Describe(TypeOf<MultiplayerPlayerInfoManager>& type);

    // Finding players. These return null if there is no such player.
    MultiplayerPlayerInfoState* GetPlayerInfoState(const std::string& playFabID) const;
    MultiplayerPlayerInfoState* GetPlayerInfoState(const Connection& connection) const;
    MultiplayerPlayerInfoState* GetLocalPlayerInfoState() const;
    std::vector<MultiplayerPlayerInfoState*> GetAllPlayerInfoStates() const;
    /// Without players who have left.
    std::vector<MultiplayerPlayerInfoState*> GetPresentPlayerInfoStates() const;
    /// For the server. Returns the id of the player on this connection; empty if there is none.
    std::string GetPlayFabID(const Connection& connection) const;
    /// For the server. Returns null if the player has left.
    Connection* GetConnection(const std::string& playFabID) const;
    /// Without players who have left.
    int GetPlayerCount() const;
    int GetPlayerCountIncludingDisconnects() const;
    /// Call this before another match among the same players. Those who left during the last one do not belong to it.
    void LeaveOutThoseWhoAreGone();
    /// The opponent in a duel, even one who has left during the fight; empty if there is none.
    std::string GetPlayFabIDOfOtherPlayer(const std::string& victimPlayFabID) const;
    bool HasPlayerDisconnected(const Connection& connection) const;

    // Information about players.
    /// Calls back immediately or later, with an empty name for unknown players.
    void TryGetDisplayName(const std::string& playFabID,
                           const std::function<void(const std::string&)>& onNameReceived) const;
    /// -1 for unknown players.
    int GetTeamIndex(const std::string& playFabID) const;
    int GetTeamIndex(const Connection& connection) const { return GetTeamIndex(GetPlayFabID(connection)); }
    int GetNumLastBotStandingWins(const std::string& playFabID) const;
    int GetNumLastBotStandingWins(const Connection& connection) const
    {
        return GetNumLastBotStandingWins(GetPlayFabID(connection));
    }
    int GetLocalPing() const;
    /// 0 if unknown.
    int GetPlayerPlatform(const std::string& playFabID) const;
    bool IsConsolePlayer(const std::string& playFabID) const;
    MultiplayerPlayerInfoState* GetHostPlayerInfoState(int platformID) const;

    // Kills, clones and placements.
    int GetKillCount(const std::string& playFabID) const;
    void IncreaseKillCount(const std::string& playFabID);
    void ResetKillCounts();
    /// True if this player has more kills than every other player.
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
    /// Can return null. Valid until the end of the frame.
    const UpgradeLevels* GetUpgradeDictionary(const MultiplayerPlayerInfoState* player) const;
    const UpgradeLevels* GetUpgradeDictionary(const std::string& playFabID) const;
    /// -1 if the player does not have the upgrade.
    int GetUgradeLevel(const std::string& playFabID, UpgradeType upgradeType) const;
    void SetUpgradeLevel(MultiplayerPlayerInfoState* player, UpgradeType upgradeType, int level);
    void SetUpgradeLevel(const std::string& playFabID, UpgradeType upgradeType, int level);
    // Players who have left do not count.
    /// For use on clients.
    bool AnyoneHasUpgradeThatIsNotTheLocalPlayer(UpgradeType upgradeType) const;
    bool HasAnyoneElseUpgrade(const std::string& playFabID, UpgradeType upgradeType) const;
    bool HasPlayerStateWithUpgrades(const std::string& playFabID) const;
    bool HasPlayerStateWithUpgradesForConnection(const Connection& connection) const
    {
        return HasPlayerStateWithUpgrades(GetPlayFabID(connection));
    }
    /// True if the player's customization has arrived as well.
    bool HasPlayerStateWithUpgradesAndCustomization(const std::string& playFabID) const;
    bool HasPlayerStateWithUpgradesAndCustomizationForConnection(const Connection& connection) const
    {
        return HasPlayerStateWithUpgradesAndCustomization(GetPlayFabID(connection));
    }
    bool HasLocalPlayerReceivedCustomizationEvent() const;

    // Choosing upgrades, which ends when the player confirms them.
    bool HasConfirmedUpgrades(const std::string& playFabID) const;
    bool HasConfirmedUpgrades(const Connection& connection) const
    {
        return HasConfirmedUpgrades(GetPlayFabID(connection));
    }
    bool HasLocalPlayerConfirmedUpgrades() const;
    /// Also true if there are no players.
    bool HaveAllPlayersConfirmedUpgrades() const;
    void SetUpgradesSelected(const std::string& playFabID);
    void SetUpgradesSelected(const Connection& connection) { SetUpgradesSelected(GetPlayFabID(connection)); }
    void SetUpgradesNeedsToBeSelected(const std::string& playFabID);
    void SetUpgradesNeedsToBeSelectedForAllPlayersWithSkillPoints();
    /// Gives a sword to players who can afford one. Their remaining points are lost.
    void GiveAllPlayersWithSkillPointsDefaultUpgradesAndSetConfirmed();
    void SetUpgradeSelectingStartTimeToNow(const std::string& playFabID);
    // In seconds. Negative if the time is up, and -1 if there is no time limit.
    float GetTimeLeftForLocalPlayerToSelectUpgrades() const;
    float GetTimeLeftToSelectUpgrades(const PlayerInfoState& player) const;

    // Players joining and leaving, on the server.
    /// Creates a record for the player, with a team of their own. Players who come back get their progress back. An
    /// older connection of the same player no longer counts as theirs.
    MultiplayerPlayerInfoState& AddPlayer(Connection& connection, const PlayerIdentity& identity);
    /// True if this connection belongs to the host. Only the host's requests about the match count.
    bool IsHost(const Connection* player) const;
    /// Makes this player the host for their platform.
    void MakeHost(MultiplayerPlayerInfoState& player);
    /// Called by each record when it has been attached.
    void AddPlayerInfoState(MultiplayerPlayerInfoState& player);
    /// If the player was a host, the next player on the same platform becomes the host.
    void MarkPlayerDisconnected(const std::string& playFabID);
    /// Stores a client's customization in the sender's record.
    void AddClientCustomizationDataToState(const ClientCustomizeCharacterEvent& customizationEvent);

    void OnFrame() override;

private:
    struct Entry
    {
        std::string PlayFabID;
        Ref<MultiplayerPlayerInfoState> Player;
    };
    /// Null for unknown players and detached records.
    PlayerInfoState* recordOf(const std::string& playFabID) const;
    PlayerInfoState* localRecord() const;
    std::vector<PlayerInfoState*> records() const;
    int getNextTeamIndex() const;
    bool isPlatformHost(const PlayerInfoState& record) const;
    int chooseFavouriteColor(const PlayerInfoState& record) const;

    std::vector<Entry> _playerInfoStates;
    /// By connection number.
    std::map<uint32_t, std::string> _playersOfConnections;
    double _nextPingUpdateTime = 0;
};

} // namespace tarnwick
