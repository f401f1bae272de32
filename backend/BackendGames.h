#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

class GamePort;

using GameTags = std::map<std::string, std::string>;

/// A game must have all tags of one of the first, if there are any, and of none of the others.
struct GameTagFilter
{
    std::vector<GameTags> Includes, Excludes;
};

/// What a player looks for.
struct GameSearch
{
    std::string BuildVersion, GameMode;
    /// Empty for any.
    std::string Region;
    GameTagFilter Filter;
    /// His id.
    std::string Player;
};

/// A game server, as it has described itself; or one that is being started.
struct HostedGame
{
    std::string LobbyID, BuildVersion, GameMode, Region;
    int MaxPlayers = 0;
    /// "host:port"; empty until it listens.
    std::string Address;
    GameTags Tags;
    std::vector<std::string> Players;
    /// Players of a private match who have left it, and may come back.
    std::vector<std::string> Absent;
    /// Players who are on their way, and the tags that they will bring.
    struct Seat
    {
        std::string Player;
        GameTags Tags;
        int64_t Expires = 0;
        /// From where he asked.
        std::string Address;
    };
    std::vector<Seat> Seats;
    /// From when it listens.
    static constexpr int64_t SecondsToCome = 10;
    /// When it is taken for lost, unless it says something before.
    int64_t Expires = 0;
    int64_t Started = 0;
    /// From where the player asked for whom it was started; empty if that was not here, or before a restart.
    std::string StartedFor;
    /// While it is being started here.
    std::shared_ptr<const GamePort> Port;

    bool Has(const GameTags& tags) const;
    bool Passes(const GameSearch& search) const;
    /// He does not want it, by one of its tags. That it is under way is no hindrance for those who belong to it.
    bool IsExcluded(const GameSearch& search) const;
    bool Awaits(const std::string& player) const;
    /// With those on their way, each once.
    std::vector<std::string> Everybody() const;
    bool HasRoomFor(const std::string& player) const;
};

/// The games that are open now. They live in memory only: every server tells of itself again and again.
class BackendGames
{
public:
    /// 0 for no online mode. What follows an underscore is a platform, and is not looked at.
    static int MaxPlayersOf(const std::string& gameMode);
    /// Joined by a code, and found by nobody who does not name it.
    static bool IsPrivate(const std::string& gameMode);
    /// The ids of games that this backend starts, now or before a restart, begin so.
    static constexpr std::string_view StartedHere = "started-";

    HostedGame* Find(const std::string& lobbyID);
    /// The fullest first.
    std::vector<HostedGame*> Matching(const GameSearch& search);
    HostedGame& Add(HostedGame game);
    void Remove(const std::string& lobbyID) { _games.erase(lobbyID); }
    /// He goes elsewhere.
    void FreeSeatsOf(const std::string& player);
    /// Its end is noticed: a game ends with it, or could not be started.
    void Watch(int process, const std::string& lobbyID) { _processes.emplace_back(process, lobbyID); }
    /// Games that have ended or fallen silent, and seats of players who did not come. Returns from where those had
    /// asked.
    std::vector<std::string> DropLost(int64_t now);
    int CountStartedHere() const;
    int CountStartedFor(const std::string& address) const;
    bool IsAddressTaken(const std::string& address) const;
    bool IsCodeTaken(const std::string& matchID, const std::string& besides) const;

private:
    std::map<std::string, HostedGame> _games;
    std::vector<std::pair<int, std::string>> _processes;
};

} // namespace tarnwick
