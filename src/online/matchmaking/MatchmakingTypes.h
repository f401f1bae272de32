#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "online/Backend.h"
#include <optional>

namespace tarnwick
{

// Requests to the backend about games, and their results.

/// The locations of servers.
enum class BackendRegion : int
{
    USCentral,
    USEast,
    EUWest,
    Singapore,
    Japan,
    Brazil,
    Australia
};

/// Selects the games that have at least one of the tags in `Includes`, if there are any, and none of those in
/// `Excludes`.
struct TagFilter
{
    /// Pairs of name and value.
    using Tags = std::vector<std::pair<std::string, std::string>>;
    Tags Includes, Excludes;

    /// Games with this tag can no longer be joined.
    static Tags::value_type GetExludeTagsDictionary_DontJoinGamesInProgress() { return {"InProgress", "1"}; }
    /// Returns a tag that no game has.
    static Tags::value_type GetFakeIncludeDictionary();

    Node Fields() const;
};

struct MatchmakeRequest
{
    std::string BuildVersion, GameMode;
    /// The id of a specific game; empty for any.
    std::string LobbyId;
    std::optional<BackendRegion> Region;
    bool StartNewIfNoneFound = false;
    tarnwick::TagFilter TagFilter;
};

struct MatchmakeResult
{
    std::string Status, LobbyID, Ticket, ServerIPV4Address, ServerPublicDNSName;
    std::optional<BackendRegion> Region;

    bool IsComplete() const { return Status == "Complete"; }
    /// The requested region. Without one, it is derived from the server's host name.
    BackendRegion RegionOfServer() const;
    static void Describe(TypeOf<MatchmakeResult>& type);
};

/// A game in progress.
struct GameInfo
{
    std::string LobbyID, GameMode;
    std::optional<int> MaxPlayers;
    std::vector<std::string> PlayerUserIds;
    std::optional<BackendRegion> Region;
    /// In seconds.
    double RunTime = 0;

    static void Describe(TypeOf<GameInfo>& type);
};

/// A region in which the backend has servers.
struct GameServerRegion
{
    std::optional<BackendRegion> Region;
    /// True if new games can be started there.
    bool Available = false;
    /// "http://host/". The content of the response does not matter: the time that it takes shows how far away the
    /// region is.
    std::string PingAddress;

    static void Describe(TypeOf<GameServerRegion>& type);
};

/// The requests. Exactly one of the two callbacks is called, in a later frame.
namespace Matchmaking
{
using OnError = Callback<const BackendAnswer&>;

void Matchmake(const MatchmakeRequest& request, Callback<const MatchmakeResult&> onSuccess, OnError onError);
/// If a region is given, only finds games there.
void GetCurrentGames(const std::string& buildVersion, const std::string& gameMode, const TagFilter& filter,
                     Callback<const std::vector<GameInfo>&> onSuccess, OnError onError,
                     std::optional<BackendRegion> region = {});
void GetGameServerRegions(const std::string& buildVersion, Callback<const std::vector<GameServerRegion>&> onSuccess,
                          OnError onError);
/// Calls back with "host:port" of the game's server, or with an empty text while the server is not ready.
void GetServerAddress(const std::string& lobbyID, Callback<const std::string&> onSuccess, OnError onError);
/// Stores an event for the operators of the backend.
void WritePlayerEvent(const std::string& eventName, Node body);
} // namespace Matchmaking

} // namespace tarnwick
