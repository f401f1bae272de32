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

/// What a program that serves matches was started with. It fills this before its first scene.
struct MatchServerSettings
{
    std::function<std::unique_ptr<Transport>()> Listen;
    /// By which clients tell it from others.
    std::string HostName;
    /// Finds out who shows that token, and calls back once, at once or later; with none if he may not come in. Without
    /// it nobody may.
    using Introduction = Callback<const std::optional<PlayerIdentity>&>;
    std::function<void(const ConnectProtocolToken&, Introduction)> Identify;
    /// The ids of those whose commands it obeys.
    std::vector<std::string> Administrators;

    /// How the backend that sends players here knows this server. Without a LobbyID it does not.
    struct Registered
    {
        std::string LobbyID, Region;
        /// By which clients reach it. Without a backend it is what the host of a private match tells his friends.
        std::string Address;
        /// The one that this match plays; empty for any.
        std::string ChallengeID;
    };
    Registered AtBackend;

    /// What the program tells whoever has started it.
    int ExitCode = 0;
};

/// What the server of a match decides about its players: who comes in, and where his robot is built.
class MatchServer
{
public:
    explicit MatchServer(MultiplayerMatchManager& match);
    ~MatchServer();

    static MatchServerSettings& Settings() { return App::Current().Kept<MatchServerSettings>(); }

    /// From now on players can join.
    void Listen();
    void OnJoinRequested(JoinRequest& request);
    void OnConnected(Connection& connection);
    void OnDisconnected(const Connection& connection);
    /// The session ends.
    void OnShutdown();
    /// A player who is there must leave, and finds no way back while nobody lets him in anew.
    void SendAway(const std::string& playFabID);
    /// Last bot standing: he has won, and the backend counts it.
    void AddWin(const std::string& playFabID);
    /// He gets a robot, or the one back that he has left.
    void OnClientLoadedLevel(const std::string& playFabID);
    /// Everybody goes to another one.
    void OnLevelLeft();
    /// Those who wait for a free station.
    void OnFrame();

    // For whoever leads the mode.
    bool HasLoadedLevel(const std::string& playFabID) const { return _playersInLevel.contains(playFabID); }
    /// The one who has made a private game, and whose machine alone offers its rules.
    bool IsCreatorOfGamePresent() const;
    void FreeAllStations();
    /// At the next free station of his team. Harmless when repeated.
    void SpawnWhenPossible(const std::string& playFabID);
    /// At a free station of his team, where he first chooses upgrades if he has points for any. False without one.
    bool TrySpawnPlayer(const std::string& playFabID);
    /// A robot for whoever is at the other end.
    FirstPersonMover& CreateRobot(Connection& player, const Vector3& position, const Quaternion& rotation = {});

private:
    void endWhenEverybodyHasLeft();
    void tellOfArmour(Connection& newcomer) const;
    bool mayJoin(const ConnectProtocolToken& token, const PlayerIdentity& identity) const;
    bool isCreator(const Connection& connection, const std::string& playFabID);
    void showAddressTo(Connection& host) const;
    static bool areStationsOpen();

    MultiplayerMatchManager& _match;
    std::unique_ptr<MatchRegistration> _registration;
    /// Whoever is let in right now.
    PlayerIdentity _arriving;
    /// By player: the answer with which he was let in, and which can be taken back.
    std::map<std::string, std::function<void(bool isWelcome)>> _answers;
    /// Of a private match.
    std::string _creator;
    std::set<std::string> _playersInLevel;
    /// Those who have not loaded any level yet.
    std::set<std::string> _newcomers;
    std::vector<std::string> _waitingForStation;
    double _nextTry = 0;
    bool _hasHadPlayers = false;
    /// Since when nobody is there.
    double _emptySince = 0;
};

} // namespace tarnwick
