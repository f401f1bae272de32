#include "engine/render/Prepared.h"
#include <array>
#include <map>
#include <span>

namespace tarnwick
{

namespace
{
uint8_t packed(float direction) { return static_cast<uint8_t>(direction * 127 + 127.5f); }

/// The sides of a mesh that faces along its axes.
const std::vector<Prepared::Side> sixSides{{{1, 0, 0}},  {{-1, 0, 0}}, {{0, 1, 0}},
                                           {{0, -1, 0}}, {{0, 0, 1}},  {{0, 0, -1}}};

/// Returns the index of the axis that a direction follows, or 6 for none.
int sideOf(const Vector3& normal)
{
    constexpr float straight = 0.9999f;
    return normal.X > straight    ? 0
           : normal.X < -straight ? 1
           : normal.Y > straight  ? 2
           : normal.Y < -straight ? 3
           : normal.Z > straight  ? 4
           : normal.Z < -straight ? 5
                                  : 6;
}

/// A rectangle perpendicular to an axis.
struct Patch
{
    float Place = 0;
    std::array<float, 2> Low{}, High{};
    /// Red, green, blue and alpha.
    std::array<float, 4> Colour{};

    float Area() const { return (High[0] - Low[0]) * (High[1] - Low[1]); }
    bool Resembles(const Patch& other, float shades) const
    {
        const std::array<float, 4> most{shades, shades, shades, 12}; // glowing parts keep their colour
        for (size_t i = 0; i < 4; ++i)
            if (std::abs(Colour[i] - other.Colour[i]) > most[i])
                return false;
        return true;
    }
};

/// Rectangles of each of the six sides.
using Patches = std::array<std::vector<Patch>, 6>;

Vector3 cornerOf(size_t side, const Patch& patch, const std::array<float, 2>& across)
{
    const int axis = static_cast<int>(side / 2);
    Vector3 corner;
    corner[axis] = patch.Place, corner[(axis + 1) % 3] = across[0], corner[(axis + 2) % 3] = across[1];
    return corner;
}

/// The maximum number of lines in the voxel grid.
constexpr size_t mostLines = 64;

/// Returns the size of a voxel, or 0 if the corners are not on such a grid.
float grainOf(const Patches& patches)
{
    float grain = std::numeric_limits<float>::max();
    for (const std::vector<Patch>& side : patches)
        for (const Patch& patch : side)
            for (size_t way = 0; way < 2; ++way)
                grain = std::min(grain, patch.High[way] - patch.Low[way]);
    if (grain <= 0)
        return 0;
    const auto fits = [&](float place)
    {
        const float line = std::round(place / grain);
        return line >= 0 && line < mostLines && std::abs(place / grain - line) < 0.05f;
    };
    for (const std::vector<Patch>& side : patches)
        for (const Patch& patch : side)
            if (!fits(patch.Place) || !fits(patch.Low[0]) || !fits(patch.Low[1]) || !fits(patch.High[0]) ||
                !fits(patch.High[1]))
                return 0;
    return grain;
}

/// Covers the visible parts of all sides with as few new rectangles as possible. A rectangle may also extend below
/// something that stands on it. Colours that differ by at most this many shades are merged.
class Tiling
{
public:
    Tiling(Patches& patches, float grain, float shades) : _grain(grain), _shades(shades)
    {
        // The number of solid voxels in each row. It is negative if the row begins in another mesh: large bodies
        // consist of several, without sides where these meet.
        std::array<int16_t, mostLines * mostLines> counts{};
        size_t rows = 0;
        for (size_t side : {0, 1})
            for (const Patch& patch : patches[side])
            {
                const size_t place = line(patch.Place), end = line(patch.High[1]);
                const auto beyond = static_cast<int16_t>(side == 0 ? place - mostLines : mostLines - place);
                for (size_t z = line(patch.Low[1]); z < end; ++z)
                    for (size_t y = line(patch.Low[0]); y < line(patch.High[0]); ++y)
                    {
                        _solid[z * mostLines + y] ^= ~uint64_t(0) << place;
                        counts[z * mostLines + y] += beyond;
                    }
                rows = std::max(rows, end * mostLines);
            }
        for (size_t row = 0; row < rows; ++row)
            if (counts[row] < 0)
                _solid[row] = ~_solid[row];
        for (size_t side = 0; side < 6; ++side)
        {
            std::vector<Patch>& all = patches[side];
            std::sort(all.begin(), all.end(), [](const Patch& a, const Patch& b) { return a.Place < b.Place; });
            std::vector<Patch> covers;
            for (size_t first = 0, end; first < all.size(); first = end)
            {
                for (end = first + 1; end < all.size() && line(all[end].Place) == line(all[first].Place);)
                    ++end;
                coverPlane(side, std::span(all).subspan(first, end - first), covers);
            }
            all = std::move(covers);
        }
    }

private:
    /// The cells of a plane contain the index of the patch that is visible there, or one of these values.
    enum : uint16_t
    {
        Nobody = 0xFFFF,
        Covered = 0xFFFE
    };
    struct Rectangle
    {
        /// Where it ends in both directions of the plane.
        std::array<size_t, 2> End{};
        float Seen = 0;
        std::array<float, 4> Colour{};
    };

