/*
 * Builds the blocks that need no border: a flat rectangle, and the boxes of lava and conveyor.
 * Both boxes take their 24 corners from fillPlainBox, so their tables of texture coordinates must
 * follow its order of faces and corners. Lava also keeps an unscrolled copy of its coordinates,
 * from which every frame works out the moved ones.
 */
#include "level/blocks/PlainConstructors.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// Four corners per face, in the order bottom, back, right, front, left, top.
void fillPlainBox(Mesh& mesh, float x, float y, float z)
{
    // clang-format off
    mesh.Positions = {{0, 0, z}, {x, 0, z}, {0, 0, 0}, {x, 0, 0},
                      {x, y, z}, {0, y, z}, {x, 0, z}, {0, 0, z},
                      {x, y, 0}, {x, y, z}, {x, 0, 0}, {x, 0, z},
                      {0, y, 0}, {x, y, 0}, {0, 0, 0}, {x, 0, 0},
                      {0, y, z}, {0, y, 0}, {0, 0, z}, {0, 0, 0},
                      {0, y, z}, {x, y, z}, {0, y, 0}, {x, y, 0}};
    // clang-format on
    mesh.Triangles = {0, 2, 3, 0, 3, 1};
    // Bottom and top list their corners in the same order but face opposite ways, so the bottom
    // has its own winding above. The other faces share this one; the first of them gets 4, 7, 6
    // and 4, 5, 7.
    for (uint32_t first = 4; first < 24; first += 4)
        mesh.Triangles.insert(mesh.Triangles.end(), {first, first + 3, first + 2, first, first + 1, first + 3});
}
} // namespace

void PlaneConstructor::fill(Mesh& mesh, const Vector3&)
{
    const float x = _xBase * 0.5f, y = _yBase * 0.5f;
    mesh.Positions = {{-x, y, 0}, {x, y, 0}, {-x, -y, 0}, {x, -y, 0}};
    mesh.Uvs = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    mesh.Triangles = {0, 3, 2, 0, 1, 3};
}

void LavaConstructor::Describe(TypeOf<LavaConstructor>& type)
{
    type.Base<BlockConstructor>();
    type.Field("scrollSpeed", &LavaConstructor::scrollSpeed);
}

void LavaConstructor::fill(Mesh& mesh, const Vector3& scale)
{
    fillPlainBox(mesh, _xBase, _yBase, _zBase);
    // World size times repeats per unit: a side of 12.8 at scale 5 is 64 long and shows 1.28
    // repeats.
    const auto [x, y, z] = Scale({_xBase, _yBase, _zBase}, scale) * 0.02f;
    // clang-format off
    mesh.Uvs = {{0, z}, {x, z}, {0, 0}, {x, 0},
                {x, 0}, {0, 0}, {x, y}, {0, y},
                {0, 0}, {z, 0}, {0, y}, {z, y},
                {0, 0}, {x, 0}, {0, y}, {x, y},
                {z, 0}, {0, 0}, {z, y}, {0, y},
                {0, z}, {x, z}, {0, 0}, {x, 0}};
    // clang-format on
    _unscrolledUvs = mesh.Uvs;
    // One offset for all corners moves the picture without distorting it.
    for (Vector2& uv : _unscrolledUvs)
        uv += {RandomValue, RandomValue};
    _scrolled = 0;
}

void LavaConstructor::OnStarted()
{
    BlockConstructor::OnStarted();
    RandomValue = Chance().Value();
}

void LavaConstructor::OnFrame()
{
    // Comes before scrolling, so that a mesh rebuilt in this frame is scrolled in it too.
    if (checkLevelEditor)
        watchScale();
    ScrollUV();
}

void LavaConstructor::ScrollUV()
{
    if (!_mesh)
        return;
    // After a full repeat in either direction, the picture is back where it began.
    _scrolled = std::fmod(_scrolled + double{scrollSpeed} * Time().Delta, 1.0);
    const auto way = static_cast<float>(_scrolled);
    // Corners 4 to 19 are the four sides, which move along v only and four times as fast. When way
    // wraps at 1 they have moved four whole repeats, so no jump shows. Starting from the
    // unscrolled copy keeps rounding errors from adding up.
    for (size_t i = 0; i < _unscrolledUvs.size(); ++i)
        _mesh->Uvs[i] = _unscrolledUvs[i] + (i >= 4 && i < 20 ? Vector2(0, 4 * way) : Vector2(way, way));
    _mesh->UvsChanged();
}

void ConveyorConstructor::fill(Mesh& mesh, const Vector3& scale)
{
    fillPlainBox(mesh, _xBase, _yBase, _zBase);
    // At scale 1 a side shows 0.128 of the picture's height. The left and right faces swap u and v
    // below, so that v runs along z there as it does on top.
    const float x = scale.X, y = 0.128f * scale.Y, z = scale.Z;
    // clang-format off
    mesh.Uvs = {{0, z}, {x, z}, {0, 0}, {x, 0},
                {x, 0}, {0, 0}, {x, y}, {0, y},
                {0, 0}, {0, z}, {y, 0}, {y, z},
                {0, y}, {x, y}, {0, 0}, {x, 0},
                {0, z}, {0, 0}, {y, z}, {y, 0},
                {0, z}, {x, z}, {0, 0}, {x, 0}};
    // clang-format on
}

} // namespace tarnwick
