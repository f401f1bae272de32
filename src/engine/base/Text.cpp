/*
 * Reads, compares, converts and formats UTF-8 text without depending on the system's language
 * settings. Functions that care about characters walk through the text with takeCodePoint, which
 * shortens the view it is given, and those that build UTF-8 from code points use `add`. Broken
 * input never fails: it turns into the replacement character. Split, Replace and FormatList search
 * the bytes directly. Numbers pass through numberText and readNumber, and FormatList also reads
 * its placeholders with the latter.
 */
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace tarnwick
{

namespace
{

constexpr char32_t Unreadable = 0xFFFD;

bool isSurrogate(char32_t c) { return c >= 0xD800 && c <= 0xDFFF; }

/// Removes one code point from the front of a non-empty text and returns it.
char32_t takeCodePoint(std::string_view& text)
{
    // Gives 0 past the end. That is no continuation byte, so a character that is cut off ends the
    // loop below early.
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0u; };
    uint32_t first = byte(0);
    // The leading bits tell the length. Continuation bytes and impossible first bytes get 0 and
    // are rejected below.
    size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    constexpr char32_t Smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    // Drops the length bits of the first byte; each further byte adds six bits. E3 81 82 starts as
    // 3, becomes 0xC1 and ends as 0x3042.
    char32_t c = length == 1 ? first : first & (0x7Fu >> length);
    size_t taken = 1;
    for (; taken < length && byte(taken) >> 6 == 2; ++taken)
        c = c << 6 | (byte(taken) & 0x3F);
    // The smallest value per length rules out needlessly long forms: C0 80 would give 0, which
    // must take one byte.
    bool sound = length > 0 && taken == length && c >= Smallest[length] && c <= 0x10FFFF && !isSurrogate(c);
    // After an error just one byte is skipped, so a valid character right behind it is not lost. A
    // cut-off E3 81 therefore gives two replacement characters. At least one byte goes each time,
    // which lets the callers' loops end.
    text.remove_prefix(sound ? length : 1);
    return sound ? c : Unreadable;
}

void add(std::string& text, char32_t c)
{
    if (c > 0x10FFFF || isSurrogate(c))
        c = Unreadable;
    auto put = [&](uint32_t byte) { text += static_cast<char>(byte); };
    if (c < 0x80)
        return put(c);
    if (c < 0x800)
        put(0xC0 | c >> 6);
    else if (c < 0x10000)
        put(0xE0 | c >> 12), put(0x80 | (c >> 6 & 0x3F));
    else
        put(0xF0 | c >> 18), put(0x80 | (c >> 12 & 0x3F)), put(0x80 | (c >> 6 & 0x3F));
    // The last six bits are written the same way for all lengths above one byte.
    put(0x80 | (c & 0x3F));
}

bool isWhiteSpace(char32_t c)
{
    // Includes the no-break space 0xA0 and the full-width space 0x3000, but not the zero-width
    // space 0x200B.
    return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// Maps one code point to one code point. Whatever is not covered here comes back unchanged.
char32_t lower(char32_t c)
{
    auto within = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
    if (c < 0x80)
        return within('A', 'Z') ? c + 32 : c;
    // The two exceptions are the multiplication sign and an unassigned position.
    if ((within(0xC0, 0xDE) && c != 0xD7) || (within(0x391, 0x3AB) && c != 0x3A2) || within(0x410, 0x42F))
        return c + 32;
    // Must come before the alternating ranges, which would make it 0x131, the i without a dot.
    if (c == 0x130)
        return 'i';
    if (c == 0x178)
        return 0xFF;
    if (c == 0x1E9E)
        return 0xDF;
    // Ranges in which upper and lower case alternate. Upper-case letters are odd in the first group and even in the
    // second.
    if (within(0x139, 0x148) || within(0x1AF, 0x1B0) || within(0x179, 0x17E) || within(0x1CD, 0x1DC) ||
        within(0x4C1, 0x4CE))
        return c % 2 ? c + 1 : c;
    if (within(0x100, 0x137) || within(0x14A, 0x177) || within(0x1A0, 0x1A5) || within(0x1DE, 0x1EF) ||
        within(0x1F8, 0x21F) || within(0x222, 0x233) || within(0x460, 0x481) || within(0x48A, 0x4BF) ||
        within(0x4D0, 0x52F) || within(0x1E00, 0x1E95) || within(0x1EA0, 0x1EFF))
        return c % 2 ? c : c + 1;
    if (within(0x400, 0x40F))
        return c + 80;
    if (within(0x531, 0x556))
        return c + 48;
    if (within(0xFF21, 0xFF3A)) // the full-width Latin letters of Japanese text
        return c + 32;
    // Greek capitals with an accent lie at irregular distances from their small letters. 0x4C0 has
    // its partner behind the alternating range that follows it.
    switch (c)
    {
    case 0x386:
        return 0x3AC;
    case 0x388:
    case 0x389:
    case 0x38A:
        return c + 37;
    case 0x38C:
        return 0x3CC;
    case 0x38E:
    case 0x38F:
        return c + 63;
    case 0x4C0:
        return 0x4CF;
    default:
        return c;
    }
}

/// Returns the letter without its accent, for the Latin letters used in European names.
char32_t plain(char32_t c)
{
    // U+00C0 to U+017F in order. A blank marks a character without a plain letter.
    constexpr std::string_view Letters = "AAAAAAACEEEEIIIIDNOOOOO OUUUUYTsaaaaaaaceeeeiiiidnooooo ouuuuyty"
                                         "AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGgGgGgHhHhIiIiIiIiIiIiJjKkkLlLlLlLlLl"
                                         "NnNnNnnNnOoOoOoOoRrRrRrSsSsSsSsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
    static_assert(Letters.size() == 0x180 - 0xC0);
    // For example, 0xE9 is at index 41, which holds 'e'. A ligature becomes a single letter.
    if (c < 0xC0 || c >= 0x180 || Letters[c - 0xC0] == ' ')
        return c;
    return static_cast<char32_t>(Letters[c - 0xC0]);
}

template <class Fold>
int compare(std::string_view a, std::string_view b, Fold fold)
{
    while (!a.empty() && !b.empty())
    {
        char32_t x = fold(takeCodePoint(a)), y = fold(takeCodePoint(b));
        if (x != y)
            return x < y ? -1 : 1;
    }
    // One text has ended. If the other goes on, the shorter one comes first: "ab" against "abc"
    // gives 0 - 1 = -1.
    return static_cast<int>(!a.empty()) - static_cast<int>(!b.empty());
}

template <class T>
std::string numberText(T value)
{
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    T size = std::abs(value);
    // Plain digits are used from 0.00001 to below 1e15, so 0.5 stays "0.5" but 1e20 becomes
    // "1E+20". This also limits the length: even a double needs no more than about 24 characters,
    // well within the buffer.
    bool plainly = size == 0 || (size >= static_cast<T>(1e-5) && size < static_cast<T>(1e15));
    char buffer[64];
    // Without a given precision, to_chars writes the fewest digits that read back as the same
    // value.
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value,
                             plainly ? std::chars_format::fixed : std::chars_format::scientific)
                   .ptr;
    std::replace(buffer, end, 'e', 'E');
    return std::string(buffer, end);
}

template <class T>
std::optional<T> readNumber(std::string_view text)
{
    // Must outlive the parsing, because the pointers below lead into it.
    std::string trimmed = Trim(text);
    const char* begin = trimmed.data();
    const char* end = begin + trimmed.size();
    // from_chars does not accept a plus sign. In "+-5" it is left in place, so that the text is
    // refused.
    if (trimmed.size() > 1 && *begin == '+' && begin[1] != '-')
        ++begin;
    T value{};
    auto [stop, error] = std::from_chars(begin, end, value);
    // The whole text must be a number: "12px" gives nothing, and neither does a value too large
    // for the type.
    return error == std::errc() && stop == end && begin != end ? std::optional(value) : std::nullopt;
}

} // namespace

