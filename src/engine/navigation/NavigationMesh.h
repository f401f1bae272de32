#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include <deque>

namespace tarnwick
{

class NavigationTiles;

/// A requested path. It runs straight from corner to corner.
struct NavigationPath
{
    struct Point
    {
        Vector3 Position;
        /// If a link leads to this point: the object at this end of the link.
        Ref<Object> LinkEnd;
    };

    Vector3 From, To;
    bool IsDone = false;
    /// From the start to the goal, or to the nearest point that can be reached. Empty if the start or the goal is far
    /// from all walkable ground.
    std::vector<Point> Points;
};

/// The size and abilities of the walking character, and the resolution at which the ground is scanned.
struct NavigationWalker
{
    float WalkableHeight = 4.3f, Radius = 0.9f, StepHeight = 1;
    /// Degrees.
    float SteepestSlope = 45;
    float CellSize = 0.5f, CellHeight = 0.25f;
};

/// Knows where characters can walk, and finds paths. A scan looks at all solid colliders that nothing can push; it does
/// not notice what moves afterwards. All long work is spread over frames, by amount and not by time, so that a game
/// runs the same way on every machine.
class NavigationMesh : public Component, public NavigationWalker
{
public:
    /// The ground is scanned in square tiles of this size.
    static constexpr float TileSize = 26;

    /// Layers whose colliders count as ground and walls.
    std::vector<std::string> Layers;
    /// The region to scan.
    Bounds ForcedBounds;

    NavigationMesh();
    ~NavigationMesh() override;
    static void Describe(TypeOf<NavigationMesh>& type);

    /// Scans the ground, one step per frame. Until it has finished, paths use the old ground. A scan that is stopped
    /// changes nothing.
    Routine Scan();
    bool IsScanning() const { return !_scan.expired(); }
    /// Scans a part of the region again, over the next frames.
    void UpdateRegion(const Bounds& box);

    /// Finds the path in one of the next frames, unless nobody holds the result any more.
    std::shared_ptr<const NavigationPath> StartPath(const Vector3& from, const Vector3& to);
    /// The same, but at once.
    NavigationPath FindPath(const Vector3& from, const Vector3& to) const;

    void OnFrame() override;

private:
    Routine update(Bounds box);

    std::shared_ptr<NavigationTiles> _tiles;
    /// Owned by the running scan.
    std::weak_ptr<NavigationTiles> _scan;
    std::deque<Routine> _updates;
    std::deque<std::weak_ptr<NavigationPath>> _requests;
};

} // namespace tarnwick
