#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A range, set in data, from which a new random number is drawn each time.
struct MinMaxRange
{
    float Min = 0;
    float Max = 0;

    static void Describe(TypeOf<MinMaxRange>& type)
    {
        type.Field("Min", &MinMaxRange::Min);
        type.Field("Max", &MinMaxRange::Max);
    }
    /// Both ends are included.
    float GetRandomValue() const { return Chance().Float(Min, Max); }
};

} // namespace tarnwick
