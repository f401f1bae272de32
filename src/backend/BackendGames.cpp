#include "backend/BackendGames.h"
#include "net/schema/OnlineModes.h"
#include <algorithm>
#include <csignal>
#include <sys/wait.h>
#include <utility>

namespace tarnwick
{

namespace
{
bool holds(const GameTags& tags, const std::string& name, const std::string& value)
{
    const auto found = tags.find(name);
    return found != tags.end() && found->second == value;
}
} // namespace

// --- One game ---

bool HostedGame::Has(const GameTags& tags) const
{
    return std::ranges::all_of(tags,
                               [this](const auto& tag)
                               {
                                   return holds(Tags, tag.first, tag.second) ||
                                          std::ranges::any_of(Seats, [&](const Seat& seat)
                                                              { return holds(seat.Tags, tag.first, tag.second); });
                               });
}

bool HostedGame::Awaits(const std::string& player) const
{
    // When a player has just lost their connection, the server may not have noticed it yet. After a public game,
    // players look for a new one instead.
    return BackendGames::IsPrivate(GameMode) &&
           (std::ranges::find(Absent, player) != Absent.end() || std::ranges::find(Players, player) != Players.end());
}

bool HostedGame::IsExcluded(const GameSearch& search) const
{
    const GameTags underWay{{"InProgress", "1"}};
    return std::ranges::any_of(search.Filter.Excludes, [&](const GameTags& tags)
                               { return Has(tags) && !(tags == underWay && Awaits(search.Player)); });
}

bool HostedGame::Passes(const GameSearch& search) const
{
    const GameTagFilter& filter = search.Filter;
    const auto has = [this](const GameTags& tags) { return Has(tags); };
    const auto namesIt = [&](const GameTags& tags) { return tags.contains("MatchID") && Has(tags); };
    // A search can only contain one code. Otherwise, it could try all of them at once.
    if (BackendGames::IsPrivate(GameMode) && !(filter.Includes.size() == 1 && namesIt(filter.Includes[0])))
        return false;
    return (filter.Includes.empty() || std::ranges::any_of(filter.Includes, has)) && !IsExcluded(search);
}

std::vector<std::string> HostedGame::Everybody() const
{
    std::vector<std::string> all = Players;
    for (const Seat& seat : Seats)
        if (std::ranges::find(all, seat.Player) == all.end())
            all.push_back(seat.Player);
    return all;
}

bool HostedGame::HasRoomFor(const std::string& player) const
{
    const std::vector<std::string> all = Everybody();
    return static_cast<int>(all.size()) < MaxPlayers || std::ranges::find(all, player) != all.end();
}

// --- All games ---

int BackendGames::MaxPlayersOf(const std::string& gameMode)
{
    const OnlineMode* mode = OnlineMode::Named(gameMode);
    return mode ? mode->MaxPlayers : 0;
}

bool BackendGames::IsPrivate(const std::string& gameMode)
{
    const OnlineMode* mode = OnlineMode::Named(gameMode);
    return mode && mode->IsInvite();
}

HostedGame* BackendGames::Find(const std::string& lobbyID)
{
    const auto found = _games.find(lobbyID);
    return found == _games.end() ? nullptr : &found->second;
}

std::vector<HostedGame*> BackendGames::Matching(const GameSearch& search)
{
    struct Match
    {
        bool HasRoom;
        size_t Players;
        HostedGame* Game;
    };
    std::vector<Match> matches; // counts the players of each game only once, as that takes longer than comparing
    for (auto& [id, game] : _games)
        if ((game.BuildVersion == search.BuildVersion || IsPrivate(search.GameMode)) &&
            game.GameMode == search.GameMode && (search.Region.empty() || game.Region == search.Region) &&
            game.Passes(search))
            matches.push_back({game.HasRoomFor(search.Player), game.Everybody().size(), &game});
    std::ranges::stable_sort(matches, std::greater(),
                             [](const Match& match) { return std::pair(match.HasRoom, match.Players); });
    std::vector<HostedGame*> games;
    for (const Match& match : matches)
        games.push_back(match.Game);
    return games;
}

HostedGame& BackendGames::Add(HostedGame game)
{
    const std::string id = game.LobbyID;
    return _games[id] = std::move(game);
}

void BackendGames::GiveUp(const std::string& lobbyID)
{
    for (const Process& each : _processes)
        if (each.LobbyID == lobbyID)
            kill(-each.Id, SIGTERM); // with everything that the command has started
    Remove(lobbyID);
}

void BackendGames::FreeSeatsOf(const std::string& player)
{
    for (auto& [id, game] : _games)
        std::erase_if(game.Seats, [&](const HostedGame::Seat& seat) { return seat.Player == player; });
}

std::vector<std::string> BackendGames::DropLost(int64_t now)
{
    if (std::exchange(_lastLook, now) == now)
        return {}; // with thousands of games, this takes longer than the rest of a request
    std::erase_if(_processes,
                  [this](const Process& each)
                  {
                      int status = 0;
                      if (waitpid(each.Id, &status, WNOHANG) == 0)
                          return false;
                      // A command that ends successfully may have started the server on another machine. A server that
                      // ends says so itself, or falls silent.
                      if (status != 0)
                          Remove(each.LobbyID);
                      return true;
                  });
    std::erase_if(_games, [now](const auto& each) { return each.second.Expires <= now; });
    std::vector<std::string> missing;
    for (auto& [id, game] : _games)
        std::erase_if(game.Seats,
                      [&](const HostedGame::Seat& seat)
                      {
                          if (seat.Expires > now)
                              return false;
                          missing.push_back(seat.Address);
                          return true;
                      });
    return missing;
}

int BackendGames::CountStartedHere() const
{
    return static_cast<int>(
        std::ranges::count_if(_games, [](const auto& each) { return each.first.starts_with(StartedHere); }));
}

int BackendGames::CountStartedFor(const std::string& address) const
{
    return static_cast<int>(
        std::ranges::count_if(_games, [&](const auto& each) { return each.second.StartedFor == address; }));
}

std::vector<const HostedGame*> BackendGames::NeverJoined() const
{
    std::vector<const HostedGame*> games;
    for (const auto& [id, game] : _games)
        if (id.starts_with(StartedHere) && !game.HasBeenJoined)
            games.push_back(&game);
    return games;
}

std::set<std::string> BackendGames::TakenPorts() const
{
    std::set<std::string> ports;
    for (const auto& [id, game] : _games)
        ports.insert(game.Address.substr(game.Address.rfind(':') + 1));
    return ports;
}

bool BackendGames::IsCodeTaken(const std::string& matchID, const std::string& besides) const
{
    return std::ranges::any_of(_games, [&](const auto& each)
                               { return each.first != besides && holds(each.second.Tags, "MatchID", matchID); });
}

} // namespace tarnwick
