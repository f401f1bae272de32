/*
 * Builds boxes as grids, so that borders keep their width in the world while the area between them
 * stretches, on axes long enough for both. For each build, fill gets two to four grid lines per
 * axis from checkSize, then the texture coordinates of each face from layout, and joins them into
 * vertices and triangles. Derived classes never touch the vertices, so they all share one order
 * and winding. The line counts must be stored before layout runs, because the floor tile reads
 * them there.
 */
#include "level/blocks/TiledConstructors.h"

namespace tarnwick
{

namespace
{
constexpr float tileSize = 6.4f;
constexpr Vector3 slabSize{tileSize, 0.64f, tileSize};
// The margin is the share times the tile size: 0.21881837 * 6.4 is about 1.4004376. Change them
// together, since one decides how many lines fit and the other where they lie.
constexpr float slabBorderShare = 0.21881837f, slabMargin = 1.4004376f, third = 0.33333334f;

/// The number of grid lines on an axis: four if two borders of `share` tiles fit, three if one does, otherwise two.
int linesFor(float base, float scale, float share)
{
    // Dividing by the scale compares world lengths. With base 6.4 and a share of one third, scale
    // 0.7 gives four lines (6.4 against 6.1), scale 0.5 gives three (one border fits 1.5 times),
    // and scale 0.2 gives two (0.6 times).
    if (base >= 2 * share / scale * tileSize)
        return 4;
    return std::clamp(CutToInt(base / (share / scale * tileSize)), 0, 1) + 2;
}

/// The width of a border in the picture, increased to make up for squeezed repeats.
float widenedBorder(float length, float width) { return width + width * (1 - std::fmod(length, 1.0f)) / length; }
} // namespace

// --- The grid ---

float TiledConstructor::Lines::At(int line, int count) const
{
    // The line must be below the count, and a count other than 4 or 3 is read as 2.
    const auto index = static_cast<size_t>(line);
    return count == 4 ? Four[index] : count == 3 ? Three[index] : Two[index];
}

bool TiledConstructor::hasChanged(const Vector3& before, const Vector3& now) const
{
    // The larger of the two differences is the absolute change on each axis, so a single axis that
    // moves by more than 0.001 is enough for a rebuild.
    const Vector3 change = Max(before - now, now - before);
    return std::max({change.X, change.Y, change.Z}) > 0.001f;
}

std::array<int, 3> TiledConstructor::checkSize(const Vector3& scale) const
{
    // The height always has two lines, so the sides of a slab have no border rows. On a base of
    // 6.4, x gets all four lines from about scale 0.438 and z from about 0.667.
    return {linesFor(_xBase, scale.X, slabBorderShare), 2, linesFor(_zBase, scale.Z, third)};
}

void TiledConstructor::fill(Mesh& mesh, const Vector3& scale)
{
    enum Axis
    {
        // The values serve as indices into vectors and line counts, so X must stay 0, Y 1 and Z 2.
        X,
        Y,
        Z
    };
    // Rows always run in descending order: from the far edge to the near one, or from the top down.
    static constexpr struct
    {
        // One entry per Face, in the order of that enum. Columns fall on the back and left faces,
        // so that a viewer outside sees them run the same way as on the front and right.
        Axis Flat, Rows, Columns;
        bool IsAtBase, ColumnsFall;
    } faces[] = {{Y, Z, X, false, false}, {Y, Z, X, true, false}, {Z, Y, X, false, false},
                 {Z, Y, X, true, true},   {X, Y, Z, false, true}, {X, Y, Z, true, false}};

    // Stored first, because place and TileTopConstructor::layout read the counts.
    _lineCounts = checkSize(scale);
    const Vector3 base(_xBase, _yBase, _zBase);
    auto place = [&](Axis axis, int line, bool falls)
    {
        // The object's scale later stretches the mesh, so the inset is divided by it: a margin of
        // 1.4 at scale 2 lies 0.7 inside the mesh and 1.4 in the world.
        const float size = base[axis], inset = _margin / scale[axis];
        const Lines rising{
            {0, inset, size - inset, size}, {0, axis == Y ? middleRow(scale) : size * 0.5f, size}, {0, size}};
        return rising.At(falls ? _lineCounts[axis] - 1 - line : line, _lineCounts[axis]);
    };
    for (const Face face : {Bottom, Top, Front, Back, Left, Right})
    {
        const auto& grid = faces[face];
        const int rows = _lineCounts[grid.Rows], columns = _lineCounts[grid.Columns];
        const Layout picture = layout(face, scale);
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column)
            {
                // The index of the corner about to be added, and of the one below it in the next
                // row, which does not exist yet.
                const auto a = static_cast<uint32_t>(mesh.Positions.size()), b = a + static_cast<uint32_t>(columns);
                Vector3& position = mesh.Positions.emplace_back();
                position[grid.Flat] = grid.IsAtBase ? base[grid.Flat] : 0;
                position[grid.Rows] = place(grid.Rows, row, true);
                position[grid.Columns] = place(grid.Columns, column, grid.ColumnsFall);
                // The lines of U and V must match the axis that they are read by: a turned face
                // takes u from the rows and v from the columns.
                mesh.Uvs.push_back(picture.IsTurned ? Vector2(picture.U.At(row, rows), picture.V.At(column, columns))
                                                    : Vector2(picture.U.At(column, columns), picture.V.At(row, rows)));
                // The last row and column only close cells. Only a grid of 4 by 4 has a middle
                // cell. A cell that is not drawn still leaves its corners in the mesh, so the
                // frame and centre of a TileMultiConstructor have the same grid. On smaller grids,
                // the frame draws everything and the centre nothing.
                if (row == rows - 1 || column == columns - 1 ||
                    !drawsCell(rows == 4 && columns == 4 && row == 1 && column == 1))
                    continue;
                // The bottom has the same grid as the top but faces down, so its triangles run the
                // other way round.
                if (face == Bottom)
                    mesh.Triangles.insert(mesh.Triangles.end(), {a, b, b + 1, a, b + 1, a + 1});
                else
                    mesh.Triangles.insert(mesh.Triangles.end(), {a, b + 1, b, a, a + 1, b + 1});
            }
    }
}

