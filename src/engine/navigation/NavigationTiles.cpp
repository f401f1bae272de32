#include "engine/navigation/NavigationTiles.h"
#include "engine/physics/Physics.h"
#include "engine/world/App.h"
#include <DetourCommon.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>
#include <numeric>

namespace tarnwick
{

namespace
{
/// Detour identifies a polygon by 22 bits, which hold both the tile and the polygon's index in it.
constexpr int mostTilesASide = 64, mostPolygonsATile = 1024;
constexpr int mostPolygonsSearched = 4096, mostPolygonsOnAWay = 512, mostPointsOnAWay = 128;
constexpr unsigned short walkableFlag = 1;
/// The work of one frame: filling this many cells with triangles, or finishing one tile.
constexpr float cellsAStep = 20000, cellsATriangle = 10;
constexpr int emptyTilesAStep = 64;
/// How far the ends of a path or a link may be from walkable ground.
constexpr Vector3 searchReach{4, 8, 4};
constexpr float linkReach = 3;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

Vector3 vectorAt(const float* numbers) { return {numbers[0], numbers[1], numbers[2]}; }

/// Returns the polygon behind a side, at this share of its length, or 0 if there is a wall or an edge. At the border of
/// a tile, one side can have several neighbours.
dtPolyRef neighbour(const dtMeshTile& tile, const dtPoly& polygon, int side, float share)
{
    for (unsigned i = polygon.firstLink; i != DT_NULL_LINK; i = tile.links[i].next)
    {
        const dtLink& link = tile.links[i];
        const bool isAtBorder = link.side != 0xff;
        if (link.edge == side && (!isAtBorder || (share * 255 >= link.bmin && share * 255 <= link.bmax)))
            return link.ref;
    }
    return 0;
}
} // namespace

NavigationTiles::NavigationTiles(const NavigationWalker& walker, uint32_t layers, const Bounds& region)
    : _walker(walker), _layers(layers), _region(region),
      _cellsATile(CeilToInt(NavigationMesh::TileSize / walker.CellSize)),
      _tileSize(static_cast<float>(_cellsATile) * walker.CellSize), _mesh(std::make_unique<dtNavMesh>()),
      _query(std::make_unique<dtNavMeshQuery>())
{
    if (region.IsEmpty() || !region.Size().IsFinite())
        _region = Bounds::Around({}, {});
    // Levels may be of any size. If one is too large, only its middle is scanned.
    const Vector3 largest(mostTilesASide * _tileSize, RC_SPAN_MAX_HEIGHT * walker.CellHeight,
                          mostTilesASide * _tileSize);
    _region = Bounds::Around(_region.Centre(), Min(_region.Size(), largest));
    _tilesAlongX = std::clamp(CeilToInt(_region.Size().X / _tileSize), 1, mostTilesASide);
    _tilesAlongZ = std::clamp(CeilToInt(_region.Size().Z / _tileSize), 1, mostTilesASide);

    const dtNavMeshParams grid{{_region.Min.X, _region.Min.Y, _region.Min.Z},
                               _tileSize,
                               _tileSize,
                               _tilesAlongX * _tilesAlongZ,
                               mostPolygonsATile};
    if (dtStatusFailed(_mesh->init(&grid)) || dtStatusFailed(_query->init(_mesh.get(), mostPolygonsSearched)))
        throw std::runtime_error("There is not enough memory for a navigation mesh.");
}

NavigationTiles::NavigationTiles(NavigationTiles&&) = default;
NavigationTiles::~NavigationTiles() = default;

void NavigationTiles::AddLink(Object& start, Object& end, bool oneWay)
{
    if (!start.Position().IsFinite() || !end.Position().IsFinite())
        return;
    for (Object* one : {&start, &end})
    {
        _linkEnds.emplace_back(one);
        _linkPoints.push_back(one->Position());
    }
    _linkDirections.push_back(oneWay ? 0 : DT_OFFMESH_CON_BIDIR);
}

// --- Building ---

rcConfig NavigationTiles::configOf(int x, int z) const
{
    rcConfig config{};
    config.cs = _walker.CellSize;
    config.ch = _walker.CellHeight;
    config.walkableHeight = CeilToInt(_walker.WalkableHeight / config.ch);
    config.walkableClimb = CutToInt(_walker.StepHeight / config.ch);
    config.walkableRadius = CeilToInt(_walker.Radius / config.cs);
    config.borderSize = config.walkableRadius + 3;
    config.width = config.height = _cellsATile + 2 * config.borderSize;
    const float border = static_cast<float>(config.borderSize) * config.cs;
    config.bmin[0] = _region.Min.X + static_cast<float>(x) * _tileSize - border;
    config.bmin[1] = _region.Min.Y;
    config.bmin[2] = _region.Min.Z + static_cast<float>(z) * _tileSize - border;
    config.bmax[0] = config.bmin[0] + _tileSize + 2 * border;
    config.bmax[1] = _region.Max.Y;
    config.bmax[2] = config.bmin[2] + _tileSize + 2 * border;
    return config;
}

Routine NavigationTiles::Build(Bounds box)
{
    int emptyTiles = 0;
    for (int z = 0; z < _tilesAlongZ; ++z)
        for (int x = 0; x < _tilesAlongX; ++x)
        {
            const rcConfig config = configOf(x, z);
            const Bounds tile{vectorAt(config.bmin), vectorAt(config.bmax)};
            if (!tile.Overlaps(box))
                continue;
            std::vector<Vector3> corners = App::Current().Get<Physics>().FixedTriangles(tile, _layers);
            if (corners.empty())
            {
                removeTile(x, z);
                if (++emptyTiles % emptyTilesAStep != 0)
                    continue;
            }
            else
                co_await buildTile(x, z, std::move(corners));
            co_await NextFrame();
        }
}

void NavigationTiles::removeTile(int x, int z) { _mesh->removeTile(_mesh->getTileRefAt(x, z, 0), nullptr, nullptr); }

Routine NavigationTiles::buildTile(int x, int z, std::vector<Vector3> corners)
{
    rcContext context(false);
    const rcConfig config = configOf(x, z);
    const Bounds tile{vectorAt(config.bmin), vectorAt(config.bmax)};

    const Owned<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
    if (!rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs,
                             config.ch))
        co_return;
    const float flattest = std::cos(_walker.SteepestSlope * DegreesToRadians);
    float cellsFilled = 0;
    for (size_t i = 0; i < corners.size(); i += 3)
    {
        const Vector3 &a = corners[i], &b = corners[i + 1], &c = corners[i + 2];
        const bool isWalkable = std::abs(Cross(b - a, c - a).Unit().Y) >= flattest;
        rcRasterizeTriangle(&context, &a.X, &b.X, &c.X, isWalkable ? RC_WALKABLE_AREA : RC_NULL_AREA, *solid,
                            config.walkableClimb);
        const Vector3 covered =
            (tile.ClosestPoint(Max(a, Max(b, c))) - tile.ClosestPoint(Min(a, Min(b, c)))) / config.cs;
        cellsFilled += cellsATriangle + (covered.X + 1) * (covered.Z + 1);
        if (cellsFilled > cellsAStep)
        {
            cellsFilled = 0;
            co_await NextFrame();
        }
    }
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);
    const Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open))
        co_return;
    for (const Bounds& box : _avoided)
        rcMarkBoxArea(&context, &box.Min.X, &box.Max.X, RC_NULL_AREA, *open);
    co_await NextFrame();

    constexpr int smallestIsland = 8, smallestRegion = 400; // cells
    constexpr float mostOutlineError = 1.3f;                // cells
    const Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
    const Owned<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
    const bool isBuilt = rcErodeWalkableArea(&context, config.walkableRadius, *open) &&
                         rcBuildRegionsMonotone(&context, *open, config.borderSize, smallestIsland, smallestRegion) &&
                         rcBuildContours(&context, *open, mostOutlineError, 0, *outlines) && outlines->nconts > 0 &&
                         rcBuildPolyMesh(&context, *outlines, DT_VERTS_PER_POLYGON, *polygons);
    removeTile(x, z);
    if (!isBuilt || polygons->npolys + std::ssize(_linkDirections) > mostPolygonsATile)
        co_return;
    std::fill_n(polygons->flags, polygons->npolys, walkableFlag);
    addTile(x, z, config, *polygons);
}

