#pragma once
#include "backend/BackendGames.h"
#include "backend/BackendLimits.h"
#include "backend/BackendRequest.h"
#include "backend/BackendSettings.h"
#include "backend/BackendStore.h"
#include "net/schema/LoginTicket.h"
#include <functional>
#include <mutex>
#include <random>

namespace tarnwick
{

/// All that the backend does, whatever carries the questions to it. Any thread may ask; one is answered at a time, so
/// everything below Answer is written as if there were no threads.
class BackendService
{
public:
    explicit BackendService(BackendSettings settings);

    struct Reply
    {
        /// Of HTTP.
        int Status = 200;
        std::string Json;
    };
    /// `ticket` is what the asker is known by, `address` the machine he asks from. Never throws.
    Reply Answer(const std::string& operation, const std::string& ticket, const std::string& address,
                 std::string_view fields);
    /// The full path of a hosted level or its picture; none when there is no such file, or too much was asked.
    std::optional<std::string> FindLevelFile(const std::string& path, const std::string& address);

    /// In place of the old ones, from the next question on. Throws std::runtime_error, and leaves the old, for a host
    /// that nobody knows.
    void Use(BackendSettings settings);
    /// Where the servers that it starts reach it, if the settings say nothing.
    void SetUrl(const std::string& url);
    /// By which game servers prove that they are ours. The owner of the file alone can read it.
    std::string SecretFile() const;

    /// Seconds since 1970.
    std::function<int64_t()> Now;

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
    /// None for whoever is not banned now.
    std::optional<BackendRefusal> banOf(const std::string& player) const;
    /// `address` is his own; empty where somebody else asks for him.
    void refuseIfBanned(const std::string& player, const std::string& address);
    /// Only as a hash, and for a day.
    std::string hashOf(const std::string& address) const { return Secret::Derived(_addressKey, address); }
    const std::string& ownUrl() const { return _settings.Url.empty() ? _ownUrl : _settings.Url; }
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
    /// Throws BackendRefusal when no server can be started.
    HostedGame& startGame(const Asker& asker, const GameSearch& search);
    // GameServers.cpp
    Node registerGame(const Asker& asker, const BackendRequest& request);
    Node endGame(const Asker& asker, const BackendRequest& request);
    Node redeemMatchmakerTicket(const Asker& asker, const BackendRequest& request);
    Node increasePlayerStatistic(const Asker& asker, const BackendRequest& request);

    std::mutex _lock;
    BackendSettings _settings;
    std::string _gameHost, _ownUrl;
    BackendStore _store;
    BackendGames _games;
    BackendLimits _limitsOfAddresses{600, 20}, _limitsOfPlayers{60, 10}, _limitsOfStarts{5, 0.1},
        _limitsOfCodes{100, 1}, _limitsOfReports{20, 0.02}, _limitsOfEvents{300, 0.2}, _limitsOfAccounts{0, 0},
        _limitsOfMissing{3, 0.005};
    const std::string _serversHash, _addressKey, _challengeKey = Secret::New();
    /// Those that have opened an account, and when they expire.
    std::map<std::string, int64_t> _usedChallenges;
    int64_t _nextTidy = 0;
    /// Begins anywhere: servers that an earlier backend has started may still hold theirs.
    int _portsUsed = static_cast<int>(std::random_device()() % 1000);
};

} // namespace tarnwick
