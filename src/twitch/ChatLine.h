#pragma once
#include "twitch/ChatMessage.h"
#include <string_view>

namespace tarnwick
{

/// A parsed line from a chat server: "@tags :sender!user@host COMMAND parameter :rest". It refers to the text that it
/// was created from, which must outlive it.
class ChatLine
{
public:
    explicit ChatLine(std::string_view line);

    /// Up to the "!". Empty if the line has no sender.
    std::string_view Sender;
    std::string_view Command;
    std::vector<std::string_view> Parameters;

    /// Empty if there are fewer parameters.
    std::string_view Parameter(size_t place) const;
    /// Empty if there is no tag with that name.
    std::string Tag(std::string_view name) const;
    /// For a PRIVMSG: the text, and what the service adds about it.
    ChatMessage Said() const;

private:
    std::string_view _tags;
};

} // namespace tarnwick