std::u32string ToCodePoints(std::string_view text)
{
    std::u32string result;
    while (!text.empty())
        result += takeCodePoint(text);
    return result;
}

std::string FromCodePoints(std::u32string_view codePoints)
{
    std::string result;
    for (char32_t c : codePoints)
        add(result, c);
    return result;
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string result;
    while (!text.empty())
    {
        char32_t c = takeCodePoint(text);
        // Code points from 0x10000 on take two units. 0xD7C0 is 0xD800 less 0x40, which subtracts
        // 0x10000 before the shift. 0x1F600 gives 0xD83D and 0xDE00.
        if (c >= 0x10000)
            result += static_cast<char16_t>(0xD7C0 + (c >> 10));
        result += static_cast<char16_t>(c >= 0x10000 ? 0xDC00 | (c & 0x3FF) : c);
    }
    return result;
}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        parts.emplace_back(text.substr(0, end));
    // The rest is added even if it is empty, so there is always one part more than separators:
    // "a\n" gives "a" and "".
    parts.emplace_back(text);
    return parts;
}

std::vector<std::string> SplitAtWhiteSpace(std::string_view text)
{
    std::vector<std::string> parts;
    bool within = false;
    while (!text.empty())
    {
        char32_t c = takeCodePoint(text);
        if (isWhiteSpace(c))
            within = false;
        else
        {
            // A part is opened by its first character, so runs of white space leave no empty
            // parts.
            if (!within)
                parts.emplace_back();
            within = true;
            add(parts.back(), c);
        }
    }
    return parts;
}

