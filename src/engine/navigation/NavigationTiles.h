#pragma once
#include "engine/navigation/NavigationMesh.h"

class dtNavMesh;
class dtNavMeshQuery;
struct rcConfig;
struct rcPolyMesh;

namespace tarnwick
{

/// The implementation of a NavigationMesh: the walkable polygons of one region. Recast creates them tile by tile, and
/// Detour searches them.
class NavigationTiles
{
public:
    NavigationTiles(const NavigationWalker& walker, uint32_t layers, const Bounds& region);
    NavigationTiles(NavigationTiles&&);
    ~NavigationTiles();

    /// Call this before the tiles are built.
    void AddLink(Object& start, Object& end, bool oneWay);
    /// Call this before the tiles are built. No ground inside the box counts as walkable.
    void Avoid(const Bounds& box) { _avoided.push_back(box); }
    /// Builds all tiles again that the box touches.
    Routine Build(Bounds box);
    std::vector<NavigationPath::Point> FindWay(const Vector3& from, const Vector3& to) const;

private:
    rcConfig configOf(int x, int z) const;
    Routine buildTile(int x, int z, std::vector<Vector3> corners);
    /// Also adds the links that begin in the tile.
    void addTile(int x, int z, const rcConfig& config, const rcPolyMesh& polygons);
    /// True if there is no wall or edge between the two points. `from` must be on `polygon`.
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

    // The links in Detour's format. The first two lists hold both ends of each link.
    std::vector<Ref<Object>> _linkEnds;
    std::vector<Vector3> _linkPoints;
    std::vector<unsigned char> _linkDirections;
};

} // namespace tarnwick