// --- Ramp ---

RampConstructor::RampConstructor() : TiledConstructor(slabSize, slabMargin, slabBorderShare, slabBorderShare) {}

void RampConstructor::Describe(TypeOf<RampConstructor>& type)
{
    type.Base<BlockConstructor>();
    type.Field("PreserveAspectRatio", &RampConstructor::PreserveAspectRatio).IncludeInLevelEditor();
}

void RampConstructor::OnStarted()
{
    // Must run first, as it sets checkLevelEditor, without which no listener is added.
    TiledConstructor::OnStarted();
    rebuildOnEditedValues();
}

TiledConstructor::Layout RampConstructor::layout(Face face, const Vector3& scale) const
{
    // Rounded up to whole repeats. A ramp with scale 2 along x and 6 along z has 6 repeats, or 3
    // if the aspect ratio is preserved.
    const float u = _uMargin, v = _vMargin, f = std::ceil(PreserveAspectRatio ? scale.Z / scale.X : scale.Z);
    const Lines along{{f, f - v, v, 0}, {f, 0.5f, 0}, {f, 0.9f}};
    if (face == Bottom || face == Top)
        return {{{0, u, 1 - u, 1}, {0, 0.05f, 0.1f}, {0, 0.1f}}, along};
    // Slabs have just two rows on their sides, so only the pair is filled in. It shows half a
    // border of the picture.
    if (face == Front || face == Back)
        return {{{1, 1 - u, u, 0}, {1, 0.95f, 0}, {1, 0}}, Lines::OnlyTwo(v * 0.5f, 0)};
    // Columns fall on the left face and rise on the right, so the right one needs the values of
    // along in rising order.
    return {Lines::OnlyTwo(u * 0.5f, 0), face == Left ? along : Lines{{0, v, f - v, f}, {0, v, f}, {0.9f, f}}, true};
}

