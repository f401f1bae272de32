#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A number that is drawn anew each time, set in data.
struct MinMaxRange
{
    float Min = 0;
    float Max = 0;

    static void Describe(TypeOf<MinMaxRange>& type)
    {
        type.Field("Min", &MinMaxRange::Min);
        type.Field("Max", &MinMaxRange::Max);
    }
    /// Both ends included.
    float GetRandomValue() const { return Chance().Float(Min, Max); }
};

} // namespace tarnwick
