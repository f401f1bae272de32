#pragma once
#include "engine/world/App.h"

namespace tarnwick::ShuffleUtils
{

/// Every element changes places with any other: all orders occur, though not all equally often.
template <class List>
void ShuffleList(List& list)
{
    Chance().Shuffle(list);
}
template <class Array>
void ShuffleArray(Array& array)
{
    ShuffleList(array);
}
/// The list must not be empty.
template <class List>
auto& PickRandom(List& list)
{
    return Chance().Pick(list);
}

} // namespace tarnwick::ShuffleUtils