// --- Platform ---

PlatformConstructor::PlatformConstructor()
    : TiledConstructor({tileSize, tileSize, tileSize}, 2.1333334f, third, 0.16666667f)
{
}

std::array<int, 3> PlatformConstructor::checkSize(const Vector3& scale) const
{
    // Unlike on slabs, the height can have borders too, so the sides have two to four rows.
    return {linesFor(_xBase, scale.X, third), linesFor(_yBase, scale.Y, third), linesFor(_zBase, scale.Z, third)};
}

TiledConstructor::Layout PlatformConstructor::layout(Face face, const Vector3& scale) const
{
    const float u = _uMargin, v = _vMargin;
    // All corners share one point of the picture, which gives the bottom a single colour.
    if (face == Bottom)
        return {{{u, u, u, u}, {u, u, u}, {u, u}}, {{v, v, v, v}, {v, v, v}, {v, v}}};
    if (face == Top)
        return {{{0, u, 1 - u, 1}, {0, 0.5f, 1}, {0, 1}},
                {{0.997f, 1 - v, v + 0.5f, 0.5f}, {0.997f, 0.75f, 0.5f}, {0.997f, 0.5f}}};
    // Not rounded: at scale 2.5 a side shows two and a half repeats, with the last border ending
    // at 2.5.
    const float length = face == Front || face == Back ? scale.X : scale.Z;
    return {{{0, u, length - u, length}, {0, u, length}, {0, length}},
            {{0.5f, 0.5f - v, v, 0}, {0.5f, 0.5f - v, v}, {0.5f, 0.5f - v}}};
}

// --- Floor tile ---

TileTopConstructor::TileTopConstructor() : TiledConstructor(slabSize, slabMargin, slabBorderShare, slabBorderShare) {}

TiledConstructor::Layout TileTopConstructor::layout(Face face, const Vector3& scale) const
{
    const float u = _uMargin, v = _vMargin, x = std::ceil(scale.X), z = std::ceil(scale.Z);
    const Lines across{{0, u, x - u, x}, {0, 0.05f, 0.1f}, {0, 0.1f}};
    // Half a border, taken from either edge of the picture: for 0.2188 that is 0 to 0.109, or
    // 0.891 to 1.
    auto strip = [](float border, bool isNearOne)
    { return isNearOne ? Lines::OnlyTwo(1 - border * 0.5f, 1) : Lines::OnlyTwo(border * 0.5f, 0); };
    switch (face)
    {
    case Front:
        return {across, strip(v, _lineCounts[2] != 4)};
    case Back:
        return {{{x, x - u, u, 0}, {x, 0.95f, 0.9f}, {x, 0.9f}}, strip(v, true)};
    case Left:
        return {strip(u, false), {{z, z - v, v, 0}, {z, 0.5f, 0}, {z, z - 0.1f}}, true};
    case Right:
        return {strip(u, _lineCounts[0] == 4), {{0, v, z - v, z}, {0, 0.5f, z}, {0, 0.1f}}, true};
    default:
        // Always goes on to the next whole repeat. At scale 2.5 three repeats are squeezed into
        // the length, each to 2.5 / 3 of its size, and the border grows by 3 / 2.5 to 1.2 v, so it
        // looks as wide as before.
        const float count = std::floor(scale.Z) + 1, border = widenedBorder(scale.Z, v);
        return {across, {{count, count - border, border, 0}, {count, 0.5f, 0}, {count, 0.9f}}};
    }
}

// --- Tiles with a picture on every face ---

AllSidesTileConstructor::AllSidesTileConstructor()
    : TiledConstructor(slabSize, slabMargin, slabBorderShare, slabBorderShare)
{
}

