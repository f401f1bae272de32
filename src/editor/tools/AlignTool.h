#pragma once
#include "engine/world/Object.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// The side of the screen on which a chain begins. The two centre values behave like right and bottom.
enum class ChainDirection : int
{
    Left,
    Right,
    Top,
    Bottom,
    CenterHorizontal,
    CenterVertical
};

/// Aligns several objects in the editor. Each object moves along only one axis.
namespace AlignTool
{

using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

struct Align
{
    /// Moves the objects so that their sides in `direction` align with the outermost one.
    static void ToDirection(const Vector3& direction, const Objects& selectedLevelObjects);
    static void ToCenter(const Vector3& alignDirection, const Objects& selectedLevelObjects);
};

struct Distribute
{
    /// Distributes the objects evenly between the two outermost ones.
    static void ToDirection(const Vector3& direction, const Objects& selectedLevelObjects);
};

struct Chain
{
    /// Places the selected objects side by side, as seen on the screen.
    static void ChainObjects(ChainDirection chainDirection);
};

} // namespace AlignTool

} // namespace tarnwick
