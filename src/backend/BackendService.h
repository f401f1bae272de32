#pragma once
#include "backend/BackendGames.h"
#include "backend/BackendLimits.h"
#include "backend/BackendRequest.h"
#include "backend/BackendSettings.h"
#include "backend/BackendStore.h"
#include "net/schema/LoginTicket.h"
#include <filesystem>
#include <functional>
#include <mutex>
#include <random>

namespace tarnwick
{

/// Implements the backend's operations, however the requests arrive. Any thread can call it, but requests are processed
/// one at a time. So the functions called by Answer need not be thread-safe.
class BackendService
{
public:
    explicit BackendService(BackendSettings settings);

    struct Reply
    {
        /// The HTTP status.
        int Status = 200;
        std::string Json;
    };
    /// `ticket` identifies the client, and `address` is the address of its machine. Never throws.
    Reply Answer(const std::string& operation, const std::string& ticket, const std::string& address,
                 std::string_view fields);
    /// Returns the full path of a hosted level or its picture. Null if there is no such file, or if this address sends
    /// too many requests.
    std::optional<std::string> FindLevelFile(const std::string& path, const std::string& address);
    /// Reads the file only if it has changed since the last call. Otherwise, cheap requests could keep the machine
    /// busy.
    std::string HashOfLevelFile(const std::string& file);

    /// Replaces the settings, starting with the next request. Throws std::runtime_error and keeps the old ones if
    /// `Host` has changed and its address cannot be found.
    void Use(BackendSettings settings);
    /// Looks up the address of `Host` again. Throws std::runtime_error and keeps the old one if it cannot be found.
    void RenewAddress();
    /// Sets the URL by which programs on this machine reach the service: "http://127.0.0.1:8085".
    void SetLocalUrl(const std::string& url);
    /// The URL for players.
    std::string Url() const { return _settings.Url.empty() ? ownUrl() : _settings.Url; }
    /// The file with the secret by which game servers prove their identity. Only its owner can read it.
    std::string SecretFile() const;

    /// Returns the seconds since 1970, for everything that is stored. Tests can replace it.
    std::function<int64_t()> Now;
    /// Returns the seconds since some moment in the past, for limits and games. Unlike the clock, it is never set.
    std::function<int64_t()> Uptime;

private:
    enum class For
    {
        Anybody,
        Players,
        Servers,
        PlayersAndServers
    };
    struct Asker
    {
        std::string Player;
        std::string Address;
        bool IsServer = false;
    };
    struct Operation
    {
        std::string_view Name;
        For Whom;
        Node (BackendService::*Call)(const Asker&, const BackendRequest&);
    };
    static const Operation operations[];

    Asker identify(For whom, const std::string& ticket, const std::string& address);
    /// Returns null if the player is not banned, or no longer.
    std::optional<BackendRefusal> banOf(const std::string& player) const;
    /// `address` is the player's own address. It is empty if a game server asks about the player.
    void refuseIfBanned(const std::string& player, const std::string& address);
    /// Addresses are only stored as hashes, and only for a day.
    std::string hashOf(const std::string& address) const { return Secret::Derived(_addressKey, address); }
    /// The URL without a web server in front of the backend: "http://play.example.org:8085".
    std::string ownUrl() const;
    static void limit(BackendLimits& limits, const std::string& who, int64_t now);

    void dropLostGames();
    void limitAccounts();

    // Accounts.cpp
    Node getLoginChallenge(const Asker& asker, const BackendRequest& request);
    void useChallenge(const std::string& challenge);
    std::optional<std::string> findPlayer(const LoginTicket& ticket);
    std::string addPlayer(const Asker& asker, const LoginTicket& ticket);
    Node loginWithSteam(const Asker& asker, const BackendRequest& request);
    Node getUserData(const Asker& asker, const BackendRequest& request);
    Node updateUserData(const Asker& asker, const BackendRequest& request);
    Node getUserReadOnlyData(const Asker& asker, const BackendRequest& request);
    Node getPlayerStatistics(const Asker& asker, const BackendRequest& request);
    // News.cpp
    Node getTitleData(const Asker& asker, const BackendRequest& request);
    Node getTitleNews(const Asker& asker, const BackendRequest& request);
    Node sendUserReport(const Asker& asker, const BackendRequest& request);
    Node writePlayerEvent(const Asker& asker, const BackendRequest& request);
    // Matchmaking.cpp
    Node getGameServerRegions(const Asker& asker, const BackendRequest& request);
    Node matchmake(const Asker& asker, const BackendRequest& request);
    Node getSessionList(const Asker& asker, const BackendRequest& request);
    Node getCurrentGames(const Asker& asker, const BackendRequest& request);
    GameSearch readSearch(const Asker& asker, const BackendRequest& request);
    /// Throws BackendRefusal if no server can be started.
    HostedGame& startGame(const Asker& asker, const GameSearch& search);
    /// Returns the game that must give way to another one if all servers are taken. Null if there is none.
    const HostedGame* findUnneeded(const Asker& asker) const;
    // GameServers.cpp
    Node registerGame(const Asker& asker, const BackendRequest& request);
    Node endGame(const Asker& asker, const BackendRequest& request);
    Node redeemMatchmakerTicket(const Asker& asker, const BackendRequest& request);
    Node increasePlayerStatistic(const Asker& asker, const BackendRequest& request);

    std::mutex _lock;
    BackendSettings _settings;
    std::string _gameHost, _localUrl;
    BackendStore _store;
    BackendGames _games;
    struct FileHash
    {
        std::filesystem::file_time_type Written;
        std::string Hash;
    };
    std::map<std::string, FileHash> _hashesOfLevelFiles;
    BackendLimits _limitsOfAddresses{600, 20}, _limitsOfPlayers{60, 10}, _limitsOfStarts{5, 0.1},
        _limitsOfCodes{100, 1}, _limitsOfReports{20, 0.02}, _limitsOfEvents{300, 0.2}, _limitsOfAccounts{0, 0},
        _limitsOfMissing{3, 0.005};
    /// How often a player can join the same game. Its server treats a returning player as a new client.
    BackendLimits _limitsOfJoins{4, 0.1};
    /// For each address, the game servers that were started for it and that nobody has joined.
    BackendLimits _startedInVain{1e9, 0.005};
    const std::string _serversHash, _addressKey, _challengeKey = Secret::New();
    /// The challenges that have been used for a login, and the times at which they expire.
    std::map<std::string, int64_t> _usedChallenges;
    int64_t _nextTidy = 0;
    /// Starts with a random port, because servers started by an earlier backend may still be using theirs.
    int _portsUsed = static_cast<int>(std::random_device()() % 1000);
};

} // namespace tarnwick
