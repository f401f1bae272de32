#pragma once
#include "twitch/ChatMessage.h"
#include <string_view>

namespace tarnwick
{

/// A line of a chat server, taken apart: "@tags :sender!user@host COMMAND parameter :rest". It refers to the text that
/// it was made of.
class ChatLine
{
public:
    explicit ChatLine(std::string_view line);

    /// Up to its "!"; empty when there is none.
    std::string_view Sender;
    std::string_view Command;
    std::vector<std::string_view> Parameters;

    /// Empty when there are not so many.
    std::string_view Parameter(size_t place) const;
    /// Empty when there is none of that name.
    std::string Tag(std::string_view name) const;
    /// Of a PRIVMSG: what was said, and what the service adds about it.
    ChatMessage Said() const;

private:
    std::string_view _tags;
};

} // namespace tarnwick