void NavigationTiles::addTile(int x, int z, const rcConfig& config, const rcPolyMesh& polygons)
{
    // Detour lets each tile pick the links that begin in it.
    const size_t links = _linkDirections.size();
    const std::vector<float> reaches(links, linkReach);
    const std::vector<unsigned short> flags(links, walkableFlag);
    const std::vector<unsigned char> areas(links, RC_WALKABLE_AREA);
    std::vector<unsigned> numbers(links);
    std::iota(numbers.begin(), numbers.end(), 0u);

    dtNavMeshCreateParams made{};
    made.verts = polygons.verts;
    made.vertCount = polygons.nverts;
    made.polys = polygons.polys;
    made.polyAreas = polygons.areas;
    made.polyFlags = polygons.flags;
    made.polyCount = polygons.npolys;
    made.nvp = polygons.nvp;
    made.offMeshConVerts = links ? &_linkPoints[0].X : nullptr;
    made.offMeshConRad = reaches.data();
    made.offMeshConFlags = flags.data();
    made.offMeshConAreas = areas.data();
    made.offMeshConDir = _linkDirections.data();
    made.offMeshConUserID = numbers.data();
    made.offMeshConCount = static_cast<int>(links);
    made.tileX = x;
    made.tileY = z;
    std::copy_n(polygons.bmin, 3, made.bmin);
    std::copy_n(polygons.bmax, 3, made.bmax);
    made.walkableHeight = _walker.WalkableHeight;
    made.walkableRadius = _walker.Radius;
    // Detour uses this only as the distance above and below in which it looks for a link's end.
    made.walkableClimb = linkReach;
    made.cs = config.cs;
    made.ch = config.ch;
    unsigned char* data = nullptr;
    int size = 0;
    if (dtCreateNavMeshData(&made, &data, &size) &&
        dtStatusFailed(_mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
        dtFree(data);
}

// --- Searching ---

bool NavigationTiles::isStraightWay(uint32_t polygon, const Vector3& from, const Vector3& to) const
{
    // Detour has a raycast, but it never returns if rounding leads it round in a circle at the corner of some polygons.
    for (int crossed = 0; polygon && crossed < mostPolygonsOnAWay; ++crossed)
    {
        const dtMeshTile* tile = nullptr;
        const dtPoly* shape = nullptr;
        _mesh->getTileAndPolyByRefUnsafe(polygon, &tile, &shape);
        Vector3 corners[DT_VERTS_PER_POLYGON];
        for (int i = 0; i < shape->vertCount; ++i)
            corners[i] = vectorAt(tile->verts + 3 * shape->verts[i]);
        float enters = 0, leaves = 0;
        int entry = -1, exit = -1;
        if (!dtIntersectSegmentPoly2D(&from.X, &to.X, &corners[0].X, shape->vertCount, enters, leaves, entry, exit))
            return false;
        if (exit < 0 || leaves > 0.999f)
        {
            // This ignores heights, so it may have ended on another storey.
            Vector3 end;
            return dtStatusSucceed(_query->closestPointOnPoly(polygon, &to.X, &end.X, nullptr)) &&
                   Distance(end, to) < _walker.StepHeight;
        }
        const Vector3 side = (corners[(exit + 1) % shape->vertCount] - corners[exit]).Flat();
        const float share = Dot((Lerp(from, to, leaves) - corners[exit]).Flat(), side) / side.SquaredLength();
        polygon = neighbour(*tile, *shape, exit, share);
    }
    return false;
}

std::vector<NavigationPath::Point> NavigationTiles::FindWay(const Vector3& from, const Vector3& to) const
{
    Bounds near = _region;
    near.Grow(_tileSize);
    if (!near.Contains(from) || !near.Contains(to))
        return {};
    const dtQueryFilter everywhere;
    dtPolyRef first = 0, last = 0;
    Vector3 start, goal;
    _query->findNearestPoly(&from.X, &searchReach.X, &everywhere, &first, &start.X);
    _query->findNearestPoly(&to.X, &searchReach.X, &everywhere, &last, &goal.X);
    if (!first || !last)
        return {};
    if (isStraightWay(first, start, goal))
        return {{start}, {goal}};

    dtPolyRef corridor[mostPolygonsOnAWay], entered[mostPointsOnAWay];
    int polygons = 0, count = 0;
    float corners[3 * mostPointsOnAWay];
    unsigned char kinds[mostPointsOnAWay];
    _query->findPath(first, last, &start.X, &goal.X, &everywhere, corridor, &polygons, mostPolygonsOnAWay);
    if (polygons > 0)
        _query->findStraightPath(&start.X, &goal.X, corridor, polygons, corners, kinds, entered, &count,
                                 mostPointsOnAWay);

    std::vector<NavigationPath::Point> points;
    const auto beginsLink = [&](int i) { return i >= 0 && (kinds[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION); };
    for (int i = 0, kept = 0; i < count; ++i)
    {
        // The corridor also bends at the corners of tiles, where there is no obstacle. Leave out such points.
        if (i > 0 && i + 1 < count && !beginsLink(i) && !beginsLink(i - 1) &&
            isStraightWay(entered[kept], points.back().Position, vectorAt(corners + 3 * (i + 1))))
            continue;
        kept = i;
        NavigationPath::Point& point = points.emplace_back(NavigationPath::Point{vectorAt(corners + 3 * i)});
        if (!beginsLink(i - 1))
            continue;
        const size_t ends = 2 * size_t{_mesh->getOffMeshConnectionByRef(entered[i - 1])->userId};
        const bool isForward = SquaredDistance(point.Position, _linkPoints[ends + 1]) <=
                               SquaredDistance(point.Position, _linkPoints[ends]);
        point.LinkEnd = _linkEnds[ends + isForward];
    }
    return points;
}

} // namespace tarnwick
