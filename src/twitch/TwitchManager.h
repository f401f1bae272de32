#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/TwitchData.h"

namespace tarnwick
{

struct ChatServerMessage;
class TwitchChatClient;
struct TwitchLoginFailureReason;

/// Streamer mode: the login to the chat, the settings, and the only way to send chat messages in this mode.
class TwitchManager : public Singleton<TwitchManager>
{
public:
    /// Set this if the streamer's own channel is a test channel. Any chat message then counts as a vote for enemies,
    /// and the number of chatters is not reported.
    std::string OverrideChannelName;
    Ref<TwitchChatClient> ChatClient;
    bool DefaultAudienceVotesOnUpgrades = false;
    float DefaultSubscribersGuaranteedSelection = 0;
    int DefaultCoinsEarnedPerMinute = 0, DefaultNewViewerStartingCoins = 0;
    bool DefaultModsCanAdmin = false, DefaultEliteBotsCostBits = false;

    /// In game time.
    static constexpr double SecondsBeforeConnectionAttemptTimeout = 20;

    static void Describe(TypeOf<TwitchManager>& type);
    void Initialize();

    /// Always ends with either "TwitchLoginSuccess" or "TwitchLoginFailed".
    void LogIn(const std::string& username, const std::string& authToken);
    void LogOut();
    /// Also false while the connection is interrupted.
    bool IsConnected() const { return _isConnected; }
    /// True if the connection was lost and the client is reconnecting.
    bool IsInterrupted() const { return _isInterrupted; }
    /// Why a streamer who had been connected is not connected now, as a text id for Translated. Empty if there is no
    /// problem.
    std::string ChatTrouble() const;
    const std::string& CurrentChannelName() const { return _currentChannelName; }
    // In lower case, as in the chat client.
    std::string GetUserName() const;
    std::string GetStreamerName() const { return GetUserName(); }
    /// With or without the prefix that such tokens have.
    std::string GetOauthToken(bool includeOauth) const;

    /// A reply from this mode. It goes to the chat in its turn, or to the extension if the request came from there.
    void EnqueueChatMessage(const std::string& message);
    /// An answer to one viewer, which begins with their name. Viewers who ask too often get only some answers, so that
    /// others also get theirs.
    void EnqueueAnswer(const std::string& userName, const std::string& text);
    /// A message about something that a viewer has paid for. It is sent before all others.
    void EnqueueReceipt(const std::string& message);
    /// Returns a word that a viewer has typed if an answer can safely repeat it, otherwise "". Answers appear under the
    /// streamer's name, so viewers must not be able to put sentences or links into them.
    static std::string Repeatable(const std::string& word);
    /// A message that is left out while the chat is busy.
    void EnqueueChatMessageIfLowTraffic(const std::string& message);
    /// Sends the message at once. Only the throttling manager may call this.
    void SendChatMessage(const std::string& message);

    bool GetAudienceVotesOnUpgrades() const { return _data.AudienceVotesOnUpgrades; }
    float GetSubscribersGuaranteedSelection() const { return _data.SubscribersGuaranteedSelection; }
    int GetCoinsEarnedPerMinute() const { return _data.CoinsEarnedPerMinute; }
    int GetNewViewerStartingCoins() const { return _data.NewViewerStartingCoins; }
    bool GetModsCanAdmin() const { return _data.ModsCanAdmin; }
    bool GetEliteBotsCostBits() const { return _data.EliteBotsCostBits; }
    // These save the value at once.
    void SetAudienceVotesOnUpgrades(bool value) { set(&TwitchData::AudienceVotesOnUpgrades, value); }
    void SetSubscribersGuaranteedSelection(float value) { set(&TwitchData::SubscribersGuaranteedSelection, value); }
    void SetCoinsEarnedPerMinute(int value) { set(&TwitchData::CoinsEarnedPerMinute, value); }
    void SetNewViewerStartingCoins(int value) { set(&TwitchData::NewViewerStartingCoins, value); }
    void SetModsCanAdmin(bool value) { set(&TwitchData::ModsCanAdmin, value); }
    void SetEliteBotsCostBits(bool value) { set(&TwitchData::EliteBotsCostBits, value); }

    /// Moves the camera from the arena back to the player's own view.
    void OnTwitchEnemyVotingFinished();

    void OnFrame() override;

private:
    template <class T>
    void set(T TwitchData::*field, T value)
    {
        _data.*field = value;
        save();
    }
    void save();
    void loadData();
    void onTwitchServerMessage(const ChatServerMessage& message);
    void failConnectionWithReason(const TwitchLoginFailureReason& reason);

    TwitchData _data;
    std::string _currentChannelName;
    double _lastConnectionAttemptStart = 0;
    bool _isConnected = false, _currentlyAttemptingConnection = false;
    bool _isInterrupted = false;
    /// True if the chat has ended the login.
    bool _isTurnedOut = false;
};

} // namespace tarnwick