void AllSidesTileConstructor::Describe(TypeOf<AllSidesTileConstructor>& type)
{
    type.Base<BlockConstructor>();
    type.Field("_collapseThreshold", &AllSidesTileConstructor::_collapseThreshold);
    type.Field("_marginSetting", &AllSidesTileConstructor::_marginSetting);
}

void AllSidesTileConstructor::OnFrame()
{
    // The last setting starts at 0, so the first frame in the editor already applies the current
    // one. For 4.57 that gives a share of about 0.2188 and a margin of about 1.4.
    if (checkLevelEditor && _marginSetting != _lastMarginSetting)
    {
        _lastMarginSetting = _marginSetting;
        _uMargin = _vMargin = 1 / _marginSetting;
        _margin = tileSize / _marginSetting;
    }
    // Comes after the new margins, so that a build in this frame uses them.
    TiledConstructor::OnFrame();
}

std::array<int, 3> AllSidesTileConstructor::checkSize(const Vector3& scale) const
{
    // With the default settings and a base of 6.4, there are two lines below about scale 0.438,
    // four from about 0.667, and three between.
    auto lines = [&](float base, float by) {
        return base >= 2 / _collapseThreshold / by * tileSize ? 4 : base < 2 / _marginSetting / by * tileSize ? 2 : 3;
    };
    return {lines(_xBase, scale.X), lines(_yBase, scale.Y), lines(_zBase, scale.Z)};
}

TiledConstructor::Layout AllSidesTileConstructor::layout(Face face, const Vector3& scale) const
{
    const bool isLevel = face == Bottom || face == Top;
    const float width = face == Left || face == Right ? scale.Z : scale.X;
    // Heights are in tiles as well. With the default margins a slab of 0.64 is a tenth of a tile,
    // so its side is one tile high at a y scale of 10.
    const float height = isLevel ? scale.Z : _vMargin * (scale.Y * (_yBase / _margin));
    const float across = repeats(width), up = repeats(height), u = border(width, _uMargin),
                v = border(height, _vMargin);
    Layout picture{{{0, u, across - u, across}, {0, 0.5f, across}, {0, _uMargin - 0.05f}},
                   {{up, up - v, v, 0}, {up, 0.5f, 0}, {up, std::ceil(height) - _vMargin}}};
    // A top or bottom too short for borders shows a narrow strip from the v = 0 edge instead of
    // the last part of a repeat.
    if (isLevel)
        picture.V.Two = {_vMargin - 0.05f, 0};
    return picture;
}

void TileFullConstructor::Describe(TypeOf<TileFullConstructor>& type)
{
    type.Base<AllSidesTileConstructor>();
    type.Field("Scale", &TileFullConstructor::Scale).IncludeInLevelEditor();
    type.Field("DontStretch", &TileFullConstructor::DontStretch).IncludeInLevelEditor();
}

void TileFullConstructor::OnStarted()
{
    AllSidesTileConstructor::OnStarted();
    rebuildOnEditedValues();
}

float TileFullConstructor::repeats(float length) const
{
    // Taking off 0.001 before rounding up keeps whole lengths whole: 2 gives 2 repeats, not 3,
    // while 2.5 gives 3. With Scale 2, a length of 3 counts as 1.5.
    const float exactly = length / (Scale > 0 ? std::max(Scale, 0.001f) : 1);
    return DontStretch ? exactly : std::trunc(exactly - 0.001f) + 1;
}

float TileFullConstructor::border(float length, float width) const { return widenedBorder(length, width); }

void TileMultiConstructor::Describe(TypeOf<TileMultiConstructor>& type)
{
    type.Base<AllSidesTileConstructor>();
    type.Field("I_AmCenter", &TileMultiConstructor::I_AmCenter);
}

Vector3 TileMultiConstructor::readScale() const
{
    // The centre reads the scale of its parent, the frame, so that both pieces compute the same
    // grid and fit together. Without a parent it uses its own.
    return (I_AmCenter && Self().Parent() ? *Self().Parent() : Self()).WorldScale();
}

} // namespace tarnwick
