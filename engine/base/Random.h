#pragma once
#include "engine/base/Vector.h"
#include <iterator>
#include <utility>

namespace tarnwick
{

/// A source of chance that repeats itself exactly when it is seeded alike, on every machine. A game has one, and the
/// order of its draws is the order of the calls.
class Random
{
public:
    explicit Random(uint64_t seed) { Seed(seed); }
    void Seed(uint64_t seed);

    uint32_t Bits();
    /// 0 to 1, both included.
    float Value() { return static_cast<float>(Bits() >> 8) / 0xFFFFFF; }
    /// Both ends included, whichever is the greater.
    float Float(float from, float to)
    {
        return std::clamp(LerpUnclamped(from, to, Value()), std::min(from, to), std::max(from, to));
    }
    /// `end` excluded; `from` when there is nothing between them.
    int Int(int from, int end);
    /// Each axis on its own.
    Vector3 Vector(const Vector3& from, const Vector3& to);
    Vector3 InUnitSphere();

    /// An element, each as likely as the next. The list must not be empty.
    template <class List>
    auto& Pick(List& list)
    {
        return *std::next(std::begin(list), Int(0, static_cast<int>(std::size(list))));
    }
    /// The position of an element, as likely as its weight is great; the first when all weigh nothing, -1 in an empty
    /// list.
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
    /// Each element changes places with any of the list. All orders occur, though not all equally often.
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