    size_t line(float place) const { return static_cast<size_t>(place / _grain + 0.5f); }
    bool isSolid(size_t axis, size_t along, size_t u, size_t v) const
    {
        const size_t x = axis == 0   ? along
                         : axis == 1 ? v
                                     : u,
                     y = axis == 0   ? u
                         : axis == 1 ? along
                                     : v,
                     z = axis == 0   ? v
                         : axis == 1 ? u
                                     : along;
        return _solid[z * mostLines + y] >> x & 1;
    }
    uint16_t& at(size_t u, size_t v) { return _seen[v * mostLines + u]; }

    void coverPlane(size_t side, std::span<const Patch> patches, std::vector<Patch>& covers)
    {
        const size_t axis = side / 2, place = line(patches[0].Place);
        const auto isHidden = [&](size_t u, size_t v)
        { return side % 2 == 0 ? isSolid(axis, place, u, v) : place > 0 && isSolid(axis, place - 1, u, v); };
        std::array<size_t, 2> low{mostLines, mostLines}, high{};
        for (const Patch& patch : patches)
            for (size_t way = 0; way < 2; ++way)
                low[way] = std::min(low[way], line(patch.Low[way])),
                high[way] = std::max(high[way], line(patch.High[way]));
        for (size_t v = low[1]; v < high[1]; ++v)
            std::fill(&at(low[0], v), &at(high[0], v), Nobody);
        for (size_t i = 0; i < patches.size(); ++i)
            for (size_t v = line(patches[i].Low[1]); v < line(patches[i].High[1]); ++v)
                for (size_t u = line(patches[i].Low[0]); u < line(patches[i].High[0]); ++u)
                    if (!isHidden(u, v))
                        at(u, v) = static_cast<uint16_t>(i);

        const auto grow = [&](const std::array<size_t, 2>& from, size_t first)
        {
            uint16_t alike = at(from[0], from[1]); // the last patch that was compared, because most cells are its
            const Patch& like = patches[alike];
            Rectangle whole;
            // Adds a row that begins at this cell. The first row extends as far as possible and sets `most`. Returns
            // false if a later row does not reach `most`.
            const auto takeRow = [&](std::array<size_t, 2> cell, size_t& most, bool isFirst)
            {
                Rectangle row;
                size_t end = cell[first];
                for (; cell[first] < most; ++cell[first])
                {
                    const uint16_t who = at(cell[0], cell[1]);
                    if (who < Covered && (who == alike || patches[who].Resembles(like, _shades)))
                    {
                        alike = who;
                        ++row.Seen, end = cell[first] + 1;
                        for (size_t i = 0; i < 4; ++i)
                            row.Colour[i] += patches[who].Colour[i];
                    }
                    else if (who != Nobody || !isHidden(cell[0], cell[1]))
                        break;
                }
                if (isFirst)
                    most = end;
                else if (cell[first] < most)
                    return false;
                if (row.Seen > 0)
                {
                    whole.End[1 - first] = cell[1 - first] + 1;
                    whole.Seen += row.Seen;
                    for (size_t i = 0; i < 4; ++i)
                        whole.Colour[i] += row.Colour[i];
                }
                return true;
            };
            std::array<size_t, 2> cell = from;
            size_t most = high[first];
            for (bool isFirst = true; cell[1 - first] < high[1 - first] && takeRow(cell, most, isFirst);
                 isFirst = false)
                ++cell[1 - first];
            whole.End[first] = most;
            return whole;
        };

        for (size_t v = low[1]; v < high[1]; ++v)
            for (size_t u = low[0]; u < high[0]; ++u)
            {
                if (at(u, v) >= Covered)
                    continue;
                Rectangle best = grow({u, v}, 0);
                if (best.End != high)
                    if (const Rectangle tall = grow({u, v}, 1); tall.Seen > best.Seen)
                        best = tall;
                Patch& cover = covers.emplace_back();
                cover.Place = static_cast<float>(place) * _grain;
                cover.Low = {static_cast<float>(u) * _grain, static_cast<float>(v) * _grain};
                cover.High = {static_cast<float>(best.End[0]) * _grain, static_cast<float>(best.End[1]) * _grain};
                for (size_t i = 0; i < 4; ++i)
                    cover.Colour[i] = best.Colour[i] / best.Seen;
                for (size_t row = v; row < best.End[1]; ++row)
                    for (size_t column = u; column < best.End[0]; ++column)
                        if (at(column, row) != Nobody)
                            at(column, row) = Covered;
            }
    }

