#include "backend/BackendService.h"
#include "engine/base/Calendar.h"
#include "engine/base/Files.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <netdb.h>

namespace tarnwick
{

const BackendService::Operation BackendService::operations[] = {
    {"GetLoginChallenge", For::Anybody, &BackendService::getLoginChallenge},
    {"LoginWithSteam", For::Anybody, &BackendService::loginWithSteam},
    {"GetUserData", For::Players, &BackendService::getUserData},
    {"UpdateUserData", For::Players, &BackendService::updateUserData},
    {"GetUserReadOnlyData", For::Players, &BackendService::getUserReadOnlyData},
    {"GetPlayerStatistics", For::Players, &BackendService::getPlayerStatistics},
    {"GetTitleData", For::PlayersAndServers, &BackendService::getTitleData},
    {"GetTitleNews", For::Players, &BackendService::getTitleNews},
    {"SendUserReport", For::Players, &BackendService::sendUserReport},
    {"WritePlayerEvent", For::Players, &BackendService::writePlayerEvent},
    {"GetGameServerRegions", For::Players, &BackendService::getGameServerRegions},
    {"Matchmake", For::Players, &BackendService::matchmake},
    {"GetSessionList", For::Players, &BackendService::getSessionList},
    {"GetCurrentGames", For::Players, &BackendService::getCurrentGames},
    {"RegisterGame", For::Servers, &BackendService::registerGame},
    {"EndGame", For::Servers, &BackendService::endGame},
    {"RedeemMatchmakerTicket", For::Servers, &BackendService::redeemMatchmakerTicket},
    {"IncreasePlayerStatistic", For::Servers, &BackendService::increasePlayerStatistic},
};

namespace
{
BackendSettings withFolder(BackendSettings settings)
{
    if (settings.Folder.empty())
        settings.Folder = Folders::Of("tarnwick-backend", {}).PlayerData;
    Files::CreateFolder(settings.Folder);
    return settings;
}

template <class Clock>
int64_t secondsOf()
{
    return std::chrono::duration_cast<std::chrono::seconds>(Clock::now().time_since_epoch()).count();
}

/// Returns the numeric address of a host. Clients need it for game servers, because looking up a name would block the
/// game. If the host has several, the known one remains in use. Throws if players on other machines would get the
/// address of their own machine.
std::string numbersOf(const std::string& host, const std::string& known = {})
{
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    if (const int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found))
        throw std::runtime_error("Cannot find the address of '" + host + "'" +
                                 (error == EAI_AGAIN ? "" : ". It must be an IPv4 address, or a name that has one"));
    std::string address;
    // On a machine whose own name is a loopback address, the real address can be in a further line of /etc/hosts.
    for (const addrinfo* each = found; each; each = each->ai_next)
    {
        char numbers[NI_MAXHOST] = "";
        getnameinfo(each->ai_addr, each->ai_addrlen, numbers, sizeof numbers, nullptr, 0, NI_NUMERICHOST);
        if (address.empty() || address.starts_with("127.") || numbers == known)
            address = numbers;
    }
    freeaddrinfo(found);
    if (address.starts_with("127.") && host != address && host != "localhost")
        throw std::runtime_error("'" + host + "' is " + address +
                                 " on this machine, where nobody else can reach it. Remove the name from /etc/hosts, "
                                 "or write the address there at which others reach this machine.");
    return address;
}
} // namespace

BackendService::BackendService(BackendSettings settings)
    : Now(secondsOf<std::chrono::system_clock>), Uptime(secondsOf<std::chrono::steady_clock>),
      _settings(withFolder(std::move(settings))), _gameHost(numbersOf(_settings.Host)),
      _store(_settings.Folder + "/backend.db"), _serversHash(Secret::Hash(Secret::OfFile(SecretFile()))),
      _addressKey(Secret::Derived(Secret::OfFile(SecretFile()), "addresses"))
{
    limitAccounts();
}

std::string BackendService::SecretFile() const { return _settings.Folder + "/servers.secret"; }

void BackendService::Use(BackendSettings settings)
{
    // A name server that is down must not hold up a ban.
    std::string gameHost = settings.Host == _settings.Host ? _gameHost : numbersOf(settings.Host);
    const std::lock_guard lock(_lock);
    settings.Folder = _settings.Folder;
    _settings = std::move(settings);
    _gameHost = std::move(gameHost);
    limitAccounts();
}

void BackendService::RenewAddress()
{
    std::string gameHost = numbersOf(_settings.Host, _gameHost); // without the lock, because it can take long
    const std::lock_guard lock(_lock);
    _gameHost = std::move(gameHost);
}

/// Half of the new accounts can be created at once, and the others over the course of the hour.
void BackendService::limitAccounts()
{
    const double half = (_settings.AccountsPerHour + 1) / 2;
    _limitsOfAccounts.Set(half, half / 3600);
}

void BackendService::SetLocalUrl(const std::string& url)
{
    const std::lock_guard lock(_lock);
    _localUrl = url;
}

std::string BackendService::ownUrl() const
{
    return _localUrl.substr(0, _localUrl.find("//") + 2) + _settings.Host + _localUrl.substr(_localUrl.rfind(':'));
}

