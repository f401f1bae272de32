#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/world/Callback.h"
#include "twitch/ChatMessage.h"

namespace tarnwick
{

/// The connection to the streamer's chat. Listeners are called on the main thread, in the order in which they came.
class TwitchChatClient : public Singleton<TwitchChatClient>
{
public:
    using MessageListener = Callback<const ChatMessage&>;
    using ServerMessageListener = Callback<const ChatServerMessage&>;
    /// The user's name, and the channel that he has joined.
    using UserJoinedListener = Callback<const std::string&, const std::string&>;

    void SetLogin(const std::string& userName, const std::string& /*accessToken*/)
    {
        _userName = userName;
        NotYet();
    }
    const std::string& GetUserName() const { return _userName; }
    /// Connects first, where there is no connection.
    void JoinChannel(const std::string& /*channel*/) { NotYet(); }
    /// Nothing for a channel that is not joined.
    void Send(const std::string& /*channel*/, const std::string& /*text*/) { NotYet(); }

    void AddChatMessageListener(MessageListener listener) { _messageListeners.push_back(std::move(listener)); }
    void RemoveChatMessageListener(const MessageListener& listener) { std::erase(_messageListeners, listener); }
    void AddServerMessageListener(ServerMessageListener listener) { _serverListeners.push_back(std::move(listener)); }
    void AddUserJoinedListener(UserJoinedListener listener) { _joinListeners.push_back(std::move(listener)); }

    /// As if it had come from the chat: all listeners have heard it when this returns.
    void Deliver(const ChatMessage& message)
    {
        for (const MessageListener& listener : std::vector(_messageListeners))
            listener(message);
    }

private:
    std::string _userName;
    std::vector<MessageListener> _messageListeners;
    std::vector<ServerMessageListener> _serverListeners;
    std::vector<UserJoinedListener> _joinListeners;
};

} // namespace tarnwick
