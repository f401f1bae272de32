#include "backend/BackendService.h"
#include "engine/base/Secret.h"
#include <algorithm>
#include <cstdio>
#include <ranges>

namespace tarnwick
{

namespace
{
/// Game servers register again every few seconds. After this time without a sign of them, they count as lost.
constexpr int64_t secondsOfSilence = 20;

constexpr size_t mostBlocked = 1000;

/// Players write their own block lists, which become tags of their games. So only valid ids are accepted.
bool isPlayerID(const Node& id)
{
    return id.Text().size() == 16 && id.Text().find_first_not_of("0123456789abcdef") == std::string::npos;
}

/// Returns the latest ids in a block list stored by the game. Empty if the list is invalid.
std::vector<std::string> blockedBy(const std::map<std::string, BackendStore::Datum>& data)
{
    std::vector<std::string> blocked;
    const auto stored = data.find("BlockList");
    if (stored == data.end())
        return blocked;
    try
    {
        const Node list = ParseJson(stored->second.Value);
        if (const Node* entries = list.Find("BlockList"))
            for (const Node& entry : entries->Items() | std::views::reverse | std::views::take(mostBlocked))
                if (const Node* id = entry.Find("PlayfabId"); id && isPlayerID(*id))
                    blocked.push_back(id->Text());
    }
    catch (const DataError&)
    {
    }
    return blocked;
}
} // namespace

Node BackendService::registerGame(const Asker&, const BackendRequest& request)
{
    dropLostGames();
    HostedGame told{.LobbyID = request.Text("LobbyID", 100),
                    .BuildVersion = request.Text("BuildVersion", 50),
                    .GameMode = request.Text("GameMode", 50),
                    .Region = request.Text("Region", 50),
                    .MaxPlayers = int(request.Whole("MaxPlayers", 0, 1000)),
                    .Address = request.Text("Address"),
                    .Tags = request.Tags("Tags"),
                    .Players = request.Texts("PlayerUserIds"),
                    .Absent = request.Texts("AbsentUserIds"),
                    .Expires = Uptime() + secondsOfSilence,
                    .Started = Uptime() - request.Whole("RunTime", 0, 1'000'000'000)};
    if (told.Address.starts_with(':')) // a server on this machine, whose address can have changed since its start
        told.Address = _gameHost + told.Address;
    // Players can block others at any time, so their lists are read again for each report.
    std::vector<std::string> joined;
    for (const auto& [name, value] : told.Tags)
        if (value == "Joined")
            joined.push_back(name);
    for (const std::string& player : joined)
        for (const std::string& other : blockedBy(_store.UserData(player)))
            told.Tags.emplace(other, "Blocked");
    if (told.LobbyID.empty())
        told.LobbyID = Secret::New().substr(0, 32);
    const HostedGame* known = _games.Find(told.LobbyID);
    told.HasBeenJoined = !told.Players.empty() || !told.Absent.empty() || (known && known->HasBeenJoined);
    if (known)
    {
        told.StartedFor = known->StartedFor;
        if (told.HasBeenJoined && !known->HasBeenJoined)
            _startedInVain.TakeBack(told.StartedFor);
        std::ranges::copy_if(known->Seats, std::back_inserter(told.Seats),
                             [&](const HostedGame::Seat& seat)
                             { return std::ranges::find(told.Players, seat.Player) == told.Players.end(); });
        if (known->Address.empty() && !told.Address.empty())
            for (HostedGame::Seat& seat : told.Seats)
                seat.Expires = Uptime() + HostedGame::SecondsToCome;
    }
    const auto code = told.Tags.find("MatchID");
    Node answer = Node::MakeRecord();
    answer.Add("LobbyID", Node::Of(told.LobbyID));
    answer.Add("IsMatchIDTaken", Node::Of(code != told.Tags.end() && _games.IsCodeTaken(code->second, told.LobbyID)));
    Node& banned = answer.Add("BannedUserIds", Node::MakeList());
    for (const std::string& player : told.Players)
        if (banOf(player))
            banned.Add(Node::Of(player));
    // While a host updates the game, the command can already start the new version, in which the waiting players cannot
    // play.
    const bool isOtherVersion = known && known->Address.empty() && known->BuildVersion != told.BuildVersion;
    if (isOtherVersion)
        std::fprintf(stderr, "A game server has version %s, but the players who wait for it have another one\n",
                     told.BuildVersion.c_str());
    // If the backend has been restarted, it must get to know its servers again.
    const bool isGivenUp = !known && !told.HasBeenJoined && told.LobbyID.starts_with(BackendGames::StartedHere) &&
                           _games.CountStartedHere() >= _settings.MostGames;
    answer.Add("MustEnd", Node::Of(isGivenUp || isOtherVersion));
    if (isOtherVersion)
        _games.Remove(told.LobbyID);
    else if (!isGivenUp)
        _games.Add(std::move(told));
    return answer;
}

Node BackendService::endGame(const Asker&, const BackendRequest& request)
{
    _games.Remove(request.Text("LobbyID", 100));
    return Node::MakeRecord();
}

Node BackendService::redeemMatchmakerTicket(const Asker&, const BackendRequest& request)
{
    const std::string lobbyID = request.Text("LobbyID", 100);
    const std::optional<std::string> player =
        _store.TakeMatchTicket(Secret::Hash(request.Text("Ticket", 500)), lobbyID, Now());
    if (!player)
        throw BackendRefusal(403, "MatchmakerTicketInvalid", "This ticket opens nothing here, or not any more");
    refuseIfBanned(*player, {});
    limit(_limitsOfJoins, *player + " " + lobbyID, Uptime());
    constexpr int64_t storefront = 5; // a LoginIdentityProvider without a badge
    Node answer = Node::MakeRecord();
    answer.Add("PlayFabId", Node::Of(*player));
    answer.Add("DisplayName", Node::Of(_store.DisplayNameOf(*player)));
    answer.Add("PlatformID", Node::Of(storefront));
    answer.Add("LastBotStandingWins", Node::Of(_store.Statistic(*player, "LastBotStandingWinsLive")));
    answer.Add("IsAdministrator", Node::Of(std::ranges::count(_settings.Administrators, *player) > 0));
    if (const auto own = _settings.ReadOnlyData.find(*player); own != _settings.ReadOnlyData.end())
        if (const auto emotes = own->second.find("exclusiveEmotes"); emotes != own->second.end())
            answer.Add("ExclusiveEmotes", Node::Of(emotes->second));
    return answer;
}

Node BackendService::increasePlayerStatistic(const Asker&, const BackendRequest& request)
{
    const std::string player = request.Text("PlayFabId"), name = request.Text("StatisticName");
    if (player.empty() || name.empty())
        throw BackendRefusal(400, "InvalidParams", "Whose statistic, and which?");
    _store.IncreaseStatistic(player, name, request.Whole("Value", -1'000'000, 1'000'000), request.Text("ReportId", 100),
                             Now());
    return Node::MakeRecord();
}

} // namespace tarnwick
