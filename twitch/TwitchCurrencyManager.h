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

/// Keeps the coins of the viewers: pays those who are there, answers their questions, and lets the streamer hand coins
/// out. Nothing is known of anybody before Initialize, nor after the player has left the game.
class TwitchCurrencyManager : public Singleton<TwitchCurrencyManager>
{
public:
    /// Between two questions for the list of chatters, in game time.
    float SecondsBetweenTwitchUpdates = 0;
    /// From a change to the save that keeps it, in real time.
    float SecondsBetweenSaving = 0;
    /// Whoever has not been seen for longer earns nothing, in real time.
    float SecondsBeforeActiveWatcherTimeout = 0;
    float SecondsBetweenTwitchAnalyticsUpdates = 0;
    /// When the chat is busy, answers are put together: characters of a message, and seconds between two.
    int CoinUpdateMessageSizeLimit = 0;
    int SecondsBetweenHighTrafficCoinUpdates = 0;

    static void Describe(TypeOf<TwitchCurrencyManager>& type);

    void Initialize();
    /// Others' commands are not heard before.
    bool IsListening() const { return _hasAddedChatListener; }

    // Names in any case.
    bool HasWatcherWithName(const std::string& userName) const { return GetWatcherInfo(userName); }
    /// Null for a viewer of whom nothing is known.
    const TwitchWatcherInfo* GetWatcherInfo(const std::string& userName) const;
    /// 0 for such a one.
    int GetNumCoins(const std::string& userName) const;
    /// Whoever calls has made sure that he has as many.
    void DeductCoins(const std::string& userName, int numCoins);
    void IncreaseCoinsForWatcher(const std::string& userName, int numCoins);
    void SetCoinsForWatcher(const std::string& userName, int numCoins);
    void SetCoinsForAllKnownWatchers(int numCoins);
    void IncreaseCoinsForActiveWatchers(int numCoins);
    /// What viewers without a name have, all alike.
    int GetCurrentAnonymousCoins() const { return _currentAnonymousCoins; }

    // Names in small letters.
    void EnsureWatcherForUserName(const std::string& userName);
    void OnUserSeen(const std::string& userName);

    /// Those who were seen lately, by name. Good until somebody new is seen.
    std::vector<TwitchWatcherInfo*> GetActiveWatchers();
    void FilterActiveWatchers();

    bool UsernameIsStreamer(const std::string& messageUserName) const;
    bool VerifyUserIsStreamerOrModOrComplain(const std::string& userName, bool msgIsMod);
    void SendUserCannotUseCommandMessage(const std::string& userName);

    /// Coins, bets and the robots that wait go to the disk together: a program that is killed would else leave a viewer
    /// with both his stake and his coins, or with neither. No frame waits for it.
    void SaveIfChanged();

    void OnFrame() override;
    /// The store is still there at this moment.
    void OnDisabled() override { saveNow(); }

private:
    struct Sighting
    {
        double LastSeen = 0;
        TwitchWatcherInfo* Watcher = nullptr;
    };

    static float SecondsBetweenCoinIncreases();
    TwitchWatcherInfo* find(const std::string& userName);
    /// Of one viewer: to the extension, and soon to the disk.
    void reportCoins(const std::string& userName, int numCoins);
    void markDirty();
    /// Returns when all is on the disk.
    void saveNow();
    void saveAndForget();

    void onUserJoinedChannel(const std::string& userName, const std::string& channel);
    void onChatMessage(const ChatMessage& message);
    void giveCoins(const std::string& command);
    void setCoins(const std::string& command);
    void UpdateCoinReportMessage();
    void reportCoinsInFewMessages();

    /// Without an address of such a list, only those who write or join count as there.
    void UpdateTwitchUserList();
    void onChattersLoaded(const std::string& url, const WebAnswer& answer);
    void reportNumberOfChatters(const ChattersResponse& response);
    /// A few in each frame: there may be thousands.
    Routine markAsSeen(std::vector<std::string> userNames);

    /// By name in small letters; what is saved. None while no game has begun.
    std::optional<std::map<std::string, TwitchWatcherInfo>> _knownWatchers;
    std::map<std::string, Sighting> _activeUsersLastSeen;
    int _currentAnonymousCoins = 0;
    bool _hasAddedChatListener = false;

    // Game time.
    double _nextCoinIncrease = 0, _nextTwitchUpdate = 0;
    /// Real time; -1 when there is nothing to save.
    double _nextSaveTime = -1;
    double _nextTwitchAnalyticsUpdate = 0;
    float _maxNumChattersDigitsReported = 0;

    /// As they write themselves, in the order in which they have asked.
    std::vector<std::string> _playersRequestingCoinUpdate;
    double _minNextCoinUpdateTime = 0;
};

} // namespace tarnwick
