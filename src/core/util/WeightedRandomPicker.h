#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Something that can be picked at random. The higher its weight, the more often it is picked.
class Weighted
{
public:
    virtual ~Weighted() = default;
    virtual int GetWeight() const = 0;
};

namespace WeightedRandomPicker
{

/// Returns null if the list is empty, and the first element if all weights are 0.
template <class T>
requires std::is_base_of_v<Weighted, T> T* PickFromList(std::vector<T>& weightedAlternatives)
{
    int index = Chance().PickWeighted(weightedAlternatives, [](const T& one) { return one.GetWeight(); });
    return index < 0 ? nullptr : &weightedAlternatives[static_cast<size_t>(index)];
}

} // namespace WeightedRandomPicker

} // namespace tarnwick
