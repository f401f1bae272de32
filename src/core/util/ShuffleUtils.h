#pragma once
#include "engine/world/App.h"

namespace tarnwick::ShuffleUtils
{

/// Swaps each element with a random other one. Every order is possible, but they are not all equally likely.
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
