#pragma once
#include "engine/world/Object.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// On which side of the screen a chain begins. The two centres chain like right and bottom.
enum class ChainDirection : int
{
    Left,
    Right,
    Top,
    Bottom,
    CenterHorizontal,
    CenterVertical
};

/// Brings several objects of the editor into line. Each moves along one axis only.
namespace AlignTool
{

using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

struct Align
{
    /// Their far sides, at the farthest of them.
    static void ToDirection(const Vector3& direction, const Objects& selectedLevelObjects);
    static void ToCenter(const Vector3& alignDirection, const Objects& selectedLevelObjects);
};

struct Distribute
{
    /// Evenly between the two outermost.
    static void ToDirection(const Vector3& direction, const Objects& selectedLevelObjects);
};

struct Chain
{
    /// The editor's selection, side by side as one sees it.
    static void ChainObjects(ChainDirection chainDirection);
};

} // namespace AlignTool

} // namespace tarnwick
