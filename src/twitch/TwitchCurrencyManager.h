#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ChatMessage.h"
#include "twitch/TwitchWatcherInfo.h"
#include <map>
#include <optional>

namespace tarnwick
{

struct ChattersResponse;
struct WebAnswer;

/// Manages the viewers' coins: pays viewers who are present, answers their questions, and lets the streamer give coins.
/// It has no data before Initialize, or after the player has left the game.
class TwitchCurrencyManager : public Singleton<TwitchCurrencyManager>
{
public:
    /// Time between requests for the list of chatters, in game time.
    float SecondsBetweenTwitchUpdates = 0;
    /// Time from a change until it is saved, in real time.
    float SecondsBetweenSaving = 0;
    /// Viewers who have not been seen for this long earn nothing. In real time.
    float SecondsBeforeActiveWatcherTimeout = 0;
    float SecondsBetweenTwitchAnalyticsUpdates = 0;
    /// When the chat is busy, answers are combined: the maximum number of characters per message, and the seconds
    /// between two messages.
    int CoinUpdateMessageSizeLimit = 0;
    int SecondsBetweenHighTrafficCoinUpdates = 0;

    static void Describe(TypeOf<TwitchCurrencyManager>& type);

    void Initialize();
    /// False until viewers' commands are accepted.
    bool IsListening() const { return _hasAddedChatListener; }

    // Letter case in names does not matter.
    bool HasWatcherWithName(const std::string& userName) const { return GetWatcherInfo(userName); }
    /// Null if the viewer is unknown.
    const TwitchWatcherInfo* GetWatcherInfo(const std::string& userName) const;
    /// 0 if the viewer is unknown.
    int GetNumCoins(const std::string& userName) const;
    /// The caller must make sure that the viewer has that many.
    void DeductCoins(const std::string& userName, int numCoins);
    void IncreaseCoinsForWatcher(const std::string& userName, int numCoins);
    void SetCoinsForWatcher(const std::string& userName, int numCoins);
    void SetCoinsForAllKnownWatchers(int numCoins);
    void IncreaseCoinsForActiveWatchers(int numCoins);
    /// The balance that all viewers without a name share.
    int GetCurrentAnonymousCoins() const { return _currentAnonymousCoins; }

    // Names must be in lower case.
    void EnsureWatcherForUserName(const std::string& userName);
    void OnUserSeen(const std::string& userName);

    /// Viewers who were seen recently, sorted by name. The pointers stay valid until a new viewer is seen.
    std::vector<TwitchWatcherInfo*> GetActiveWatchers();
    void FilterActiveWatchers();

    bool UsernameIsStreamer(const std::string& messageUserName) const;
    bool VerifyUserIsStreamerOrModOrComplain(const std::string& userName, bool msgIsMod);
    void SendUserCannotUseCommandMessage(const std::string& userName);

    /// Saves coins, bets and waiting robots together. Otherwise, if the program were killed, a viewer might end up with
    /// both the bet and its coins, or with neither. Never delays a frame: if the previous save is still being written,
    /// this one follows in a later frame.
    void SaveIfChanged();

    void OnFrame() override;
    /// Saves here because the store still exists at this time.
    void OnDisabled() override { saveNow(); }

private:
    struct Sighting
    {
        double LastSeen = 0;
        TwitchWatcherInfo* Watcher = nullptr;
    };

    static float SecondsBetweenCoinIncreases();
    TwitchWatcherInfo* find(const std::string& userName);
    /// Sends a viewer's balance to the extension, and schedules a save.
    void reportCoins(const std::string& userName, int numCoins);
    void markDirty();
    /// Returns when everything has been written to disk.
    void saveNow();
    void saveAndForget();

    void onUserJoinedChannel(const std::string& userName, const std::string& channel);
    void onChatMessage(const ChatMessage& message);
    void giveCoins(const std::string& command);
    void setCoins(const std::string& command);
    void UpdateCoinReportMessage();
    void reportCoinsInFewMessages();

    /// Without an address for the list, only viewers who write or join count as present.
    void UpdateTwitchUserList();
    void onChattersLoaded(const std::string& url, const WebAnswer& answer);
    void reportNumberOfChatters(const ChattersResponse& response);
    /// Processes a few names per frame, because there may be thousands.
    Routine markAsSeen(std::vector<std::string> userNames);

    /// Keyed by name in lower case. This is what gets saved. Empty until a game has started.
    std::optional<std::map<std::string, TwitchWatcherInfo>> _knownWatchers;
    std::map<std::string, Sighting> _activeUsersLastSeen;
    int _currentAnonymousCoins = 0;
    bool _hasAddedChatListener = false;

    // Game time.
    double _nextCoinIncrease = 0, _nextTwitchUpdate = 0;
    /// In real time. -1 if there is nothing to save.
    double _nextSaveTime = -1;
    double _nextTwitchAnalyticsUpdate = 0;
    float _maxNumChattersDigitsReported = 0;

    /// With the capitalization that the chat uses, in the order in which they asked.
    std::vector<std::string> _playersRequestingCoinUpdate;
    double _minNextCoinUpdateTime = 0;
};

} // namespace tarnwick
