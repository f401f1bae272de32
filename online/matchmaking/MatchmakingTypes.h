#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "online/Backend.h"
#include <optional>

namespace tarnwick
{

// What the backend is asked about games, and what it answers.

/// Where servers stand.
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

/// Which games come into question: those with all the tags of `Includes`, and none of `Excludes`.
struct TagFilter
{
    /// Names and values.
    using Tags = std::vector<std::pair<std::string, std::string>>;
    Tags Includes, Excludes;

    /// Of games that nobody can join any more.
    static Tags::value_type GetExludeTagsDictionary_DontJoinGamesInProgress() { return {"InProgress", "1"}; }
    /// A tag that no game has.
    static Tags::value_type GetFakeIncludeDictionary();

    Node Fields() const;
};

struct MatchmakeRequest
{
    std::string BuildVersion, GameMode;
    /// The only game that will do; empty for any.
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
    /// The one that was asked for, else what the server's name tells.
    BackendRegion RegionOfServer() const;
    static void Describe(TypeOf<MatchmakeResult>& type);
};

/// A game that is being played.
struct GameInfo
{
    std::string LobbyID, GameMode;
    std::optional<int> MaxPlayers;
    std::vector<std::string> PlayerUserIds;
    std::optional<BackendRegion> Region;
    /// Seconds.
    double RunTime = 0;

    static void Describe(TypeOf<GameInfo>& type);
};

/// A region that the backend has servers in.
struct GameServerRegion
{
    std::optional<BackendRegion> Region;
    /// For new games.
    bool Available = false;
    /// "http://host/": whatever it answers, the time that takes tells how far it is.
    std::string PingAddress;

    static void Describe(TypeOf<GameServerRegion>& type);
};

/// The questions themselves. Exactly one of the two answers follows, in a later frame.
namespace Matchmaking
{
using OnError = Callback<const BackendAnswer&>;

void Matchmake(const MatchmakeRequest& request, Callback<const MatchmakeResult&> onSuccess, OnError onError);
/// With a region only those there.
void GetCurrentGames(const std::string& buildVersion, const std::string& gameMode, const TagFilter& filter,
                     Callback<const std::vector<GameInfo>&> onSuccess, OnError onError,
                     std::optional<BackendRegion> region = {});
void GetGameServerRegions(const std::string& buildVersion, Callback<const std::vector<GameServerRegion>&> onSuccess,
                          OnError onError);
/// "host:port" of the server that leads that game; empty while it is not ready yet.
void GetServerAddress(const std::string& lobbyID, Callback<const std::string&> onSuccess);
/// A note for those who run the backend.
void WritePlayerEvent(const std::string& eventName, Node body);
} // namespace Matchmaking

} // namespace tarnwick
