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

/// The connection to the streamer's chat, which uses IRC with the service's tags. Listeners are called on the main
/// thread, in the order in which they were added. If one fails, the others are still called.
///
/// If a login has succeeded once, the client reconnects on its own after interruptions, at increasing intervals. If it
/// has never succeeded, the client stops after the first failure.
class TwitchChatClient : public Singleton<TwitchChatClient>
{
public:
    using MessageListener = Callback<const ChatMessage&>;
    using ServerMessageListener = Callback<const ChatServerMessage&>;
    /// Called with the user's name, and the channel that they have joined.
    using UserJoinedListener = Callback<const std::string&, const std::string&>;

    /// Maximum length of a line in bytes, including its end. Longer lines are cut.
    static constexpr size_t LongestLineSent = 512;
    /// If more lines arrive, the rest waits for the next frame.
    static constexpr size_t MostLinesAFrame = 100;
    static constexpr double FirstSecondsBeforeNextCall = 1, MostSecondsBeforeNextCall = 60;

    TwitchChatClient();
    ~TwitchChatClient() override;

    /// Disconnects from the chat, because a new login needs a new connection.
    void SetLogin(const std::string& userName, const std::string& accessToken);
    const std::string& GetUserName() const { return _userName; }
    /// Must never be shown or logged.
    const std::string& GetAccessToken() const { return _accessToken; }
    /// Connects first if necessary.
    void JoinChannel(const std::string& channel);
    /// True once the server has confirmed it.
    bool HasJoined(const std::string& channel) const;
    /// Does nothing if the channel has not been joined. Characters that would end the line early or turn it into a
    /// command are removed.
    void Send(const std::string& channel, const std::string& text);

    void AddChatMessageListener(MessageListener listener) { _messageListeners.Add(std::move(listener)); }
    void RemoveChatMessageListener(const MessageListener& listener) { _messageListeners.Remove(listener); }
    void AddServerMessageListener(ServerMessageListener listener) { _serverListeners.Add(std::move(listener)); }
    void AddUserJoinedListener(UserJoinedListener listener) { _joinListeners.Add(std::move(listener)); }

    /// Handles the message as if it had come from the chat. All listeners have been called when this returns.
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
    /// In unscaled time. Negative for never.
    double _nextCall = -1;
    double _secondsBeforeNextCall = FirstSecondsBeforeNextCall;
    Signal<const ChatMessage&> _messageListeners;
    Signal<const ChatServerMessage&> _serverListeners;
    Signal<const std::string&, const std::string&> _joinListeners;
    TwitchEmoteCache _emotes;
};

} // namespace tarnwick
