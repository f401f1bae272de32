#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/TwitchData.h"

namespace tarnwick
{

struct ChatServerMessage;
class TwitchChatClient;
struct TwitchLoginFailureReason;

/// The streamer's mode: his login to the chat, how he has set it up, and the one way for all that it says there.
class TwitchManager : public Singleton<TwitchManager>
{
public:
    /// Of a channel for trying things out; empty for none.
    std::string OverrideChannelName;
    Ref<TwitchChatClient> ChatClient;
    bool DefaultAudienceVotesOnUpgrades = false;
    float DefaultSubscribersGuaranteedSelection = 0;
    int DefaultCoinsEarnedPerMinute = 0, DefaultNewViewerStartingCoins = 0;
    bool DefaultModsCanAdmin = false, DefaultEliteBotsCostBits = false;

    /// Of game time.
    static constexpr double SecondsBeforeConnectionAttemptTimeout = 20;

    static void Describe(TypeOf<TwitchManager>& type);
    void Initialize();

    /// "TwitchLoginSuccess" or "TwitchLoginFailed" follows, exactly once.
    void LogIn(const std::string& username, const std::string& authToken);
    void LogOut();
    /// False also while the chat is interrupted.
    bool IsConnected() const { return _isConnected; }
    /// What keeps the chat away from a streamer who was in it, as Translated knows it; empty while nothing does.
    std::string ChatTrouble() const;
    const std::string& CurrentChannelName() const { return _currentChannelName; }
    // In small letters, as the chat client holds it.
    std::string GetUserName() const;
    std::string GetStreamerName() const { return GetUserName(); }
    /// With the prefix that such tokens have, or without.
    std::string GetOauthToken(bool includeOauth) const;

    /// A reply of this mode: into the chat when its turn comes, or to the extension that has asked.
    void EnqueueChatMessage(const std::string& message);
    /// One to a viewer; it begins with his name. Whoever asks again and again gets only some, and leaves the others
    /// theirs.
    void EnqueueAnswer(const std::string& userName, const std::string& text);
    /// One about something that a viewer has paid for: it goes before the others.
    void EnqueueReceipt(const std::string& message);
    /// One that a busy chat can do without.
    void EnqueueChatMessageIfLowTraffic(const std::string& message);
    /// At once. Only the throttle may do that.
    void SendChatMessage(const std::string& message);

    bool GetAudienceVotesOnUpgrades() const { return _data.AudienceVotesOnUpgrades; }
    float GetSubscribersGuaranteedSelection() const { return _data.SubscribersGuaranteedSelection; }
    int GetCoinsEarnedPerMinute() const { return _data.CoinsEarnedPerMinute; }
    int GetNewViewerStartingCoins() const { return _data.NewViewerStartingCoins; }
    bool GetModsCanAdmin() const { return _data.ModsCanAdmin; }
    bool GetEliteBotsCostBits() const { return _data.EliteBotsCostBits; }
    // Kept at once.
    void SetAudienceVotesOnUpgrades(bool value) { set(&TwitchData::AudienceVotesOnUpgrades, value); }
    void SetSubscribersGuaranteedSelection(float value) { set(&TwitchData::SubscribersGuaranteedSelection, value); }
    void SetCoinsEarnedPerMinute(int value) { set(&TwitchData::CoinsEarnedPerMinute, value); }
    void SetNewViewerStartingCoins(int value) { set(&TwitchData::NewViewerStartingCoins, value); }
    void SetModsCanAdmin(bool value) { set(&TwitchData::ModsCanAdmin, value); }
    void SetEliteBotsCostBits(bool value) { set(&TwitchData::EliteBotsCostBits, value); }

    /// Back from the arena to the player's own view.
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
    /// Was connected, and is again as soon as the client is back.
    bool _isInterrupted = false;
    /// Was connected, and is no longer let in.
    bool _isTurnedOut = false;
};

} // namespace tarnwick
