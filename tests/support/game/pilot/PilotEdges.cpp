#include "tests/support/game/pilot/PilotEdges.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "flow/lift/FalloutCatcher.h"

namespace tarnwick
{

namespace
{
/// What a robot can do, in units. The cells of the flood are one unit wide.
constexpr float stepHeight = 1, jumpHeight = 3.6f, leapHeight = 3.2f, longestLeap = 9;
constexpr float farthest = 60, deepest = 60, bottomless = 150;
constexpr size_t mostCells = 20000;

/// True if a robot with its feet at one point fits through to the other.
bool isFree(const Vector3& from, const Vector3& to)
{
    constexpr float width = 0.72f;
    for (const float height : {0.8f, 2.0f, 3.4f})
        if (const Vector3 up(0, height, 0);
            PhysicsManager::FindWallOrFloor(Cast::Between(from + up, to + up).Ball(width)))
            return false;
    return true;
}

Hit floorBelow(const Vector3& feet)
{
    constexpr float width = 0.6f;
    const Vector3 hip = feet + Vector3(0, 0.8f, 0);
    return PhysicsManager::FindWallOrFloor(Cast::Along(hip, -Vector3::Up(), bottomless).Ball(width));
}

/// True if a volume below the edge is there for those who fall. In the arena, players are put back into the lift. In
/// levels without it, they lose their way or their body, so the volume below everything does not count there.
bool isCaught(const Vector3& edge)
{
    std::array<Hit, 16> hits;
    const Cast down = Cast::Along(edge, -Vector3::Up(), bottomless).WithTriggers();
    return std::ranges::any_of(App::Current().Get<Physics>().All(down, hits),
                               [&](const Hit& hit)
                               {
                                   return hit.IsTrigger && hit.Who->Box().Max.Y < edge.Y &&
                                          !(hit.Who->Find<FalloutCatcher>() &&
                                            GameModeManager::IsCurrentLevelHidingTheArena());
                               });
}

std::tuple<int, int, int> cellOf(const Vector3& point, const Vector3& size)
{
    return {RoundToInt(point.X / size.X), RoundToInt(point.Y / size.Y), RoundToInt(point.Z / size.Z)};
}
} // namespace

std::vector<PilotEdges::Edge> PilotEdges::FindMore(const Vector3& feet)
{
    flood(feet);
    std::vector<Edge> found;
    for (const Edge& edge : _edges)
        if (constexpr Vector3 place(24, 10, 24);
            !isCaught(edge.Ground + edge.Way) && _told.insert(cellOf(edge.Ground, place)).second)
            found.push_back(edge);
    return found;
}

void PilotEdges::flood(const Vector3& feet)
{
    _open.clear(), _reached.clear(), _edges.clear();
    if (const Hit below = floorBelow(feet))
        arriveAt({std::round(feet.X), below.Point.Y, std::round(feet.Z)});
    while (!_open.empty() && _reached.size() < mostCells)
    {
        const Vector3 here = _open.front();
        _open.pop_front();
        if ((here - feet).Flat().Length() < farthest && here.Y > feet.Y - deepest)
            for (const Vector3& way : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, 1), Vector3(0, 0, -1)})
                goOn(here, way);
    }
}

void PilotEdges::goOn(const Vector3& ground, const Vector3& way)
{
    for (const float height : {stepHeight, jumpHeight})
    {
        const Vector3 above = ground + Vector3(0, height, 0);
        if (!isFree(ground + Vector3(0, stepHeight, 0), above) || !isFree(above, above + way))
            continue;
        const Hit below = floorBelow(above + way);
        if (below)
            arriveAt({above.X + way.X, below.Point.Y, above.Z + way.Z});
        else
            _edges.push_back({ground, way, height == jumpHeight});
        if (!below || below.Point.Y < ground.Y - stepHeight)
            leap(ground, way);
        return;
    }
}

void PilotEdges::leap(const Vector3& ground, const Vector3& way)
{
    Vector3 at = ground + Vector3(0, leapHeight, 0);
    for (float length = 1; length <= longestLeap && isFree(at, at + way); ++length)
    {
        at += way;
        if (const Hit below = floorBelow(at))
            arriveAt({at.X, below.Point.Y, at.Z});
    }
}

void PilotEdges::arriveAt(const Vector3& ground)
{
    if (_reached.insert(cellOf(ground, {1, 1, 1})).second)
        _open.push_back(ground);
}

} // namespace tarnwick
