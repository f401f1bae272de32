#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/GameMode.h"
#include "net/schema/GlobalEventListener.h"
#include "online/GameRequest.h"
#include "online/matchmaking/MatchmakingTypes.h"
#include "online/matchmaking/RegionPing.h"

namespace tarnwick
{

class ExpandingMatchFinder;
class QuickJoinMatchFinder;
class RegionPinger;

enum class MultiplayerConnectionState : int
{
    None,
    DownloadingRequiredLevels,
    WaitingAfterLastGame,
    PingingRegions,
    SendingMatchMakingRequest,
    Connecting,
    Connected,
    ConnectionError
};

/// How many a public game of a mode takes.
struct GameModeMaxPlayerCount
{
    tarnwick::GameMode GameMode = tarnwick::GameMode::None;
    int MaxPlayers = 0;

    static void Describe(TypeOf<GameModeMaxPlayerCount>& type);
};

/// Takes a request of a menu to a session on a server: it waits for what a match needs, has the backend find a server,
/// and joins that. What it does at the moment the connecting screen shows.
///
/// Searches end by success, by an error, or because the player has gone elsewhere. What was asked for a search that has
/// ended is not heard any more.
class MultiplayerMatchmakingManager : public TavrinGlobalEventListenerSingleton<MultiplayerMatchmakingManager>
{
public:
    /// Milliseconds from which on a region is far, and too far.
    static constexpr int YellowPing = 100, RedPing = 150;

    std::vector<GameModeMaxPlayerCount> MaxPlayersPerGameMode;
    /// Seconds between the end of a session and the next search.
    float MinTimeToWaitAfterDisconnects = 2;
    /// Seconds that a search may take.
    float MaxWaitTimeToConsiderTimedOut = 60;

    static void Describe(TypeOf<MultiplayerMatchmakingManager>& type);

    // What is to be looked for as soon as the gameplay scene has been loaded anew.
    static bool& ShouldStartDuelGameOnLoad() { return kept().StartsDuel; }
    static bool& ShouldStartBattleRoyaleGameOnLoad() { return kept().StartsBattleRoyale; }
    static bool& ShouldStartEndlessCoopGameOnLoad() { return kept().StartsEndlessCoop; }
    /// The same for a game among friends, which is looked for as it was.
    static std::optional<GameRequest>& PrivateRequestOnLoad() { return kept().PrivateRequest; }
    /// What led to the last server that was found, or none.
    static const GameRequest* LastDuelRequest() { return kept().LastRequest ? &*kept().LastRequest : nullptr; }
    /// Game time at which a session last began to end; 0 for never.
    static double LastDisconnectTime() { return kept().LastDisconnectTime; }
    /// "host:port" of a server that this program was told to play on, without any backend ("--server"); mostly empty.
    static std::string ServerGivenByHand();
    /// What that server is to be asked for ("--request"), as soon as the program has begun; after that none.
    static std::optional<GameRequestType> TakeFirstRequestGivenByHand();

    void FindAndJoinMatch(const GameRequest& duelRequest);
    /// Looks up the game of that code; joining it is the caller's matter. Logs the player in where need be.
    void FindWithInviteCode(GameRequestType gameRequestType, const std::string& inviteCode,
                            Callback<const GameInfo&> onLookupComplete, Matchmaking::OnError onLookupFailed);
    /// The best game of those modes that is open. Where there is none, the answer of `onLookupFailed` tells no error.
    void FindAnyOpenGame(const std::vector<GameMode>& acceptableGameModes, Callback<const GameInfo&> onLookupComplete,
                         Matchmaking::OnError onLookupFailed);
    void CancelQuickJoinMatch();

    const GameRequest& CurrentRequest() const { return _currentGameRequest; }
    MultiplayerConnectionState GetConnectionState() const { return _connectionState; }
    /// In the player's language.
    const std::string& GetConnectionErrorMessage() const { return _connectionErrorMessage; }
    const std::string& GetLastInviteCode() const { return _lastInviteCode; }
    /// The nearest first; they come in one after the other.
    const std::vector<RegionPing>& GetRegionPings() const { return _regionPings; }
    static bool IsConnected();
    float GetTimeSinceStartMatchmaking() const;
    bool hasConnectionError() const { return _connectionState == MultiplayerConnectionState::ConnectionError; }
    bool hasCompletedMatchmaking() const
    {
        return _connectionState == MultiplayerConnectionState::None ||
               _connectionState == MultiplayerConnectionState::Connected;
    }

