#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// One emote of a chat message.
struct ChatEmote
{
    std::string Id;
    /// Position in the text that was sent.
    int Index = 0;
    std::string Name;
};

/// A message in the streamer's chat. All of its content comes from strangers.
struct ChatMessage
{
    /// With the capitalization that the chat uses.
    std::string UserName;
    std::string PlainText;
    std::vector<ChatEmote> Emotes;
    /// "#rrggbb", or empty if there is none.
    std::string UserNameColor;
    int CheerBits = 0;
    bool IsMod = false, IsSubscriber = false;
    /// True for an answer to another viewer, but not for one to the streamer, in whose name the game speaks.
    bool IsToViewer = false;
};

/// A message from the chat server itself.
struct ChatServerMessage
{
    enum class Kind
    {
        Text,
        ConnectionError,
        InvalidToken
    };
    Kind MessageKind = Kind::Text;
    std::string RawText;
};

} // namespace tarnwick
