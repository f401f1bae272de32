#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace tarnwick
{

/// The range that contains the values of an enumeration. Specialise it for an enumeration with values outside.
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

/// The compiler prints a declared enumerator by name, and any other value as a number.
template <auto... Values>
constexpr const char* Spelled()
{
    return __PRETTY_FUNCTION__;
}
template <class E, int... I>
constexpr const char* SpelledRange(std::integer_sequence<int, I...>)
{
    return Spelled<static_cast<E>(I + EnumRange<E>::Lowest)...>();
}
/// Parses that text at runtime. The compiler would need a fifth of a second for it, in every file again.
std::vector<EnumEntry> ReadEnumerators(std::string_view spelled, int lowest);
} // namespace detail

/// All enumerators of an `enum class`, ordered by value. They are taken from the declaration itself.
template <class E>
std::span<const EnumEntry> EnumEntries()
{
    using Range = EnumRange<E>;
    constexpr const char* spelled =
        detail::SpelledRange<E>(std::make_integer_sequence<int, Range::Highest - Range::Lowest + 1>());
    static const std::vector<EnumEntry> entries = detail::ReadEnumerators(spelled, Range::Lowest);
    return entries;
}

/// Returns the declared name, or the number as text if the value has no name.
std::string NameInEnum(std::span<const EnumEntry> entries, int64_t value);
/// Accepts a declared name or a decimal number. Returns false for anything else.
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
