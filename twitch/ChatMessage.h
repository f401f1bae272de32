#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// One emote of a chat message.
struct ChatEmote
{
    std::string Id;
    /// Where it stands in the text.
    int Index = 0;
    std::string Name;
};

/// What somebody has written in the streamer's chat. All of it is a stranger's text.
struct ChatMessage
{
    /// As the chat writes it.
    std::string UserName;
    std::string PlainText;
    std::vector<ChatEmote> Emotes;
    /// "#rrggbb"; empty for none.
    std::string UserNameColor;
    int CheerBits = 0;
    bool IsMod = false, IsSubscriber = false;
};

/// What the chat's server itself says.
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
