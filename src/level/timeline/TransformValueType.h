#pragma once

namespace tarnwick
{

/// One of the three components of an object's transform.
enum class TransformValueType : int
{
    Position,
    Rotation,
    Scale
};

} // namespace tarnwick
