#include "twitch/ChatLine.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <optional>

namespace tarnwick
{

namespace
{
constexpr std::string_view actionMark = "\x01"
                                        "ACTION ";

/// Returns the text before the separator, and removes both from `text`.
std::string_view cut(std::string_view& text, char separator)
{
    const size_t end = text.find(separator);
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
    return part;
}

std::string unescaped(std::string_view value)
{
    std::string text;
    for (size_t i = 0; i < value.size(); ++i)
    {
        if (value[i] != '\\')
        {
            text += value[i];
            continue;
        }
        if (++i == value.size())
            break;
        const char c = value[i];
        text += c == 's' ? ' ' : c == ':' ? ';' : c == 'r' || c == 'n' ? ' ' : c;
    }
    return text;
}

std::optional<size_t> placeOf(std::string_view text)
{
    size_t place = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), place);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(place) : std::nullopt;
}

/// Parses "25:0-4,12-16/1902:6-10": emote ids, each with its positions in the text.
std::vector<ChatEmote> readEmotes(std::string_view tag, std::u32string_view text)
{
    std::vector<ChatEmote> emotes;
    while (!tag.empty())
    {
        std::string_view places = cut(tag, '/');
        const std::string_view id = cut(places, ':');
        while (!id.empty() && !places.empty())
        {
            std::string_view range = cut(places, ',');
            const auto first = placeOf(cut(range, '-')), last = placeOf(range);
            if (first && last && *first <= *last && *last < text.size())
                emotes.push_back({.Id = std::string(id),
                                  .Index = static_cast<int>(*first),
                                  .Name = FromCodePoints(text.substr(*first, *last - *first + 1))});
        }
    }
    std::ranges::stable_sort(emotes, {}, &ChatEmote::Index);
    return emotes;
}

/// Phones add a space after a word. Some chat programs add an invisible character to a message that is sent again.
void removeBlanksAtEnd(std::u32string& text) { text.erase(text.find_last_not_of(U" \u034F\U000E0000") + 1); }

bool isColour(std::string_view text)
{
    return text.size() == 7 && text[0] == '#' &&
           text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string_view::npos;
}
} // namespace

ChatLine::ChatLine(std::string_view line)
{
    if (line.starts_with('@'))
        _tags = cut(line, ' ').substr(1);
    if (line.starts_with(':'))
    {
        Sender = cut(line, ' ').substr(1);
        Sender = Sender.substr(0, Sender.find('!'));
    }
    Command = cut(line, ' ');
    while (!line.empty())
    {
        if (line[0] == ':')
        {
            Parameters.push_back(line.substr(1));
            break;
        }
        if (const std::string_view parameter = cut(line, ' '); !parameter.empty())
            Parameters.push_back(parameter);
    }
}

std::string_view ChatLine::Parameter(size_t place) const
{
    return place < Parameters.size() ? Parameters[place] : std::string_view();
}

std::string ChatLine::Tag(std::string_view name) const
{
    for (std::string_view left = _tags; !left.empty();)
    {
        std::string_view value = cut(left, ';');
        if (cut(value, '=') == name)
            return unescaped(value);
    }
    return {};
}

ChatMessage ChatLine::Said() const
{
    std::string_view said = Parameter(1);
    if (said.starts_with(actionMark))
    {
        said.remove_prefix(actionMark.size());
        if (said.ends_with('\x01'))
            said.remove_suffix(1);
    }
    // The positions of emotes are character counts, so characters may be replaced but not removed, except at the end.
    std::u32string text = ToCodePoints(said);
    std::ranges::replace_if(
        text, [](char32_t c) { return c < 32 || c == 127; }, U' ');
    removeBlanksAtEnd(text);

    ChatMessage message{.UserName = std::string(Sender),
                        .PlainText = FromCodePoints(text),
                        .Emotes = readEmotes(Tag("emotes"), text),
                        .UserNameColor = Tag("color"),
                        .CheerBits = std::max(ToInt(Tag("bits")).value_or(0), 0)};
    if (!Tag("reply-parent-msg-id").empty())
    {
        // The service puts "@Ida " before answers to Ida. Viewers neither type nor see it. A name can contain blanks.
        if (message.PlainText.starts_with('@'))
            message.PlainText.erase(0, message.PlainText.find(' ', Tag("reply-parent-display-name").size()) + 1);
        message.IsToViewer = !EqualIgnoringCase("#" + Tag("reply-parent-user-login"), Parameter(0));
    }
    // Use the display name only if it differs just in letter case. Otherwise, others do not know the viewer by that
    // name.
    if (const std::string shown = Tag("display-name"); EqualIgnoringCase(shown, message.UserName))
        message.UserName = shown;
    if (!isColour(message.UserNameColor))
        message.UserNameColor.clear();
    const std::string badges = "," + Tag("badges");
    const auto wears = [&](const char* badge) { return badges.find(badge) != std::string::npos; };
    message.IsMod = Tag("mod") == "1" || wears(",moderator/");
    message.IsSubscriber = Tag("subscriber") == "1" || wears(",subscriber/") || wears(",founder/");
    return message;
}

} // namespace tarnwick
