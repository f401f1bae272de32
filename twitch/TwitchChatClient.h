#pragma once
#include "core/foundation/Singleton.h"
#include "engine/world/Callback.h"
#include "twitch/ChatMessage.h"
#include "twitch/TwitchEmoteCache.h"
#include <set>

namespace tarnwick
{

class ChatLine;
class LineConnection;

/// The connection to the streamer's chat, which speaks IRC with the service's tags. Listeners are called on the main
/// thread, in the order in which they came; one that fails stops nobody else.
///
/// A login that has worked once is kept up: after an interruption the client calls again by itself, at growing
/// intervals. One that never worked ends with its first failure.
class TwitchChatClient : public Singleton<TwitchChatClient>
{
public:
    using MessageListener = Callback<const ChatMessage&>;
    using ServerMessageListener = Callback<const ChatServerMessage&>;
    /// The user's name, and the channel that he has joined.
    using UserJoinedListener = Callback<const std::string&, const std::string&>;

    /// Of a line with its end, in bytes: what is longer is cut.
    static constexpr size_t LongestLineSent = 512;
    /// The rest of a flood waits for the next frame.
    static constexpr size_t MostLinesAFrame = 100;
    static constexpr double FirstSecondsBeforeNextCall = 1, MostSecondsBeforeNextCall = 60;

    TwitchChatClient();
    ~TwitchChatClient() override;

    /// Leaves the chat: whoever logs in anew calls anew.
    void SetLogin(const std::string& userName, const std::string& accessToken);
    const std::string& GetUserName() const { return _userName; }
    /// Never shown, and never in the log.
    const std::string& GetAccessToken() const { return _accessToken; }
    /// Connects first, where there is no connection.
    void JoinChannel(const std::string& channel);
    /// The server has confirmed it.
    bool HasJoined(const std::string& channel) const;
    /// Nothing for a channel that is not joined. What would end the line early, or make a command of it, is left out.
    void Send(const std::string& channel, const std::string& text);

    void AddChatMessageListener(MessageListener listener) { _messageListeners.Add(std::move(listener)); }
    void RemoveChatMessageListener(const MessageListener& listener) { _messageListeners.Remove(listener); }
    void AddServerMessageListener(ServerMessageListener listener) { _serverListeners.Add(std::move(listener)); }
    void AddUserJoinedListener(UserJoinedListener listener) { _joinListeners.Add(std::move(listener)); }

    /// As if it had come from the chat: all listeners have heard it when this returns.
    void Deliver(const ChatMessage& message) { _messageListeners(message); }

    TwitchEmoteCache& GetEmoteCache() { return _emotes; }

    void OnFrame() override;

private:
    void call();
    void hangUp();
    void say(std::string line);
    void hear(const std::string& text);
    void hearServer(const ChatLine& line, const std::string& text);
    void lose(const std::string& why);
    void refuse(const std::string& text);
    void tell(ChatServerMessage::Kind kind, const std::string& text);

    std::string _userName, _accessToken;
    std::set<std::string> _channels, _joinedChannels;
    std::unique_ptr<LineConnection> _connection;
    bool _isWelcome = false, _hasBeenIn = false;
    /// In unscaled time; below zero for never.
    double _nextCall = -1;
    double _secondsBeforeNextCall = FirstSecondsBeforeNextCall;
    Signal<const ChatMessage&> _messageListeners;
    Signal<const ChatServerMessage&> _serverListeners;
    Signal<const std::string&, const std::string&> _joinListeners;
    TwitchEmoteCache _emotes;
};

} // namespace tarnwick
