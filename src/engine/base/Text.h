#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

// All text is UTF-8. Nothing here depends on the machine's language, so the same text gives the same result everywhere.
// Invalid UTF-8 bytes are read as U+FFFD.

std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view codePoints);
/// Converts to 16-bit units, in which the game's texts count lengths and line breaks.
std::u16string ToUtf16(std::string_view text);

/// Splits at every separator. Empty parts are kept, and an empty text gives one empty part.
std::vector<std::string> Split(std::string_view text, char separator = ' ');
/// Splits at each run of white space. There are no empty parts.
std::vector<std::string> SplitAtWhiteSpace(std::string_view text);
std::string Join(std::span<const std::string> parts, std::string_view separator);
/// Removes white space of any script from both ends.
std::string Trim(std::string_view text);
/// Converts Latin, Greek, Cyrillic and Armenian letters. Other characters stay as they are.
std::string LowerCase(std::string_view text);
/// Replaces every occurrence, in one pass from left to right. An empty `what` changes nothing.
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

/// Returns a number below 0, 0 or above 0. Plain `<` and `==` compare texts by code point and are case-sensitive.
int CompareIgnoringCase(std::string_view a, std::string_view b);
inline bool EqualIgnoringCase(std::string_view a, std::string_view b) { return CompareIgnoringCase(a, b) == 0; }
/// Compares names in the order in which people look for them. Accents and letter case only matter between names that
/// are otherwise equal.
int CompareNames(std::string_view a, std::string_view b);

/// Returns the shortest text that reads back as the same number: "0.1", "3", "-1.5E-07", "NaN", "Infinity".
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(long long value);
inline std::string ToText(long value) { return ToText(static_cast<long long>(value)); }
inline std::string ToText(int value) { return ToText(static_cast<long long>(value)); }
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(const char* value) { return value; }
/// Returns null unless the whole text, apart from surrounding white space, is a number in range.
std::optional<int> ToInt(std::string_view text);
std::optional<int64_t> ToInt64(std::string_view text);
std::optional<float> ToFloat(std::string_view text);

/// Replaces "{0}", "{1}"… with the arguments; "{{" and "}}" are single braces. A placeholder without an argument stays
/// in the text, so that a faulty translation is visible instead of failing.
std::string FormatList(std::string_view format, std::span<const std::string> arguments);
template <class... T>
std::string Format(std::string_view format, const T&... arguments)
{
    const std::string texts[] = {ToText(arguments)..., std::string()};
    return FormatList(format, std::span(texts, sizeof...(T)));
}

} // namespace tarnwick
