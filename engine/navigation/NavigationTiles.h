#pragma once
#include "engine/navigation/NavigationMesh.h"

class dtNavMesh;
class dtNavMeshQuery;
struct rcConfig;
struct rcPolyMesh;

namespace tarnwick
{

/// The inside of a NavigationMesh: the walkable polygons of one region. Recast makes them, tile by tile, and Detour
/// searches them.
class NavigationTiles
{
public:
    NavigationTiles(const NavigationWalker& walker, uint32_t layers, const Bounds& region);
    NavigationTiles(NavigationTiles&&);
    ~NavigationTiles();

    /// Before the tiles are built.
    void AddLink(Object& start, Object& end, bool oneWay);
    /// The same. No ground in there counts as walkable.
    void Avoid(const Bounds& box) { _avoided.push_back(box); }
    /// Makes all tiles anew that the box touches.
    Routine Build(Bounds box);
    std::vector<NavigationPath::Point> FindWay(const Vector3& from, const Vector3& to) const;

private:
    rcConfig configOf(int x, int z) const;
    Routine buildTile(int x, int z, std::vector<Vector3> corners);
    /// With the links that begin in it.
    void addTile(int x, int z, const rcConfig& config, const rcPolyMesh& polygons);
    /// From a point on that polygon, with no wall or edge between.
    bool isStraightWay(uint32_t polygon, const Vector3& from, const Vector3& to) const;
    void removeTile(int x, int z);

    NavigationWalker _walker;
    uint32_t _layers;
    Bounds _region;
    std::vector<Bounds> _avoided;
    int _cellsATile, _tilesAlongX = 0, _tilesAlongZ = 0;
    float _tileSize;
    std::unique_ptr<dtNavMesh> _mesh;
    std::unique_ptr<dtNavMeshQuery> _query;

    // The links, as Detour wants them. The first two lists have both ends of each.
    std::vector<Ref<Object>> _linkEnds;
    std::vector<Vector3> _linkPoints;
    std::vector<unsigned char> _linkDirections;
};

} // namespace tarnwick
