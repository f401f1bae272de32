#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include <deque>

namespace tarnwick
{

class NavigationTiles;

/// A way that somebody has asked for, pulled taut round the corners.
struct NavigationPath
{
    struct Point
    {
        Vector3 Position;
        /// Where a link leads here: the object at this end of it.
        Ref<Object> LinkEnd;
    };

    Vector3 From, To;
    bool IsDone = false;
    /// From the start to the goal, or to as near as one can get. None when either lies far from all walkable ground.
    std::vector<Point> Points;
};

/// Who walks, and how finely the ground is looked at.
struct NavigationWalker
{
    float WalkableHeight = 4.3f, Radius = 0.9f, StepHeight = 1;
    /// Degrees.
    float SteepestSlope = 45;
    float CellSize = 0.5f, CellHeight = 0.25f;
};

/// Knows where one can walk, and finds ways there. It learns that from the solid colliders that nothing can push, when
/// it is told to scan; what has moved since, it does not know. All long work is spread over frames, by how much there
/// is and not by the clock, so that a game takes the same course on every machine.
class NavigationMesh : public Component, public NavigationWalker
{
public:
    /// The ground is scanned in squares of this size.
    static constexpr float TileSize = 26;

    /// Whose colliders are ground and walls.
    std::vector<std::string> Layers;
    /// The region that a scan looks at.
    Bounds ForcedBounds;

    NavigationMesh();
    ~NavigationMesh() override;
    static void Describe(TypeOf<NavigationMesh>& type);

    /// One step a frame. Ways follow the old ground until it is through; one that is stopped changes nothing.
    Routine Scan();
    bool IsScanning() const { return !_scan.expired(); }
    /// Looks again at a part of what it has scanned, in the next frames.
    void UpdateRegion(const Bounds& box);

    /// Done in one of the next frames, if somebody still holds it.
    std::shared_ptr<const NavigationPath> StartPath(const Vector3& from, const Vector3& to);
    /// The same at once.
    NavigationPath FindPath(const Vector3& from, const Vector3& to) const;

    void OnFrame() override;

private:
    Routine update(Bounds box);

    std::shared_ptr<NavigationTiles> _tiles;
    /// Held by the scan that is running.
    std::weak_ptr<NavigationTiles> _scan;
    std::deque<Routine> _updates;
    std::deque<std::weak_ptr<NavigationPath>> _requests;
};

} // namespace tarnwick
