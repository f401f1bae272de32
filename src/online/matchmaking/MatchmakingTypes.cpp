#include "online/matchmaking/MatchmakingTypes.h"
#include "engine/base/Guid.h"

namespace tarnwick
{

namespace
{
struct CurrentGames
{
    int GameCount = 0;
    std::vector<GameInfo> Games;

    static void Describe(TypeOf<CurrentGames>& type)
    {
        type.Field("GameCount", &CurrentGames::GameCount);
        type.Field("Games", &CurrentGames::Games);
    }
};

struct RegionList
{
    std::vector<GameServerRegion> Regions;

    static void Describe(TypeOf<RegionList>& type) { type.Field("Regions", &RegionList::Regions); }
};

struct ListedSession
{
    std::string HostName, Address;

    static void Describe(TypeOf<ListedSession>& type)
    {
        type.Field("HostName", &ListedSession::HostName);
        type.Field("Address", &ListedSession::Address);
    }
};

struct SessionList
{
    std::vector<ListedSession> Sessions;

    static void Describe(TypeOf<SessionList>& type) { type.Field("Sessions", &SessionList::Sessions); }
};

/// An invalid answer is treated as an error of the backend.
template <class Result, class Take>
void ask(std::string_view operation, Node fields, Take take, Matchmaking::OnError onError)
{
    Backend::Call(operation, std::move(fields),
                  Callback<const BackendAnswer&>(
                      [take = std::move(take), onError = std::move(onError)](const BackendAnswer& answer)
                      {
                          std::optional<Result> result;
                          BackendAnswer refusal = answer;
                          if (!answer.HasFailed())
                              try
                              {
                                  result = answer.Read<Result>();
                              }
                              catch (const DataError& error)
                              {
                                  refusal.Error = BackendError::Unknown;
                                  refusal.ErrorName = "Unknown";
                                  refusal.ErrorMessage = error.what();
                              }
                          if (result)
                              take(*result);
                          else
                              onError(refusal);
                      }));
}

Node tagNodes(const TagFilter::Tags& tags)
{
    Node list = Node::MakeList();
    for (const auto& [name, value] : tags)
        list.Add(Backend::Fields({{"Data", Backend::Fields({{name, Node::Of(value)}})}}));
    return list;
}
} // namespace

TagFilter::Tags::value_type TagFilter::GetFakeIncludeDictionary() { return {"DoNotMatchWithAnyServer", NewGuid()}; }

Node TagFilter::Fields() const
{
    Node fields = Node::MakeRecord();
    if (!Includes.empty())
        fields.Add("Includes", tagNodes(Includes));
    if (!Excludes.empty())
        fields.Add("Excludes", tagNodes(Excludes));
    return fields;
}

BackendRegion MatchmakeResult::RegionOfServer() const
{
    static constexpr std::pair<std::string_view, BackendRegion> serverHostnamePartToRegions[] = {
        {"compute-1", BackendRegion::USEast},     {"ap-southeast-2", BackendRegion::Australia},
        {"sa-east-1", BackendRegion::Brazil},     {"eu-west-1", BackendRegion::EUWest},
        {"ap-northeast-1", BackendRegion::Japan}, {"ap-southeast-1", BackendRegion::Singapore}};
    if (Region)
        return *Region;
    for (const auto& [part, region] : serverHostnamePartToRegions)
        if (ServerPublicDNSName.find(part) != std::string::npos)
            return region;
    return BackendRegion::USEast;
}

void MatchmakeResult::Describe(TypeOf<MatchmakeResult>& type)
{
    using T = MatchmakeResult;
    type.Field("Status", &T::Status);
    type.Field("LobbyID", &T::LobbyID);
    type.Field("Ticket", &T::Ticket);
    type.Field("ServerIPV4Address", &T::ServerIPV4Address);
    type.Field("ServerPublicDNSName", &T::ServerPublicDNSName);
    type.Field("Region", &T::Region);
}

void GameInfo::Describe(TypeOf<GameInfo>& type)
{
    using T = GameInfo;
    type.Field("LobbyID", &T::LobbyID);
    type.Field("GameMode", &T::GameMode);
    type.Field("MaxPlayers", &T::MaxPlayers);
    type.Field("PlayerUserIds", &T::PlayerUserIds);
    type.Field("Region", &T::Region);
    type.Field("RunTime", &T::RunTime);
}

void GameServerRegion::Describe(TypeOf<GameServerRegion>& type)
{
    using T = GameServerRegion;
    type.Field("Region", &T::Region);
    type.Field("Available", &T::Available);
    type.Field("PingAddress", &T::PingAddress);
}

void Matchmaking::Matchmake(const MatchmakeRequest& request, Callback<const MatchmakeResult&> onSuccess,
                            OnError onError)
{
    Node fields = Backend::Fields({{"BuildVersion", Node::Of(request.BuildVersion)},
                                   {"GameMode", Node::Of(request.GameMode)},
                                   {"StartNewIfNoneFound", Node::Of(request.StartNewIfNoneFound)},
                                   {"TagFilter", request.TagFilter.Fields()}});
    if (!request.LobbyId.empty())
        fields.Add("LobbyId", Node::Of(request.LobbyId));
    if (request.Region)
        fields.Add("Region", Node::Of(EnumName(*request.Region)));
    ask<MatchmakeResult>(
        "Matchmake", std::move(fields),
        [onSuccess = std::move(onSuccess), region = request.Region](MatchmakeResult& result)
        {
            if (region)
                result.Region = region;
            onSuccess(result);
        },
        std::move(onError));
}

void Matchmaking::GetCurrentGames(const std::string& buildVersion, const std::string& gameMode, const TagFilter& filter,
                                  Callback<const std::vector<GameInfo>&> onSuccess, OnError onError,
                                  std::optional<BackendRegion> region)
{
    Node fields = Backend::Fields(
        {{"BuildVersion", Node::Of(buildVersion)}, {"GameMode", Node::Of(gameMode)}, {"TagFilter", filter.Fields()}});
    if (region)
        fields.Add("Region", Node::Of(EnumName(*region)));
    ask<CurrentGames>(
        "GetCurrentGames", std::move(fields),
        [onSuccess = std::move(onSuccess)](CurrentGames& result)
        {
            if (result.GameCount <= 0)
                result.Games.clear();
            onSuccess(result.Games);
        },
        std::move(onError));
}

void Matchmaking::GetGameServerRegions(const std::string& buildVersion,
                                       Callback<const std::vector<GameServerRegion>&> onSuccess, OnError onError)
{
    ask<RegionList>(
        "GetGameServerRegions", Backend::Fields({{"BuildVersion", Node::Of(buildVersion)}}),
        [onSuccess = std::move(onSuccess)](const RegionList& result) { onSuccess(result.Regions); },
        std::move(onError));
}

void Matchmaking::GetServerAddress(const std::string& lobbyID, Callback<const std::string&> onSuccess, OnError onError)
{
    ask<SessionList>(
        "GetSessionList", Backend::Fields({{"LobbyID", Node::Of(lobbyID)}}),
        [onSuccess = std::move(onSuccess), lobbyID](const SessionList& result)
        {
            const auto found = std::ranges::find(result.Sessions, lobbyID, &ListedSession::HostName);
            onSuccess(found == result.Sessions.end() ? "" : found->Address);
        },
        std::move(onError));
}

void Matchmaking::WritePlayerEvent(const std::string& eventName, Node body)
{
    Backend::Call("WritePlayerEvent", Backend::Fields({{"EventName", Node::Of(eventName)}, {"Body", std::move(body)}}));
}

} // namespace tarnwick
