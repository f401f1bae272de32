/*
 * Moves selected objects along one direction to align them, space them evenly or put them in a
 * row. Align and Distribute get their direction from the caller, while Chain derives it from the
 * camera and reads the selection itself. Every move goes through moveBy, by a distance that is the
 * difference between a wanted and a measured place along that direction.
 */
#include "editor/tools/AlignTool.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/render/Camera.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick::AlignTool
{

namespace
{
// The position is set between the two notifications, so the object is told both before and after
// it moves.
void moveBy(ObjectPlacedInLevel& placed, const Vector3& way)
{
    placed.OnPositionAboutToChange();
    placed.Self().SetPosition(placed.Position() + way);
    placed.OnPositionChanged();
}

/// The first of the objects that reach farthest.
template <class Reach>
ObjectPlacedInLevel& farthest(const Objects& objects, Reach reach)
{
    // The list must not be empty, because the result of max_element is dereferenced.
    return **std::ranges::max_element(objects, {}, [&](const auto& placed) { return reach(*placed); });
}

// Halves go down: 45 gives 0, and 46 gives 90. An angle of 350 lies above 270 + 45 and gives 360,
// not 0, so callers have to accept both.
float snapToClosest90Angle(float angle)
{
    const float below = (std::ceil(angle / 90) - 1) * 90;
    return angle <= below + 45 ? below : below + 90;
}

// The side before the camera's rotation is applied, with X to the right and Z towards the top, as
// in a view from above.
Vector3 sideOfScreen(ChainDirection side)
{
    switch (side)
    {
    case ChainDirection::Left:
        return {-1, 0, 0};
    case ChainDirection::Top:
        return {0, 0, 1};
    case ChainDirection::Bottom:
    case ChainDirection::CenterVertical:
        return {0, 0, -1};
    default:
        return {1, 0, 0};
    }
}
} // namespace

// The outermost object stays in place. With a goal of 10, an object that reaches 7 moves by 3
// along the direction, which is only right if the direction has length 1.
void Align::ToDirection(const Vector3& direction, const Objects& selectedLevelObjects)
{
    if (selectedLevelObjects.empty())
        return;
    const auto reach = [&](const ObjectPlacedInLevel& placed)
    { return Dot(direction, placed.GetPointOnBoundsInDirection(direction)); };
    const ObjectPlacedInLevel& anchor = farthest(selectedLevelObjects, reach);
    const float goal = reach(anchor);
    for (ObjectPlacedInLevel* placed : selectedLevelObjects)
        if (placed != &anchor)
            moveBy(*placed, direction * (goal - reach(*placed)));
}

void Align::ToCenter(const Vector3& alignDirection, const Objects& selectedLevelObjects)
{
    // Measured once before anything moves, so that the moves do not shift the goal.
    const Vector3 centre = ObjectPlacedInLevel::GetCenterOfObjects(selectedLevelObjects);
    for (ObjectPlacedInLevel* placed : selectedLevelObjects)
        moveBy(*placed, alignDirection * Dot(alignDirection, centre - placed->GetCenterOfBoundsPosition()));
}

void Distribute::ToDirection(const Vector3& direction, const Objects& selectedLevelObjects)
{
    if (selectedLevelObjects.size() < 3)
        return;
    const Vector3 way = direction.Unit();
    const auto along = [&](const ObjectPlacedInLevel& placed) { return Dot(way, placed.GetCenterOfBoundsPosition()); };
    ObjectPlacedInLevel& first = farthest(selectedLevelObjects, along);
    ObjectPlacedInLevel& last = farthest(selectedLevelObjects, [&](const auto& placed) { return -along(placed); });
    // Both searches return the first object if all centres are level along the direction, and then
    // there is no distance to divide.
    if (&first == &last)
        return;
    Objects between = selectedLevelObjects;
    std::erase_if(between, [&](const auto& placed) { return placed == &first || placed == &last; });
    // With outermost centres at 10 and 1 and two objects between them, the step is 9 / 3 = 3, and
    // they go to 7 and 4.
    const float from = along(first), step = (from - along(last)) / static_cast<float>(between.size() + 1);
    std::ranges::stable_sort(between, {}, [&](const auto& placed) { return -along(*placed); });
    float place = from;
    for (ObjectPlacedInLevel* placed : between)
    {
        place -= step;
        moveBy(*placed, way * (place - along(*placed)));
    }
}

void Chain::ChainObjects(ChainDirection chainDirection)
{
    // A copy, so sorting it leaves the order of the selection alone.
    Objects objects = LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
    if (objects.size() < 2)
        return;
    const Vector3 angles = Camera::Main()->Self().Euler();
    const float yaw = snapToClosest90Angle(angles.Y), pitch = snapToClosest90Angle(angles.X);
    // Looking straight down needs no tilt. In a level view, a quarter turn brings the Z of
    // sideOfScreen onto the Y axis.
    const float tilt = pitch == 90 ? 0 : pitch == 0 || pitch == 360 ? -90 : pitch;
    const Vector3 way = Quaternion::FromEuler({tilt, yaw, 0}) * sideOfScreen(chainDirection);
    // After snapping, the direction lies along a single axis, and the threshold ignores what
    // rounding leaves on the others.
    const int axis = std::abs(way.X) >= 0.2f ? 0 : std::abs(way.Y) >= 0.2f ? 1 : 2;
    const auto sortOn = [&](int sorted)
    {
        // The object farthest towards the chosen side comes first, so a positive direction needs
        // descending coordinates.
        const float sign = way[axis] > 0 ? -1.0f : 1.0f;
        std::ranges::stable_sort(objects, {}, [&](const auto& placed) { return placed->Position()[sorted] * sign; });
    };

    const bool areAtOnePlace =
        std::ranges::adjacent_find(objects, [&](const auto& a, const auto& b)
                                   { return std::abs(a->Position()[axis] - b->Position()[axis]) >= 0.01f; }) ==
        objects.end();
    // Objects level along the chain's axis have no order there, so the other axis that lies across
    // the view decides.
    if (areAtOnePlace)
        sortOn(axis == 2   ? (tilt == 0 ? 0 : 1)
               : axis == 1 ? (yaw == 0 || yaw == 180 || yaw == 360 ? 0 : 2)
                           : (tilt == 0 ? 2 : 1));
    else
        sortOn(axis);

    // The first object stays where it is, and each of the others touches the one before it.
    float place = objects.front()->CalculateGlobalBounds().Centre()[axis];
    float halfBefore = objects.front()->CalculateGlobalBounds().Extents()[axis];
    for (ObjectPlacedInLevel* placed : std::span(objects).subspan(1))
    {
        const Bounds box = placed->CalculateGlobalBounds();
        // With a direction of +1, a first centre at 10 and half sizes of 2 and 1, the next centre
        // is 10 - 3 = 7, and the boxes meet at 8.
        place -= way[axis] * (halfBefore + box.Extents()[axis]);
        halfBefore = box.Extents()[axis];
        Vector3 move;
        move[axis] = place - box.Centre()[axis];
        moveBy(*placed, move);
    }
}

} // namespace tarnwick::AlignTool
