#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

class GamePort;

using GameTags = std::map<std::string, std::string>;

/// A game matches if it has all tags of at least one entry in Includes, or if Includes is empty. It must not have all
/// tags of any entry in Excludes.
struct GameTagFilter
{
    std::vector<GameTags> Includes, Excludes;
};

/// The kind of game that a player is looking for.
struct GameSearch
{
    std::string BuildVersion, GameMode;
    /// Empty for any region.
    std::string Region;
    GameTagFilter Filter;
    /// The player's id.
    std::string Player;
};

/// A registered game server, or one that is being started.
struct HostedGame
{
    std::string LobbyID, BuildVersion, GameMode, Region;
    int MaxPlayers = 0;
    /// "host:port"; empty until the server accepts clients.
    std::string Address;
    GameTags Tags;
    std::vector<std::string> Players;
    /// Players who have left a private match and can return.
    std::vector<std::string> Absent;
    /// A place reserved for a player who is about to join, and the tags that the game will get from them.
    struct Seat
    {
        std::string Player;
        GameTags Tags;
        int64_t Expires = 0;
        /// The address from which the player asked.
        std::string Address;
    };
    std::vector<Seat> Seats;
    /// After the server has started to accept clients.
    static constexpr int64_t SecondsToCome = 10;
    /// The time at which the game counts as lost, unless its server reports again before.
    int64_t Expires = 0;
    int64_t Started = 0;
    /// The address of the player for whom the server was started. Empty if it was not started here, or if the backend
    /// has been restarted since.
    std::string StartedFor;
    bool HasBeenJoined = false;
    /// Reserved while the server is being started here.
    std::shared_ptr<const GamePort> Port;

    bool Has(const GameTags& tags) const;
    bool Passes(const GameSearch& search) const;
    /// True if the search excludes one of the game's tags. Players who belong to a match can return to it while it is
    /// in progress.
    bool IsExcluded(const GameSearch& search) const;
    bool Awaits(const std::string& player) const;
    /// Includes the players who are about to join. Each player is listed once.
    std::vector<std::string> Everybody() const;
    bool HasRoomFor(const std::string& player) const;
};

/// The games that are currently open. They are only kept in memory, because every server registers again every few
/// seconds.
class BackendGames
{
public:
    /// Returns 0 if there is no such online mode. An underscore and everything after it name a platform, and are
    /// ignored.
    static int MaxPlayersOf(const std::string& gameMode);
    /// True for modes whose games are joined by a code, and can only be found with it.
    static bool IsPrivate(const std::string& gameMode);
    /// The ids of games started by this backend begin with this text, also after a restart.
    static constexpr std::string_view StartedHere = "started-";

    HostedGame* Find(const std::string& lobbyID);
    /// Games with a place for the player come first, and fuller ones before emptier ones. Private games are also found
    /// if they have another version, so that the player can be told.
    std::vector<HostedGame*> Matching(const GameSearch& search);
    HostedGame& Add(HostedGame game);
    void Remove(const std::string& lobbyID) { _games.erase(lobbyID); }
    /// Also ends its server. If that runs on another machine, it ends when it reports the game again.
    void GiveUp(const std::string& lobbyID);
    /// Call it when the player chooses another game.
    void FreeSeatsOf(const std::string& player);
    /// Observes the process that runs or starts a game, so that DropLost can remove the game when it has ended. Its
    /// port stays reserved until then.
    void Watch(int process, const HostedGame& game) { _processes.push_back({process, game.LobbyID, game.Port}); }
    /// Removes games that have ended or stopped reporting, and places whose players did not arrive. Returns the
    /// addresses of those players. Does nothing if it has already been called in this second.
    std::vector<std::string> DropLost(int64_t now);
    int CountStartedHere() const;
    int CountStartedFor(const std::string& address) const;
    /// The games that were started here, but that no player has joined yet.
    std::vector<const HostedGame*> NeverJoined() const;
    /// The ports that games use, on any machine: the command that starts games can choose one.
    std::set<std::string> TakenPorts() const;
    bool IsCodeTaken(const std::string& matchID, const std::string& besides) const;

private:
    std::map<std::string, HostedGame> _games;
    struct Process
    {
        int Id;
        std::string LobbyID;
        std::shared_ptr<const GamePort> Port;
    };
    std::vector<Process> _processes;
    int64_t _lastLook = -1;
};

} // namespace tarnwick
