#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// What is drawn the more often the more it weighs.
class Weighted
{
public:
    virtual ~Weighted() = default;
    virtual int GetWeight() const = 0;
};

namespace WeightedRandomPicker
{

/// Null for an empty list; the first when nothing weighs anything.
template <class T>
requires std::is_base_of_v<Weighted, T> T* PickFromList(std::vector<T>& weightedAlternatives)
{
    int index = Chance().PickWeighted(weightedAlternatives, [](const T& one) { return one.GetWeight(); });
    return index < 0 ? nullptr : &weightedAlternatives[static_cast<size_t>(index)];
}

} // namespace WeightedRandomPicker

} // namespace tarnwick
