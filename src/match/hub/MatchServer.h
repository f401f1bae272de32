#pragma once
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/ConnectProtocolToken.h"
#include <map>
#include <optional>
#include <set>

namespace tarnwick
{

class Character;
class FirstPersonMover;
class MatchRegistration;
class MultiplayerMatchManager;
class Transport;
struct JoinRequest;

/// The start settings of a dedicated server. The program fills them in before its first scene.
struct MatchServerSettings
{
    std::function<std::unique_ptr<Transport>()> Listen;
    /// The name by which clients can tell this server from others.
    std::string HostName;
    /// Looks up the player who owns this token and calls back once, either immediately or later. Passes nothing if the
    /// player may not join. Without this function, nobody may.
    using Introduction = Callback<const std::optional<PlayerIdentity>&>;
    std::function<void(const ConnectProtocolToken&, Introduction)> Identify;
    /// The ids of players who can give administrator commands.
    std::vector<std::string> Administrators;

    /// The backend's data for this server. If LobbyID is empty, the server is not registered with a backend.
    struct Registered
    {
        std::string LobbyID, Region;
        /// The address for clients. Without a backend, the host of a private match gives it to their friends.
        std::string Address;
        /// The challenge that this match plays. If it is empty, the first player chooses one.
        std::string ChallengeID;
    };
    Registered AtBackend;

    /// The exit code of the program.
    int ExitCode = 0;
};

/// Makes the server's decisions about its players: who can join, and where their robots are spawned.
class MatchServer
{
public:
    explicit MatchServer(MultiplayerMatchManager& match);
    ~MatchServer();

    static MatchServerSettings& Settings() { return App::Current().Kept<MatchServerSettings>(); }

    /// Players can join from now on.
    void Listen();
    void OnJoinRequested(JoinRequest& request);
    void OnConnected(Connection& connection);
    void OnDisconnected(const Connection& connection);
    /// Called when the session ends.
    void OnShutdown();
    /// Tells the host of a private match by which code friends can find it.
    void SendCodeToHost() const;
    /// Disconnects a player. They cannot come back unless they are admitted again.
    void SendAway(const std::string& playFabID);
    /// Records a victory in Last Bot Standing with the backend.
    void AddWin(const std::string& playFabID);
    /// Gives the player a robot, or the one that they had left.
    void OnClientLoadedLevel(const std::string& playFabID);
    /// Called when everyone moves to another level.
    void OnLevelLeft();
    /// Spawns players who are waiting for a free station.
    void OnFrame();

    // For the MatchLeader of the mode.
    bool HasLoadedLevel(const std::string& playFabID) const { return _playersInLevel.contains(playFabID); }
    /// True if the player who created the private game is connected.
    bool IsCreatorOfGamePresent() const;
    /// Only the creator chooses the rules. If they are away when the first match begins, the default rules stay.
    bool MayCreatorChooseRules() const { return !_hasMatchBegun && IsCreatorOfGamePresent(); }
    void FreeAllStations();
    /// Spawns the player at the next free station of their team. Can be called repeatedly.
    void SpawnWhenPossible(const std::string& playFabID);
    /// Spawns the player at a free station of their team. Players with skill points choose upgrades there first.
    /// Returns false if no station is free.
    bool TrySpawnPlayer(const std::string& playFabID);
    /// Creates a robot for the player on this connection.
    FirstPersonMover& CreateRobot(Connection& player, const Vector3& position, const Quaternion& rotation = {});

private:
    void endWhenEverybodyHasLeft();
    void tellOfArmour(Connection& newcomer) const;
    bool mayJoin(const ConnectProtocolToken& token, const PlayerIdentity& identity) const;
    void findCreator(const Connection& connection, const std::string& playFabID);
    void replaceHost(const std::string& leaver) const;
    static bool areStationsOpen();

    MultiplayerMatchManager& _match;
    std::unique_ptr<MatchRegistration> _registration;
    /// The player who is being admitted right now.
    PlayerIdentity _arriving;
    /// By player id: the function that admitted the player. Calling it with false revokes the admission.
    std::map<std::string, std::function<void(bool isWelcome)>> _answers;
    /// The player who created the private match. They are its host whenever they are here. The players' records say who
    /// the host is right now.
    std::string _creator;
    std::set<std::string> _playersInLevel;
    /// Players who have not loaded a level yet.
    std::set<std::string> _newcomers;
    std::vector<std::string> _waitingForStation;
    double _nextTry = 0;
    /// Stays true when the players begin another match.
    bool _hasMatchBegun = false;
    bool _hasHadPlayers = false;
    /// The time when the last player left.
    double _emptySince = 0;
};

} // namespace tarnwick
