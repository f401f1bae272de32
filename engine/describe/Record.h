#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Saves, levels and exports open every object, list and map with "$type"; plain records have none.
enum class RecordStyle
{
    Tagged,
    Plain
};

/// The value as JSON without white space.
template <class T>
std::string WriteRecord(Types& types, const T& value, RecordStyle style = RecordStyle::Tagged)
{
    Writer writer(types, style == RecordStyle::Tagged);
    return WriteJson(ValueOps<T>::Write(writer, value));
}

/// Reads what WriteRecord wrote. Throws DataError for anything that does not fit, and leaves `into` as it was.
/// Tags, where there are any, must name described types: nothing else is ever made.
template <class T>
void ReadRecord(Types& types, std::string_view text, T& into, const ParseLimits& limits = {},
                const std::string& file = {})
{
    Reader reader(types, file);
    reader.AddToLists = true;
    T fresh{};
    ValueOps<T>::Read(reader, ParseJson(text, file, limits), fresh);
    into = std::move(fresh);
}

} // namespace tarnwick
