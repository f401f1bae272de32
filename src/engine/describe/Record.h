#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// In saves, levels and exports, every object, list and map starts with "$type". Plain records have no tags.
enum class RecordStyle
{
    Tagged,
    Plain
};

/// Returns the value as JSON without white space.
template <class T>
std::string WriteRecord(Types& types, const T& value, RecordStyle style = RecordStyle::Tagged)
{
    Writer writer(types, style == RecordStyle::Tagged);
    return WriteJson(ValueOps<T>::Write(writer, value));
}

/// Reads what WriteRecord wrote. If anything does not fit, throws DataError and leaves `into` unchanged. Tags must name
/// described types; no other type is ever created.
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
