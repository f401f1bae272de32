#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace tarnwick
{

/// Where the values of an enumeration lie. Specialise it for one that reaches outside.
template <class E>
struct EnumRange
{
    static constexpr int Lowest = -1, Highest = 128;
};

/// A declared value of an enumeration.
struct EnumEntry
{
    std::string_view Name;
    int64_t Value;
};

namespace detail
{
template <auto Value>
constexpr std::string_view EnumeratorName()
{
    // The compiler writes a declared enumerator by name and any other value as a cast.
    std::string_view text = __PRETTY_FUNCTION__;
    size_t from = text.find("Value = ") + 8;
    size_t to = text.find_first_of(";]", from);
    text = text.substr(from, to - from);
    if (text[0] == '(' || text[0] == '-' || (text[0] >= '0' && text[0] <= '9'))
        return {};
    size_t colon = text.rfind(':');
    return colon == std::string_view::npos ? text : text.substr(colon + 1);
}

/// The name of a class or enumeration without its namespace.
template <class T>
constexpr std::string_view ClassName()
{
    std::string_view text = __PRETTY_FUNCTION__;
    size_t from = text.find("T = ") + 4;
    text = text.substr(from, text.find_first_of(";]", from) - from);
    size_t colon = text.rfind(':');
    return colon == std::string_view::npos ? text : text.substr(colon + 1);
}
template <class E, int... I>
constexpr auto EnumTable(std::integer_sequence<int, I...>)
{
    constexpr std::array<std::string_view, sizeof...(I)> names{
        EnumeratorName<static_cast<E>(I + EnumRange<E>::Lowest)>()...};
    constexpr size_t count = [](const auto& all)
    {
        size_t found = 0;
        for (const auto& name : all)
            found += !name.empty();
        return found;
    }(names);
    std::array<EnumEntry, count> table{};
    size_t next = 0;
    for (size_t i = 0; i < names.size(); ++i)
        if (!names[i].empty())
            table[next++] = {names[i], static_cast<int64_t>(i) + EnumRange<E>::Lowest};
    return table;
}

template <class E>
inline constexpr auto
    Enumerators = EnumTable<E>(std::make_integer_sequence<int, EnumRange<E>::Highest - EnumRange<E>::Lowest + 1>());
} // namespace detail

/// All enumerators of an `enum class` by value, read off the declaration itself.
template <class E>
constexpr std::span<const EnumEntry> EnumEntries()
{
    return detail::Enumerators<E>;
}

/// The declared name, or the number as text for a value without one.
std::string NameInEnum(std::span<const EnumEntry> entries, int64_t value);
/// Takes a declared name or a decimal number; false for anything else.
bool ValueInEnum(std::span<const EnumEntry> entries, std::string_view text, int64_t& value);

template <class E>
std::string EnumName(E value)
{
    return NameInEnum(EnumEntries<E>(), static_cast<int64_t>(value));
}
template <class E>
bool EnumValue(std::string_view text, E& value)
{
    int64_t number;
    if (!ValueInEnum(EnumEntries<E>(), text, number))
        return false;
    value = static_cast<E>(number);
    return true;
}

} // namespace tarnwick
