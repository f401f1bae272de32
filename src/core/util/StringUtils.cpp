/*
 * Converts and edits text: numbers to words, colours to markup, gzip packing and repeated
 * replacement. The functions keep no state between calls. Number words are built by a recursive
 * helper that splits off millions, thousands and hundreds and then writes the rest below 100 from
 * two tables.
 */
#include "core/util/StringUtils.h"
#include "engine/base/Text.h"
#include <istream>
#include <ostream>

namespace tarnwick
{

namespace
{
// 64 MiB, or 67'108'864 bytes. Limits the memory that a small compressed stream can claim when it
// is unpacked.
constexpr size_t longestUnzippedText = 64 << 20;

constexpr const char* units[] = {"zero",     "one",     "two",     "three",     "four",     "five",    "six",
                                 "seven",    "eight",   "nine",    "ten",       "eleven",   "twelve",  "thirteen",
                                 "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
constexpr const char* tens[] = {"", "", "twenty", "thirty", "forty", "fifty", "sixty", "seventy", "eighty", "ninety"};

std::string words(int64_t number) // 64 bits, because the smallest int has no positive counterpart in 32
{
    if (number == 0)
        return units[0];
    if (number < 0)
        return "minus " + words(-number);
    std::string text;
    // Writes how often `unit` fits and keeps the remainder, so the calls must go from the largest
    // unit to the smallest. For 2'345 the thousands give "two thousand " and leave 345, then the
    // hundreds add "three hundred " and leave 45.
    auto take = [&](int64_t unit, const char* name)
    {
        if (number >= unit)
            text += words(number / unit) + name;
        number %= unit;
    };
    take(1'000'000, " million ");
    take(1'000, " thousand ");
    take(100, " hundred ");
    if (number == 0)
        return text;
    if (!text.empty())
        text += "and ";
    if (number < 20)
        return text + units[number];
    // 20 to 99 remain here, so the two empty entries of `tens` are not reached. 45 becomes
    // "forty-five", and 40 stays "forty".
    text += tens[number / 10];
    return number % 10 ? text + "-" + units[number % 10] : text;
}
} // namespace

std::vector<std::string> StringUtils::GetNonEmptySplitOfCommaSeparatedString(std::string_view commaSeparatedString)
{
    return commaSeparatedString.empty() ? std::vector<std::string>() : Split(commaSeparatedString, ',');
}

std::string StringUtils::IntegerToStringVerbalExpression(int number) { return words(number); }

std::string StringUtils::AddSpacesToCamelCasedString(std::string_view camelCasedString)
{
    std::string text;
    for (char c : camelCasedString)
    {
        // Capitals in a row are separated too: "HTTPPort" becomes "H T T P Port".
        if (c >= 'A' && c <= 'Z' && !text.empty())
            text += ' ';
        text += c;
    }
    return text;
}

Bytes StringUtils::Zip(std::string_view text) { return Gzip(text); }

std::string StringUtils::Unzip(std::span<const uint8_t> bytes) { return GunzipText(bytes, longestUnzippedText); }

void StringUtils::CopyTo(std::istream& src, std::ostream& dest)
{
    char buffer[4096];
    // The last block is usually short and sets the stream's fail state, so the loop tests the
    // bytes delivered instead. A source of 5000 bytes gives 4096, then 904, then 0.
    while (src.read(buffer, sizeof(buffer)), src.gcount() > 0)
        dest.write(buffer, src.gcount());
}

std::string StringUtils::AddColor(std::string_view baseText, const Colour& color)
{
    return "<color=" + ToHex(color) + ">" + std::string(baseText) + "</color>";
}

std::string StringUtils::ToHex(const Colour& color)
{
    // Negative components become 0, because they would wrap to huge values as unsigned. 0.5 gives
    // 127.5, which is cut to 127 and written as 7F.
    auto part = [](float value) { return static_cast<unsigned>(std::max(0, CutToInt(value * 255))); };
    char text[32];
    std::snprintf(text, sizeof(text), "#%02X%02X%02X", part(color.R), part(color.G), part(color.B));
    return text;
}

std::string StringUtils::ReplaceAll(std::string text, std::string_view oldValue, std::string_view newValue,
                                    int maxReplacements)
{
    // The limit matters when `newValue` contains `oldValue`: replacing "a" with "aa" doubles the
    // matches in every pass and would not end by itself. A limit of 0 still allows one pass.
    for (int pass = 0; pass <= maxReplacements; ++pass)
    {
        size_t length = text.size();
        text = Replace(text, oldValue, newValue);
        if (text.size() == length)
            break;
    }
    return text;
}

} // namespace tarnwick
