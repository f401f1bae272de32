#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// A colour and its replacement.
struct ColorPair
{
    Colour32 Old;
    Colour32 New;

    static void Describe(TypeOf<ColorPair>& type)
    {
        type.Field("Old", &ColorPair::Old);
        type.Field("New", &ColorPair::New);
    }
};

} // namespace tarnwick
