#include "backend/BackendService.h"
#include "backend/GameCommand.h"
#include "backend/GamePort.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>

namespace tarnwick
{

namespace
{
constexpr int64_t secondsToStart = 60, secondsToJoin = 5, secondsOfTicket = 60;
constexpr std::string_view onlyRegion = "EUWest";

/// The text becomes part of a command, which can be a script.
bool isPlain(const std::string& word)
{
    return std::ranges::all_of(word, [](unsigned char letter)
                               { return std::isalnum(letter) || letter == '_' || letter == '-'; });
}

/// Chooses a challenge for a new server from those that the player accepts. Empty if they accept any.
std::string wantedChallenge(const GameTagFilter& filter)
{
    std::vector<std::string> challenges;
    for (const GameTags& tags : filter.Includes)
        if (const auto found = tags.find("ChallengeID"); found != tags.end())
            challenges.push_back(found->second);
    if (challenges.empty())
        return {};
    const std::string& one = challenges[std::stoul(Secret::New().substr(0, 4), nullptr, 16) % challenges.size()];
    if (!isPlain(one))
        throw BackendRefusal(400, "InvalidParams", "There is no such challenge");
    return one;
}

/// Returns the tags that the game gets when the player joins. They contain the player and everyone they have blocked.
GameTags tagsThatHeBrings(const std::string& player, const GameTagFilter& filter)
{
    GameTags brought;
    for (const GameTags& tags : filter.Excludes)
        for (const auto& [name, value] : tags)
            if (value == "Joined")
                brought[name] = "Blocked";
    brought[player] = "Joined";
    return brought;
}

/// The game asks the player to update when it reads this message.
BackendRefusal otherVersion(const std::string& version)
{
    return {409, "BuildNotFound", "Game mode not found in the version " + version};
}
} // namespace

Node BackendService::getGameServerRegions(const Asker&, const BackendRequest&)
{
    Node answer = Node::MakeRecord();
    Node& regions = answer.Add("Regions", Node::MakeList());
    const auto add = [&](const std::string& name, const std::string& pingAddress, bool isAvailable)
    {
        Node& region = regions.Add(Node::MakeRecord());
        region.Add("Region", Node::Of(name));
        region.Add("PingAddress", Node::Of(pingAddress.empty() ? Url() + "/" : pingAddress));
        region.Add("Available", Node::Of(isAvailable));
    };
    for (const BackendSettings::ServerRegion& region : _settings.Regions)
        add(region.Name, region.PingAddress, region.IsAvailable);
    if (_settings.Regions.empty())
        add(std::string(onlyRegion), {}, true);
    return answer;
}

GameSearch BackendService::readSearch(const Asker& asker, const BackendRequest& request)
{
    GameSearch search{.BuildVersion = request.Text("BuildVersion", 50),
                      .GameMode = request.Text("GameMode", 50),
                      .Region = _settings.Regions.empty() ? "" : request.Text("Region", 50),
                      .Filter = request.Filter("TagFilter"),
                      .Player = asker.Player};
    if (BackendGames::MaxPlayersOf(search.GameMode) == 0 || !isPlain(search.GameMode))
        throw BackendRefusal(400, "InvalidParams", "Game mode not found");
    if (BackendGames::IsPrivate(search.GameMode))
        limit(_limitsOfCodes, asker.Address, Uptime()); // codes are short
    return search;
}

Node BackendService::matchmake(const Asker& asker, const BackendRequest& request)
{
    const GameSearch search = readSearch(asker, request);
    const std::string lobbyID = request.Text("LobbyId", 100);
    dropLostGames();
    _games.FreeSeatsOf(asker.Player);

    HostedGame* game = nullptr;
    std::string status = "GameNotFound";
    if (!lobbyID.empty())
    {
        game = _games.Find(lobbyID);
        const bool isIt = game && game->GameMode == search.GameMode;
        if (!isIt || game->IsExcluded(search))
        {
            status = isIt ? "SessionClosed" : status;
            game = nullptr;
        }
        else if (!game->HasRoomFor(asker.Player))
        {
            status = "NoAvailableSlots";
            game = nullptr;
        }
    }
    else
    {
        const std::vector<HostedGame*> found = _games.Matching(search);
        if (!found.empty() && found[0]->HasRoomFor(asker.Player))
            game = found[0];
        if (!game && request.Flag("StartNewIfNoneFound"))
            game = &startGame(asker, search);
    }
    if (game && game->BuildVersion != search.BuildVersion)
        throw otherVersion(game->BuildVersion);
    Node answer = Node::MakeRecord();
    answer.Add("Status", Node::Of(game ? std::string("Complete") : status));
    if (!game)
        return answer;

    const std::string ticket = Secret::New();
    _store.AddMatchTicket(Secret::Hash(ticket), game->LobbyID, asker.Player, Now() + secondsOfTicket);
    if (_limitsOfMissing.WouldAllow(asker.Address, Uptime()))
        game->Seats.push_back({asker.Player, tagsThatHeBrings(asker.Player, search.Filter),
                               Uptime() + (game->Address.empty() ? secondsToStart : HostedGame::SecondsToCome),
                               asker.Address});
    const std::string host = game->Address.substr(0, game->Address.rfind(':'));
    answer.Add("LobbyID", Node::Of(game->LobbyID));
    answer.Add("Ticket", Node::Of(ticket));
    answer.Add("ServerIPV4Address", Node::Of(host));
    answer.Add("ServerPublicDNSName", Node::Of(host));
    answer.Add("Region", Node::Of(game->Region));
    return answer;
}

/// Among the servers that nobody has joined, this is one of the address that has started most of them lately, and of
/// those the oldest. So whoever keeps starting servers cannot keep others from getting one. An address that has started
/// several in vain must wait, because each start slows down the matches on this machine. Anybody else gets the time to
/// join the server that was started for them.
const HostedGame* BackendService::findUnneeded(const Asker& asker) const
{
    const auto count = [this](const std::string& address)
    { return std::ceil(_startedInVain.CountOf(address, Uptime())); };
    const double own = count(asker.Address);
    std::vector<const HostedGame*> unused = _games.NeverJoined();
    std::erase_if(unused, [&](const HostedGame* game)
                  { return count(game->StartedFor) < 2 && Uptime() - game->Started < secondsToJoin; });
    const auto found = std::ranges::max_element(
        unused, {}, [&](const HostedGame* game) { return std::pair(count(game->StartedFor), -game->Started); });
    return found != unused.end() && own < 2 && own < count((*found)->StartedFor) ? *found : nullptr;
}

HostedGame& BackendService::startGame(const Asker& asker, const GameSearch& search)
{
    const auto free = std::ranges::find(_settings.Regions, search.Region, &BackendSettings::ServerRegion::Name);
    const bool isThere = _settings.Regions.empty() || (free != _settings.Regions.end() && free->IsAvailable);
    if (!_settings.BuildVersion.empty() && search.BuildVersion != _settings.BuildVersion)
        throw otherVersion(_settings.BuildVersion);
    if (!isThere)
        throw BackendRefusal(409, "RegionNotFound", "There are no servers in the region " + search.Region);
    // Accounts are free, so the number of games is limited by address, not by player.
    const bool hasHisShare = _games.CountStartedFor(asker.Address) >= (_settings.MostGames + 1) / 2;
    const bool areAllTaken = _games.CountStartedHere() >= _settings.MostGames;
    const HostedGame* unneeded = areAllTaken ? findUnneeded(asker) : nullptr;
    if (_settings.StartGame.empty() || (areAllTaken && !unneeded) || hasHisShare)
        throw BackendRefusal(503, "ServiceUnavailable", "There are no free game servers");
    limit(_limitsOfStarts, asker.Player, Uptime());

    HostedGame game{.LobbyID = std::string(BackendGames::StartedHere) + Secret::New().substr(0, 32),
                    .BuildVersion = search.BuildVersion,
                    .GameMode = search.GameMode,
                    .Region = search.Region.empty() ? std::string(onlyRegion) : search.Region,
                    .MaxPlayers = BackendGames::MaxPlayersOf(search.GameMode),
                    .Expires = Uptime() + secondsToStart,
                    .Started = Uptime(),
                    .StartedFor = asker.Address};
    const std::set<std::string> taken = _games.TakenPorts();
    const int ports = _settings.GamePorts();
    int port = 0;
    for (int tries = 0; tries < ports && !game.Port; ++tries)
    {
        port = _settings.FirstGamePort + _portsUsed++ % ports;
        if (!taken.contains(ToText(port)))
            game.Port = GamePort::TryHold(port);
    }
    if (!game.Port)
        throw BackendRefusal(503, "ServiceUnavailable", "There are no free game servers");
    std::vector<std::string> words = _settings.StartGame;
    words.push_back("-game_mode=" + game.GameMode);
    words.push_back("--listen=" + GamePort::HostToListenAt(_gameHost) + ":" + ToText(port));
    words.push_back("--address=" + _gameHost + ":" + ToText(port));
    // Many routers at home do not let a machine reach itself by its public address. Another command than our own server
    // may start the game on another machine. If there is a web server in front, only its certificate must be valid.
    std::error_code notFound;
    const bool isHere = std::filesystem::equivalent(words[0], _settings.GameServer, notFound);
    const bool isDirect = isHere && (_settings.Url.empty() || _localUrl.starts_with("http:"));
    words.push_back("--backend=" + (isDirect ? ownUrl() : Url()));
    if (isDirect)
        words.push_back("--backend-at=" + _localUrl.substr(_localUrl.find("//") + 2));
    words.push_back("--secret=" + SecretFile());
    words.push_back("--lobby=" + game.LobbyID);
    words.push_back("--region=" + game.Region);
    if (const std::string challenge = wantedChallenge(search.Filter); !challenge.empty())
    {
        game.Tags["ChallengeID"] = challenge;
        words.push_back("--challenge=" + challenge);
    }
    const int process = StartGameCommand(words);
    _games.Watch(process, game);
    _startedInVain.Allows(asker.Address, Uptime());
    if (unneeded)
        _games.GiveUp(std::string(unneeded->LobbyID));
    return _games.Add(std::move(game));
}

Node BackendService::getSessionList(const Asker&, const BackendRequest& request)
{
    dropLostGames();
    const HostedGame* game = _games.Find(request.Text("LobbyID", 100));
    if (!game)
        throw BackendRefusal(404, "GameNotFound", "This game has ended, or could not be started");
    Node answer = Node::MakeRecord();
    Node& sessions = answer.Add("Sessions", Node::MakeList());
    if (!game->Address.empty())
    {
        Node& session = sessions.Add(Node::MakeRecord());
        session.Add("HostName", Node::Of(game->LobbyID));
        session.Add("Address", Node::Of(game->Address));
    }
    return answer;
}

Node BackendService::getCurrentGames(const Asker& asker, const BackendRequest& request)
{
    dropLostGames();
    std::vector<HostedGame*> found = _games.Matching(readSearch(asker, request));
    // If all servers are in the same place, each counts as being in the player's preferred region.
    const std::string wanted = _settings.Regions.empty() ? request.Text("Region", 50) : "";
    found.resize(std::min<size_t>(found.size(), 100));
    Node answer = Node::MakeRecord();
    answer.Add("GameCount", Node::Of(int64_t(found.size())));
    Node& games = answer.Add("Games", Node::MakeList());
    for (const HostedGame* each : found)
    {
        Node& game = games.Add(Node::MakeRecord());
        game.Add("LobbyID", Node::Of(each->LobbyID));
        game.Add("GameMode", Node::Of(each->GameMode));
        game.Add("MaxPlayers", Node::Of(int64_t(each->MaxPlayers)));
        Node& players = game.Add("PlayerUserIds", Node::MakeList());
        for (const std::string& player : each->Everybody())
            if (player != asker.Player || !each->Awaits(player)) // the player's own place is free for them
                players.Add(Node::Of(player));
        game.Add("Region", Node::Of(wanted.empty() ? each->Region : wanted));
        game.Add("RunTime", Node::Of(Uptime() - each->Started));
    }
    return answer;
}

} // namespace tarnwick
