#include "engine/describe/EnumNames.h"
#include <charconv>

namespace tarnwick
{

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
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    value = number;
    return true;
}

} // namespace tarnwick
