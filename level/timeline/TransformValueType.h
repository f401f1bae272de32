#pragma once

namespace tarnwick
{

/// One of the three things that place an object.
enum class TransformValueType : int
{
    Position,
    Rotation,
    Scale
};

} // namespace tarnwick
