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

/// The maximum number of players in a public game of a mode.
struct GameModeMaxPlayerCount
{
    tarnwick::GameMode GameMode = tarnwick::GameMode::None;
    int MaxPlayers = 0;

    static void Describe(TypeOf<GameModeMaxPlayerCount>& type);
};

/// Turns a request from a menu into a session on a server. It waits until everything that a match needs is there, lets
/// the backend find a server, and joins it. The connecting screen shows the current step.
///
/// A search ends with success, with an error, or when the player does something else. Answers to a search that has
/// ended are ignored.
class MultiplayerMatchmakingManager : public TavrinGlobalEventListenerSingleton<MultiplayerMatchmakingManager>
{
public:
    /// Regions with at least this ping, in milliseconds, are shown in yellow or red.
    static constexpr int YellowPing = 100, RedPing = 150;

    std::vector<GameModeMaxPlayerCount> MaxPlayersPerGameMode;
    /// Minimum number of seconds between the end of a session and the next search.
    float MinTimeToWaitAfterDisconnects = 2;
    /// A search fails after this many seconds.
    float MaxWaitTimeToConsiderTimedOut = 60;

    static void Describe(TypeOf<MultiplayerMatchmakingManager>& type);

    // The game to look for as soon as the gameplay scene has been reloaded.
    static bool& ShouldStartDuelGameOnLoad() { return kept().StartsDuel; }
    static bool& ShouldStartBattleRoyaleGameOnLoad() { return kept().StartsBattleRoyale; }
    static bool& ShouldStartEndlessCoopGameOnLoad() { return kept().StartsEndlessCoop; }
    /// The same for a private game, which needs the complete request.
    static std::optional<GameRequest>& PrivateRequestOnLoad() { return kept().PrivateRequest; }
    /// The request that led to the last server that was found, or null.
    static const GameRequest* LastDuelRequest() { return kept().LastRequest ? &*kept().LastRequest : nullptr; }
    /// The game time at which the last session started to end; 0 if there was none.
    static double LastDisconnectTime() { return kept().LastDisconnectTime; }
    /// "host:port" of the server set with "--server". The game joins it without a backend. Usually empty.
    static std::string ServerGivenByHand();
    /// Returns the request for that server ("--request") on the first call after the program has started, and null
    /// after that.
    static std::optional<GameRequestType> TakeFirstRequestGivenByHand();

    void FindAndJoinMatch(const GameRequest& duelRequest);
    /// Finds the game with that code, but does not join it. Logs the player in if necessary.
    void FindWithInviteCode(GameRequestType gameRequestType, const std::string& inviteCode,
                            Callback<const GameInfo&> onLookupComplete, Matchmaking::OnError onLookupFailed);
    /// Finds the best open game of those modes. If there is none, the answer passed to `onLookupFailed` contains no
    /// error. MaxWaitTimeToConsiderTimedOut does not apply: each request has its own timeout, and the first one that
    /// fails ends the search.
    void FindAnyOpenGame(const std::vector<GameMode>& acceptableGameModes, Callback<const GameInfo&> onLookupComplete,
                         Matchmaking::OnError onLookupFailed);
    void CancelQuickJoinMatch();

    const GameRequest& CurrentRequest() const { return _currentGameRequest; }
    MultiplayerConnectionState GetConnectionState() const { return _connectionState; }
    /// In the player's language.
    const std::string& GetConnectionErrorMessage() const { return _connectionErrorMessage; }
    const std::string& GetLastInviteCode() const { return _lastInviteCode; }
    /// Sorted by ping. The list grows as the results arrive.
    const std::vector<RegionPing>& GetRegionPings() const { return _regionPings; }
    static bool IsConnected();
    float GetTimeSinceStartMatchmaking() const;
    bool hasConnectionError() const { return _connectionState == MultiplayerConnectionState::ConnectionError; }
    bool hasCompletedMatchmaking() const
    {
        return _connectionState == MultiplayerConnectionState::None ||
               _connectionState == MultiplayerConnectionState::Connected;
    }

    // These describe the current online game. They return false in all other games.
    bool IsLocalPlayerHostOfCustomMatch() const;
    bool IsLocalPlayerInCustomBattleRoyaleMatch() const;
    bool IsLocalPlayerInCustomCoopMatch() const;
    bool IsLocalPlayerInCustomCoopChallengeMatch() const;

    static int GetMaxNumberOfPlayersForThisMode(GameRequestType gameType);
    static int GetNumberOfPlayersWeCanInvite();
    /// Returns the request with which friends join a game created by the given one.
    static GameRequestType MakeJoinGameRequestFromCreate(GameRequestType gameRequestType);
    /// Returns -1 if there is no public game of that name.
    int GetMaxPlayersForPublicGameMode(const std::string& gameModeString) const;
    /// Calls back with the platforms whose players this player can play with.
    static void GetExclusivePlatformAsync(const Callback<Exclusivity>& answer);

    void OnFrame() override;
    void OnSessionStartFailed(const std::string& reason) override;
    void OnShutdownBegins(Shutdown& shutdown) override;
    void OnSessionListUpdated() override;
    void OnConnected(Connection& connection) override;
    void OnConnectFailed() override { TheLog().Message("The server of the match cannot be reached"); }
    void OnConnectRefused() override { TheLog().Message("The server of the match has refused us"); }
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

    /// Makes sure that all pending answers to the current search are ignored.
    void endSearch();
    /// Returns a callback that does nothing once the current search has ended.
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

    // Requests to the backend.
    void startPlayFabMatchmaking();
    /// Calls `onFailed`, after showing the error, if there are no pings because a host could not be found. If the
    /// backend does not list its regions, the first callback is called without any pings.
    void pingRegionsThen(const std::function<void()>& regionPingsReadyCallback, const std::function<void()>& onFailed);
    void measureRegions(const std::vector<GameServerRegion>& regions, const std::function<void()>& whenDone,
                        const std::function<void()>& onFailed);
    void startExpandingMatchFinder();
    void startQuickJoin(const std::vector<GameMode>& acceptableGameModes, const Callback<const GameInfo&>& onComplete,
                        const Matchmaking::OnError& onFailed);
    /// Narrows the backend's search to games that match the request.
    TagFilter getTagsFilter() const;
    void onMatchmakeError(const BackendAnswer& error);
    /// Reports a step of the search to the backend.
    void writePlayerEvent(const std::string& eventName, std::initializer_list<Node::Member> body = {}) const;

    // Connecting to the server.
    void onMatchmakeResult(const MatchmakeResult& result);
    void connectToTavrin(const std::string& connectString, std::shared_ptr<ConnectProtocolToken> connectToken);
    void askForServer();
    void askForServerAgain();
    void onServerNotFound(const BackendAnswer& error);
    void startClient(const std::string& address);
    void joinServerGivenByHand();

    MultiplayerConnectionState _connectionState = MultiplayerConnectionState::None;
    std::vector<RegionPing> _regionPings;
    double _matchmakingStartTime = 0;
    /// False until the levels are there, and in a quick join.
    bool _canTimeOut = false;
    std::string _connectionErrorMessage, _lastInviteCode;
    GameRequest _currentGameRequest;
    /// The number of the current search.
    int _search = 0;
    Running _waits;
    Ref<RegionPinger> _regionPinger;
    Ref<Object> _matchFinder;

    struct Awaited
    {
        std::string SessionID; ///< empty: any server
        std::shared_ptr<ConnectProtocolToken> Token;
        /// Real time since which the backend has not known the game, or null while it does.
        std::optional<double> UnknownSince;
    };
    std::optional<Awaited> _awaited;
};

} // namespace tarnwick