BackendService::Reply BackendService::Answer(const std::string& operation, const std::string& ticket,
                                             const std::string& address, std::string_view fields)
{
    const auto refusal = [](int status, const std::string& name, const std::string& message, Node details)
    {
        Node error = Node::MakeRecord();
        error.Add("Error", Node::Of(name));
        error.Add("ErrorMessage", Node::Of(message));
        error.Add("ErrorDetails", std::move(details));
        return Reply{status, WriteJson(error)};
    };
    try
    {
        const auto* found = std::ranges::find(operations, operation, &Operation::Name);
        if (found == std::end(operations))
            throw BackendRefusal(404, "NotFound", "There is no such operation");
        // Parsing data costs more than sending it, so clients without a login can only send a little.
        if (found->Whom == For::Anybody && fields.size() > 4096)
            throw BackendRefusal(413, "InvalidParams", "The fields are too long");
        Asker asker;
        {
            const std::lock_guard lock(_lock);
            asker = identify(found->Whom, ticket, address);
        }
        const Node body = ParseJson(fields, {}, {.Depth = 8, .Values = 50'000});

        const std::lock_guard lock(_lock);
        if (Uptime() >= _nextTidy)
        {
            _store.Tidy(Now(),
                        [this](const std::string& player)
                        {
                            return _settings.Bans.contains(player) || _settings.ReadOnlyData.contains(player) ||
                                   std::ranges::count(_settings.Administrators, player) > 0;
                        });
            _nextTidy = Uptime() + 3600;
        }
        return {200, WriteJson((this->*found->Call)(asker, BackendRequest(body)))};
    }
    catch (const BackendRefusal& error)
    {
        return refusal(error.Status, error.Name, error.what(), error.Details);
    }
    catch (const DataError& error)
    {
        return refusal(400, "InvalidParams", "The fields are not valid JSON", Node::MakeRecord());
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s failed: %s\n", operation.c_str(), error.what());
        return refusal(500, "Unknown", "The backend has failed", Node::MakeRecord());
    }
}

void BackendService::limit(BackendLimits& limits, const std::string& who, int64_t now)
{
    if (!limits.Allows(who, now))
        throw BackendRefusal(429, "TooManyRequests", "Too much is asked at once");
}

BackendService::Asker BackendService::identify(For whom, const std::string& ticket, const std::string& address)
{
    Asker asker{.Address = address};
    if (whom == For::Anybody)
    {
        limit(_limitsOfAddresses, address, Uptime());
        return asker;
    }
    asker.IsServer = whom != For::Players && Secret::Hash(ticket) == _serversHash;
    if (asker.IsServer)
        return asker;
    if (whom == For::Servers)
        throw BackendRefusal(403, "NotAuthorized", "Only game servers may ask that");
    const std::optional<std::string> player = _store.PlayerOfSession(Secret::Hash(ticket), Now());
    if (!player)
        throw BackendRefusal(401, "NotAuthenticated", "Log in first");
    limit(_limitsOfPlayers, *player, Uptime());
    refuseIfBanned(*player, address);
    asker.Player = *player;
    return asker;
}

void BackendService::refuseIfBanned(const std::string& player, const std::string& address)
{
    const std::optional<BackendRefusal> ban = banOf(player);
    if (!ban)
        return;
    if (!address.empty())
        _store.SetAddress(player, hashOf(address), Now());
    throw *ban;
}

std::optional<BackendRefusal> BackendService::banOf(const std::string& player) const
{
    const auto ban = _settings.Bans.find(player);
    if (ban == _settings.Bans.end())
        return {};
    // The reason contains what the game shows. The end of the ban is sent next to it.
    Node reason = Node::MakeRecord();
    std::string end = "Indefinite";
    for (const auto& [name, value] : ban->second.Members())
        if (name == "Until")
            end = value.Text();
        else
            reason.Add(name, value);
    constexpr int64_t unixEpoch = 621'355'968'000'000'000;
    if (const std::optional<int64_t> moment = ReadTime(end))
    {
        const int64_t left = *moment - unixEpoch - Now() * TicksPerSecond;
        if (left <= 0)
            return {};
        if (!reason.Find("NumDays")) // without it, the game would show a permanent ban
            reason.Add("NumDays", Node::Of((left + TicksPerDay - 1) / TicksPerDay));
    }
    Node details = Node::MakeRecord();
    details.Add(WriteJson(reason), Node::MakeList()).Add(Node::Of(end));
    return BackendRefusal(403, "AccountBanned", "This account is banned", std::move(details));
}

/// If players from an address repeatedly do not arrive, no places are reserved for that address for a while.
void BackendService::dropLostGames()
{
    for (const std::string& address : _games.DropLost(Uptime()))
        _limitsOfMissing.Allows(address, Uptime());
}

std::optional<std::string> BackendService::FindLevelFile(const std::string& path, const std::string& address)
{
    const std::lock_guard lock(_lock);
    if (!_limitsOfAddresses.Allows(address, Uptime()))
        return {};
    std::optional<std::string> file = Files::Within(_settings.Folder + "/Levels", path);
    return file && Files::FileExists(*file) ? file : std::nullopt;
}

std::string BackendService::HashOfLevelFile(const std::string& file)
{
    const std::lock_guard lock(_lock);
    FileHash& known = _hashesOfLevelFiles[file];
    if (const auto written = std::filesystem::last_write_time(file); known.Hash.empty() || known.Written != written)
        known = {written, Secret::Hash(Files::ReadText(file))};
    return known.Hash;
}

} // namespace tarnwick
