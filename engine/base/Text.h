#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

// All text is UTF-8, and nothing here asks for the machine's language: the same text gives the same result everywhere.
// Bytes that are no UTF-8 read as U+FFFD.

std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view codePoints);
/// 16-bit units: what lengths and line breaks of the game's texts count in.
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);

/// Cuts at every separator; empty parts stay, and an empty text is one empty part.
std::vector<std::string> Split(std::string_view text, char separator = ' ');
/// Cuts at any run of white space; there are no empty parts.
std::vector<std::string> SplitAtWhiteSpace(std::string_view text);
std::string Join(std::span<const std::string> parts, std::string_view separator);
/// Without the white space (that of all scripts) at both ends.
std::string Trim(std::string_view text);
/// Latin, Greek, Cyrillic and Armenian letters; others stay as they are.
std::string LowerCase(std::string_view text);
/// Every occurrence, in one pass from left to right. An empty `what` changes nothing.
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

/// Below 0, 0 or above 0. Plain `<` and `==` of two texts compare by code point, letter case included.
int CompareIgnoringCase(std::string_view a, std::string_view b);
inline bool EqualIgnoringCase(std::string_view a, std::string_view b) { return CompareIgnoringCase(a, b) == 0; }
/// The order in which people look for names: accents and letter case count only between names that are otherwise equal.
int CompareNames(std::string_view a, std::string_view b);

/// The shortest text that reads back as the same number: "0.1", "3", "-1.5E-07", "NaN", "Infinity".
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(int64_t value);
inline std::string ToText(int value) { return ToText(static_cast<int64_t>(value)); }
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(const char* value) { return value; }
/// None unless the whole text, white space around it aside, is a number that fits.
std::optional<int> ToInt(std::string_view text);
std::optional<int64_t> ToInt64(std::string_view text);
std::optional<float> ToFloat(std::string_view text);

/// Puts the arguments in place of "{0}", "{1}"…; "{{" and "}}" are single braces. What names no argument stays as it
/// stands, so that a faulty translation shows instead of failing.
std::string FormatList(std::string_view format, std::span<const std::string> arguments);
template <class... T>
std::string Format(std::string_view format, const T&... arguments)
{
    const std::string texts[] = {ToText(arguments)..., std::string()};
    return FormatList(format, std::span(texts, sizeof...(T)));
}

} // namespace tarnwick