    // About the online game that is being played; false in any other.
    bool IsLocalPlayerHostOfCustomMatch() const;
    bool IsLocalPlayerInCustomBattleRoyaleMatch() const;
    bool IsLocalPlayerInCustomCoopMatch() const;
    bool IsLocalPlayerInCustomCoopChallengeMatch() const;

    static int GetMaxNumberOfPlayersForThisMode(GameRequestType gameType);
    static int GetNumberOfPlayersWeCanInvite();
    /// With what friends join the game that such a request creates.
    static GameRequestType MakeJoinGameRequestFromCreate(GameRequestType gameRequestType);
    /// -1 for a name that is no public game.
    int GetMaxPlayersForPublicGameMode(const std::string& gameModeString) const;
    /// With whom this player may be matched.
    static void GetExclusivePlatformAsync(const Callback<Exclusivity>& answer);

    void OnFrame() override;
    void OnSessionStartFailed(const std::string& reason) override;
    void OnShutdownBegins(Shutdown& shutdown) override;
    void OnSessionListUpdated() override;
    void OnConnected(Connection& connection) override;
    void OnConnectFailed() override { TheLog().Message("The server of the match cannot be reached"); }
    void OnConnectRefused() override { TheLog().Message("The server of the match refuses us"); }
    using GlobalEventListener::OnEvent;
    void OnEvent(MatchInstance& event) override;

private:
    struct AcrossScenes
    {
        bool StartsDuel = false, StartsBattleRoyale = false, StartsEndlessCoop = false;
        double LastDisconnectTime = 0;
        std::optional<GameRequest> LastRequest, PrivateRequest;
        bool HasBegunByHand = false;
    };
    static AcrossScenes& kept() { return App::Current().Kept<AcrossScenes>(); }
    static bool isInMatchOf(std::initializer_list<GameRequestType> requests);

    /// Nothing that was asked for the present search is heard any more.
    void endSearch();
    /// A callback for the answers to the present search.
    template <class... A, class F>
    Callback<A...> heardInThisSearch(F call)
    {
        return Callback<A...>(*this,
                              [this, call = std::move(call), search = _search](A... answer)
                              {
                                  if (search == _search)
                                      call(std::forward<A>(answer)...);
                              });
    }
    Routine waitThenConnectToMatchMaker();
    void showConnectionError(const std::string& errorMessage, const std::string& extraData = {},
                             const std::string& additionalErrorInfo = {});

    // The backend's part.
    void startPlayFabMatchmaking();
    /// `onFailed` follows when the way to all of them is barred, and the error has been reported.
    void pingRegionsThen(const std::function<void()>& regionPingsReadyCallback, const std::function<void()>& onFailed);
    void measureRegions(const std::vector<GameServerRegion>& regions, const std::function<void()>& whenDone,
                        const std::function<void()>& onFailed);
    void startExpandingMatchFinder();
    void startQuickJoin(const std::vector<GameMode>& acceptableGameModes, const Callback<const GameInfo&>& onComplete,
                        const Matchmaking::OnError& onFailed);
    /// Of the request; at the backend it narrows the search.
    TagFilter getTagsFilter() const;
    void onMatchmakeError(const BackendAnswer& error);
    /// What happens on the way is noted at the backend.
    void writePlayerEvent(const std::string& eventName, std::initializer_list<Node::Member> body = {}) const;

    // To the server.
    void onMatchmakeResult(const MatchmakeResult& result);
    void connectToTavrin(const std::string& connectString, std::shared_ptr<ConnectProtocolToken> connectToken);
    void askForServer();
    void startClient(const std::string& address);
    void joinServerGivenByHand();

    MultiplayerConnectionState _connectionState = MultiplayerConnectionState::None;
    std::vector<RegionPing> _regionPings;
    double _matchmakingStartTime = 0;
    std::string _connectionErrorMessage, _lastInviteCode;
    GameRequest _currentGameRequest;
    /// Which search this is.
    int _search = 0;
    Running _waits;
    Ref<RegionPinger> _regionPinger;
    Ref<Object> _matchFinder;

    struct Awaited
    {
        std::string SessionID; ///< empty: whoever is there
        std::shared_ptr<ConnectProtocolToken> Token;
    };
    std::optional<Awaited> _awaited;
};

} // namespace tarnwick