std::string Join(std::span<const std::string> parts, std::string_view separator)
{
    std::string result;
    for (const std::string& part : parts)
    {
        // Compares addresses, not contents, so an empty first part is still followed by a
        // separator.
        if (&part != parts.data())
            result += separator;
        result += part;
    }
    return result;
}

std::string Trim(std::string_view text)
{
    const char* begin = nullptr;
    const char* end = nullptr;
    while (!text.empty())
    {
        const char* here = text.data();
        if (isWhiteSpace(takeCodePoint(text)))
            continue;
        begin = begin ? begin : here;
        // Moves on after each visible character, so inner spaces are kept. The original bytes are
        // copied, even broken ones. If nothing is visible, both pointers stay null and the result
        // is empty.
        end = text.data();
    }
    return std::string(begin, end);
}

std::string LowerCase(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    while (!text.empty())
        add(result, lower(takeCodePoint(text)));
    return result;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with)
{
    std::string result;
    // An empty `what` would be found at the start forever, so it replaces nothing. Inserted text
    // is not searched again: replacing "aa" by "a" in "aaa" gives "aa".
    for (size_t at; !what.empty() && (at = text.find(what)) != text.npos; text.remove_prefix(at + what.size()))
        result.append(text.substr(0, at)).append(with);
    return result.append(text);
}

int CompareIgnoringCase(std::string_view a, std::string_view b) { return compare(a, b, lower); }

int CompareNames(std::string_view a, std::string_view b)
{
    // Accents and case decide just between names that are otherwise equal. "Émile" thus stands
    // beside "Emile" and not behind "Zoe". The result is 0 for identical bytes alone, which keeps
    // the order of a sorted list definite.
    if (int order = compare(a, b, [](char32_t c) { return lower(plain(c)); }))
        return order;
    if (int order = CompareIgnoringCase(a, b))
        return order;
    return -a.compare(b); // "anna" before "Anna"
}

std::string ToText(float value) { return numberText(value); }
std::string ToText(double value) { return numberText(value); }
std::string ToText(long long value) { return std::to_string(value); }

std::optional<int> ToInt(std::string_view text) { return readNumber<int>(text); }
std::optional<int64_t> ToInt64(std::string_view text) { return readNumber<int64_t>(text); }
std::optional<float> ToFloat(std::string_view text) { return readNumber<float>(text); }

std::string FormatList(std::string_view format, std::span<const std::string> arguments)
{
    std::string result;
    for (size_t i = 0; i < format.size(); ++i)
    {
        char c = format[i];
        bool brace = c == '{' || c == '}';
        // A doubled brace stands for one: this skips the first and the second is added below.
        if (brace && i + 1 < format.size() && format[i + 1] == c)
            ++i;
        else if (c == '{')
        {
            // If there is no closing brace, `end` is the length of the format, and the test below
            // fails.
            size_t end = std::min(format.find('}', i), format.size());
            auto number = readNumber<uint32_t>(format.substr(i + 1, end - i - 1));
            if (end < format.size() && number && *number < arguments.size())
            {
                // Arguments are copied as they are, so braces inside them are not taken for
                // placeholders.
                result += arguments[*number];
                i = end;
                continue;
            }
        }
        // Placeholders without a matching argument stay visible: "{5}" with two arguments remains
        // "{5}".
        result += c;
    }
    return result;
}

} // namespace tarnwick
