#pragma once
#include "engine/base/Vector.h"
#include <iterator>
#include <utility>

namespace tarnwick
{

/// A random number generator. The same seed gives the same sequence on every machine. A game has one generator, so the
/// order of the calls matters.
class Random
{
public:
    explicit Random(uint64_t seed) { Seed(seed); }
    void Seed(uint64_t seed);

    uint32_t Bits();
    /// 0 to 1, both included.
    float Value() { return static_cast<float>(Bits() >> 8) / 0xFFFFFF; }
    /// Includes both ends, which may be given in either order.
    float Float(float from, float to)
    {
        return std::clamp(LerpUnclamped(from, to, Value()), std::min(from, to), std::max(from, to));
    }
    /// Excludes `end`. Returns `from` if the range is empty.
    int Int(int from, int end);
    /// Draws each axis separately.
    Vector3 Vector(const Vector3& from, const Vector3& to);
    Vector3 InUnitSphere();

    /// Returns a random element; all are equally likely. The list must not be empty.
    template <class List>
    auto& Pick(List& list)
    {
        return *std::next(std::begin(list), Int(0, static_cast<int>(std::size(list))));
    }
    /// Returns the index of a random element, with a probability proportional to its weight. Returns 0 if all weights
    /// are zero, and -1 for an empty list.
    template <class List, class WeightOf>
    int PickWeighted(const List& list, WeightOf weightOf)
    {
        double total = 0, sum = 0;
        for (const auto& element : list)
            total += weightOf(element);
        int index = -1, count = static_cast<int>(std::size(list));
        for (double reach = count > 0 ? Value() * total : 0; ++index < count;)
            if (sum += weightOf(list[index]); reach <= sum)
                return index;
        return count - 1;
    }
    /// Swaps each element with a random one of the whole list. All orders occur, though not all equally often.
    template <class List>
    void Shuffle(List& list)
    {
        int count = static_cast<int>(std::size(list));
        for (int i = 0; i < count; ++i)
            std::swap(list[i], list[Int(0, count)]);
    }

private:
    uint64_t _state = 0;
};

} // namespace tarnwick