    const float _grain, _shades;
    /// Rows along x, with one bit for each voxel.
    std::array<uint64_t, mostLines * mostLines> _solid{};
    std::array<uint16_t, mostLines * mostLines> _seen;
};

/// Moves all corners onto every second line of the voxel grid. Returns false if too much would be lost. Closed shapes
/// stay closed. If one of two parts with a thickness of one voxel has to be dropped, the larger one is kept, and
/// glowing parts have priority.
bool coarsen(Patches& patches, float grain)
{
    constexpr size_t most = mostLines;
    constexpr float mostLost = 30, glowing = 2; // in sides of voxels
    const auto lineAt = [&](float place) { return static_cast<size_t>(place / grain + 0.5f); };
    // The area of parts that are one or two voxels thick, by the line where they begin. They are lost if both of their
    // ends move to the same line.
    std::array<std::array<std::array<float, most + 2>, 2>, 3> thin{};
    for (size_t side = 0; side < 6; ++side)
        for (const Patch& patch : patches[side])
        {
            for (size_t way = 0; way < 2; ++way)
                // Parts that an earlier pass left between two lines of this grid do not have such a thickness.
                if (const size_t low = lineAt(patch.Low[way]), thick = lineAt(patch.High[way]) - low;
                    thick == 1 || thick == 2)
                    thin[(side / 2 + 1 + way) % 3][thick - 1][low] +=
                        patch.Area() * (patch.Colour[3] < 250 ? glowing : 1.0f);
        }
    std::array<std::array<float, most>, 3> places;
    for (size_t axis = 0; axis < 3; ++axis)
    {
        const auto& [one, two] = thin[axis];
        bool rose = false;
        for (size_t line = 0; line < most; ++line)
        {
            size_t to = line;
            if (line % 2 == 1)
            {
                const float lostBelow = one[line - 1] + (rose ? two[line - 2] : 0), lostAbove = one[line];
                rose = lostAbove < lostBelow;
                if (std::min(lostBelow, lostAbove) < mostLost * grain * grain)
                    to = rose ? line + 1 : line - 1;
                else
                    rose = false;
            }
            places[axis][line] = static_cast<float>(to) * grain;
        }
    }
    const auto moved = [&](size_t axis, float place) { return places[axis][lineAt(place)]; };
    Bounds before, after;
    for (size_t side = 0; side < 6; ++side)
    {
        for (Patch& patch : patches[side])
        {
            const float area = patch.Area();
            before.Add(cornerOf(side, patch, patch.Low)), before.Add(cornerOf(side, patch, patch.High));
            patch.Place = moved(side / 2, patch.Place);
            for (size_t way = 0; way < 2; ++way)
                for (float* place : {&patch.Low[way], &patch.High[way]})
                    *place = moved((side / 2 + 1 + way) % 3, *place);
            if (patch.Area() > 0)
                after.Add(cornerOf(side, patch, patch.Low)), after.Add(cornerOf(side, patch, patch.High));
            // Glowing parts emit as much light as before.
            if (patch.Area() > area)
                patch.Colour[3] = 255 - (255 - patch.Colour[3]) * area / patch.Area();
        }
        std::erase_if(patches[side], [](const Patch& patch) { return patch.Area() <= 0; });
    }
    // Rejects the result if the object became much shorter, for example by losing the shaft of a spear or a horn.
    for (int axis = 0; axis < 3; ++axis)
        if (after.Min[axis] - before.Min[axis] > 2.5f * grain || before.Max[axis] - after.Max[axis] > 2.5f * grain)
            return false;
    return true;
}

/// Appends the rectangles.
void add(const Patches& patches, Prepared& to, std::vector<Prepared::Side>& sides)
{
    for (size_t side = 0; side < 6; ++side)
    {
        const int axis = static_cast<int>(side / 2);
        Prepared::Side& now = sides.emplace_back(Prepared::Side{sixSides[side].Normal});
        for (const Patch& patch : patches[side])
        {
            const auto first = static_cast<uint32_t>(to.Vertices.size());
            for (int corner = 0; corner < 4; ++corner)
            {
                SolidVertex vertex;
                vertex.Position[axis] = patch.Place;
                vertex.Position[(axis + 1) % 3] = corner == 1 || corner == 2 ? patch.High[0] : patch.Low[0];
                vertex.Position[(axis + 2) % 3] = corner >= 2 ? patch.High[1] : patch.Low[1];
                for (int i = 0; i < 3; ++i)
                    vertex.Normal[i] = packed(now.Normal[i]);
                const auto part = [&](size_t i) { return static_cast<uint8_t>(patch.Colour[i] + 0.5f); };
                vertex.Colour = {part(0), part(1), part(2), part(3)};
                to.Vertices.push_back(vertex);
            }
            for (uint32_t corner :
                 side % 2 == 0 ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
                to.Indices.push_back(first + corner);
            now.Lowest = std::min(now.Lowest, now.Normal[axis] * patch.Place);
        }
        now.End = static_cast<uint32_t>(to.Indices.size());
    }
}

/// Returns the width of the surface that each vertex belongs to. Triangles that share vertices form a surface.
std::vector<float> surfaceWidths(const Mesh& mesh)
{
    // The vertices of a surface follow one another. So each triangle is noted at its first vertex.
    const size_t count = mesh.Positions.size();
    std::vector<uint32_t> last(count);
    std::vector<float> areas(count), widths(count);
    for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3)
    {
        const auto [a, b, c] = std::array{mesh.Triangles[i], mesh.Triangles[i + 1], mesh.Triangles[i + 2]};
        const uint32_t first = std::min({a, b, c});
        last[first] = std::max({last[first], a, b, c});
        const Vector3& corner = mesh.Positions[a];
        areas[first] += Cross(mesh.Positions[b] - corner, mesh.Positions[c] - corner).Length() / 2;
    }
    for (size_t first = 0, end; first < count; first = end)
    {
        end = first + 1;
        float area = 0;
        Bounds box;
        for (size_t i = first; i < end; ++i)
            end = std::max<size_t>(end, last[i] + 1), area += areas[i], box.Add(mesh.Positions[i]);
        std::fill(widths.data() + first, widths.data() + end, area > 0 ? area / box.Size().Length() : 0);
    }
    return widths;
}
} // namespace

void Prepared::simplify(const std::vector<uint32_t>& sides)
{
    PlainSides.clear();
    FarSides.clear();
    CoarseSides.clear();
    Grain = 0;
    constexpr size_t worthwhile = 8;
    const size_t count = Vertices.size() / 4;
    if (!FollowsAxes() || count < worthwhile || sides.size() != count * 2)
        return;
    Patches patches;
    for (size_t i = 0; i < count; ++i)
    {
        const uint32_t side = sides[i * 2];
        const int axis = static_cast<int>(side / 2);
        const SolidVertex* corners = &Vertices[i * 4];
        Patch patch{corners[0].Position[axis]};
        for (int way = 0; way < 2; ++way)
        {
            const int u = (axis + 1 + way) % 3;
            const auto [low, high] = std::minmax(
                {corners[0].Position[u], corners[1].Position[u], corners[2].Position[u], corners[3].Position[u]});
            for (int c = 0; c < 4; ++c)
                if (corners[c].Position[axis] != patch.Place ||
                    (corners[c].Position[u] != low && corners[c].Position[u] != high))
                    return;
            patch.Low[static_cast<size_t>(way)] = low, patch.High[static_cast<size_t>(way)] = high;
        }
        for (int c = 0; c < 4; ++c)
        {
            const Colour32 colour = corners[c].Colour;
            patch.Colour[0] += colour.R * 0.25f, patch.Colour[1] += colour.G * 0.25f;
            patch.Colour[2] += colour.B * 0.25f, patch.Colour[3] += colour.A * 0.25f;
        }
        patches[side].push_back(patch);
    }
    const float grain = grainOf(patches);
    if (grain <= 0)
        return;
    const auto simpler = [&](Patches covered, float size, float shades, std::vector<Side>& into)
    {
        Tiling(covered, size, shades);
        add(covered, *this, into);
    };
    simpler(patches, grain, 60, PlainSides);
    if (!coarsen(patches, grain))
        return;
    Grain = grain;
    simpler(patches, grain * 2, 90, FarSides);
    if (coarsen(patches, grain * 2))
        simpler(patches, grain * 4, 130, CoarseSides);
}

void Prepared::Fill(const Mesh& mesh)
{
    Version = mesh.Version(), UvVersion = mesh.UvVersion();
    const size_t count = mesh.Positions.size();
    const bool coloured = mesh.Colours.size() == count, mapped = mesh.Uvs.size() == count,
               smooth = mesh.Normals.size() == count;
    Vertices.resize(count);
    for (size_t i = 0; i < count; ++i)
    {
        SolidVertex& vertex = Vertices[i];
        vertex.Position = mesh.Positions[i];
        vertex.Colour = coloured ? mesh.Colours[i] : Colour32{255, 255, 255, 255};
        vertex.Uv = mapped ? mesh.Uvs[i] : Vector2();
        vertex.Slot = 0; // temporary: set to 1 once its normal is known
        if (smooth)
        {
            const Vector3& normal = mesh.Normals[i];
            vertex.Normal[0] = packed(normal.X), vertex.Normal[1] = packed(normal.Y),
            vertex.Normal[2] = packed(normal.Z);
        }
    }

    const Bounds& box = mesh.Box();
    Reach = count > 0 ? box.Centre().Length() + box.Extents().Length() : 0;

    const size_t triangles = mesh.Triangles.size() / 3;
    Sides = sixSides;
    std::vector<uint32_t> sides(triangles);
    std::vector<uint8_t> widths(triangles);
    // A large mesh surrounds the camera, so it is never visible as a whole.
    constexpr float large = 30, part = 24;
    const bool isLarge = Reach > large;
    std::map<std::array<int, 6>, uint32_t> others; // by direction and position
    std::vector<uint32_t> corners(mesh.Triangles.begin(),
                                  mesh.Triangles.begin() + static_cast<ptrdiff_t>(triangles * 3));
    // Something round consists of narrow triangles, but is as wide as all of them together.
    const std::vector<float> surfaces = smooth ? surfaceWidths(mesh) : std::vector<float>();
    Vector3 last, lastNormal;
    for (size_t t = 0; t < triangles; ++t)
    {
        uint32_t* corner = &corners[t * 3];
        const Vector3 a = Vertices[corner[0]].Position;
        Vector3 cross = Cross(Vertices[corner[1]].Position - a, Vertices[corner[2]].Position - a);
        // Both halves of a voxel's face have the same normal.
        if (cross.X != last.X || cross.Y != last.Y || cross.Z != last.Z)
        {
            last = cross;
            float length = cross.Length();
            lastNormal = length > 0 ? cross / length : Vector3(0, 1, 0);
        }
        const Vector3 normal = lastNormal;
        auto side = static_cast<uint32_t>(sideOf(normal));
        const Vector3 b = Vertices[corner[1]].Position, c = Vertices[corner[2]].Position;
        // Both halves of a rectangle have the same longest edge.
        const float edges[] = {(b - a).SquaredLength(), (c - b).SquaredLength(), (a - c).SquaredLength()};
        const size_t longest = static_cast<size_t>(std::max_element(edges, edges + 3) - edges);
        if (side == 6 || isLarge)
        {
            const auto rounded = [](float number) { return static_cast<int>(std::lround(number)); };
            const Vector3 way = normal * 500, place = isLarge ? (longest == 0   ? a + b
                                                                 : longest == 1 ? b + c
                                                                                : c + a) /
                                                                    (2 * part)
                                                              : Vector3();
            const auto [known, isNew] = others.try_emplace(
                {rounded(way.X), rounded(way.Y), rounded(way.Z), rounded(place.X), rounded(place.Y), rounded(place.Z)},
                static_cast<uint32_t>(Sides.size()));
            if (isNew)
                Sides.push_back({normal});
            side = known->second;
        }
        sides[t] = side;
        Side& own = Sides[side];
        own.End += 3; // temporary: the number of indices
        float width = edges[longest] > 0 ? cross.Length() / std::sqrt(edges[longest]) : 0;
        if (smooth)
            width = std::max(width, surfaces[corner[0]]);
        while (widths[t] < Widths.size() && width >= Widths[widths[t]])
            ++widths[t];
        for (size_t i = widths[t]; i < Widths.size(); ++i)
            own.Narrow[i] += 3;
        own.Lowest = std::min(own.Lowest, Dot(own.Normal, a));
        if (isLarge)
            own.Box.Add(a), own.Box.Add(b), own.Box.Add(c);
        if (smooth)
            continue;
        const uint8_t flat[3] = {packed(normal.X), packed(normal.Y), packed(normal.Z)};
        for (int i = 0; i < 3; ++i)
        {
            SolidVertex* vertex = &Vertices[corner[i]];
            if (vertex->Slot && !std::equal(flat, flat + 3, vertex->Normal))
            {
                // Shared with a triangle that faces in another direction.
                SolidVertex copy = *vertex;
                corner[i] = static_cast<uint32_t>(Vertices.size());
                Vertices.push_back(copy);
                vertex = &Vertices.back();
            }
            std::copy(flat, flat + 3, vertex->Normal);
            vertex->Slot = 1;
        }
    }
    // Sorted by side, then by width.
    std::vector<std::array<uint32_t, Widths.size() + 1>> next(Sides.size());
    uint32_t sum = 0;
    for (size_t i = 0; i < Sides.size(); ++i)
    {
        next[i][0] = sum;
        for (size_t width = 0; width < Widths.size(); ++width)
            next[i][width + 1] = sum + Sides[i].Narrow[width];
        Sides[i].End = sum += Sides[i].End;
    }
    Indices.resize(triangles * 3);
    for (size_t t = 0; t < triangles; ++t)
    {
        uint32_t& at = next[sides[t]][widths[t]];
        for (size_t c = 0; c < 3; ++c)
            Indices[at + c] = corners[t * 3 + c];
        at += 3;
    }
    simplify(smooth ? std::vector<uint32_t>() : sides);
    if (isLarge)
        joinTiles();
    Vertices.shrink_to_fit();
    Indices.shrink_to_fit();
}

/// Finds sides that form a single rectangle, apart from seams and shades.
void Prepared::joinTiles()
{
    constexpr uint32_t worthwhile = 16 * 3;
    constexpr float most = 0.05f, least = 0.9f, shades = 60;
    uint32_t begin = 0;
    for (Side& side : Sides)
    {
        const uint32_t first = std::exchange(begin, side.End);
        const Vector3 size = side.Box.IsEmpty() ? Vector3() : side.Box.Size();
        const int axis = size.X < most ? 0 : size.Y < most ? 1 : 2;
        if (side.End - first < worthwhile || size[axis] > most)
            continue;
        float area = 0;
        std::array<float, 4> low{255, 255, 255, 255}, high{}, colour{};
        for (uint32_t i = first; i < side.End; i += 3)
        {
            const SolidVertex *a = &Vertices[Indices[i]], *b = &Vertices[Indices[i + 1]],
                              *c = &Vertices[Indices[i + 2]];
            const float own = Cross(b->Position - a->Position, c->Position - a->Position).Length() / 2;
            area += own;
            const std::array<uint8_t, 4> parts{a->Colour.R, a->Colour.G, a->Colour.B, a->Colour.A};
            for (size_t part = 0; part < 4; ++part)
            {
                low[part] = std::min<float>(low[part], parts[part]),
                high[part] = std::max<float>(high[part], parts[part]);
                colour[part] += parts[part] * own;
            }
        }
        bool resemble = true;
        for (size_t part = 0; part < 4; ++part)
            resemble = resemble && high[part] - low[part] <= shades;
        if (!resemble || area < least * size[(axis + 1) % 3] * size[(axis + 2) % 3])
            continue;
        const auto corner = static_cast<uint32_t>(Vertices.size());
        SolidVertex vertex = Vertices[Indices[first]];
        const auto mean = [&](size_t part) { return static_cast<uint8_t>(colour[part] / area + 0.5f); };
        vertex.Colour = {mean(0), mean(1), mean(2), mean(3)};
        for (int i = 0; i < 4; ++i)
        {
            vertex.Position[(axis + 1) % 3] =
                i == 1 || i == 2 ? side.Box.Max[(axis + 1) % 3] : side.Box.Min[(axis + 1) % 3];
            vertex.Position[(axis + 2) % 3] = i >= 2 ? side.Box.Max[(axis + 2) % 3] : side.Box.Min[(axis + 2) % 3];
            Vertices.push_back(vertex);
        }
        side.Whole = static_cast<uint32_t>(Indices.size());
        for (uint32_t i :
             side.Normal[axis] > 0 ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
            Indices.push_back(corner + i);
    }
}

std::pair<std::span<const Prepared::Side>, uint32_t> Prepared::SidesOf(Detail detail) const
{
    if (detail >= Detail::Coarse && !CoarseSides.empty())
        return {CoarseSides, FarSides.back().End};
    if (detail >= Detail::Far && !FarSides.empty())
        return {FarSides, PlainSides.back().End};
    if (detail >= Detail::Plain && !PlainSides.empty())
        return {PlainSides, Sides.back().End};
    return {Sides, 0};
}

Prepared& Prepared::Of(const std::shared_ptr<Mesh>& mesh)
{
    auto prepared = std::static_pointer_cast<Prepared>(mesh->Ready);
    if (!prepared)
        mesh->Ready = prepared = std::make_shared<Prepared>();
    if (prepared->Version != mesh->Version())
        prepared->Fill(*mesh);
    else if (prepared->UvVersion != mesh->UvVersion())
    {
        // Duplicated vertices are stored after the mesh's own. Such meshes are prepared again.
        if (prepared->Vertices.size() != mesh->Uvs.size())
            prepared->Fill(*mesh);
        else
            for (size_t i = 0; i < mesh->Uvs.size(); ++i)
                prepared->Vertices[i].Uv = mesh->Uvs[i];
        prepared->UvVersion = mesh->UvVersion();
    }
    return *prepared;
}

} // namespace tarnwick
