/*
 * Turns the compiler's printed list of enumerators into a table, and looks up names and values in
 * it. ReadEnumerators relies on the list having one entry for each value from `lowest` upwards, so
 * the position of an entry gives its value. Both lookups search the table from the front and fall
 * back on decimal numbers.
 */
#include "engine/describe/EnumNames.h"
#include <cctype>
#include <charconv>

namespace tarnwick
{

std::vector<EnumEntry> detail::ReadEnumerators(std::string_view spelled, int lowest)
{
    // "… Values = {(Side)-1, Side::Left, Side::Right, (Side)2}]". Brackets and casts depend on the compiler.
    spelled.remove_prefix(spelled.find("Values = "));
    spelled.remove_suffix(2);
    const auto isInName = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
    std::vector<EnumEntry> entries;
    for (int64_t value = lowest;; ++value)
    {
        const size_t comma = spelled.find(", ");
        const std::string_view one = spelled.substr(0, comma);
        // Walks back over the last word: "Side::Left" leaves "Left", while "(Side)2" leaves "2",
        // which is no name and is skipped.
        size_t start = one.size();
        while (start > 0 && isInName(static_cast<unsigned char>(one[start - 1])))
            --start;
        if (start < one.size() && !std::isdigit(static_cast<unsigned char>(one[start])))
            entries.push_back({one.substr(start), value});
        if (comma == std::string_view::npos)
            return entries;
        spelled.remove_prefix(comma + 2);
    }
}

std::string NameInEnum(std::span<const EnumEntry> entries, int64_t value)
{
    for (const EnumEntry& entry : entries)
        if (entry.Value == value)
            return std::string(entry.Name);
    return std::to_string(value);
}

bool ValueInEnum(std::span<const EnumEntry> entries, std::string_view text, int64_t& value)
{
    for (const EnumEntry& entry : entries)
        if (entry.Name == text)
        {
            value = entry.Value;
            return true;
        }
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number, so "12x" fails and `value` stays unchanged.
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    value = number;
    return true;
}

} // namespace tarnwick
