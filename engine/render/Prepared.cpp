/*
 * Turns a mesh into the renderer's own form: vertices with packed normals, and indices grouped
 * into sides whose triangles face one way. Prepared::Of is the way in; it keeps the result in the
 * mesh's Ready and has Fill redo it when the mesh's version moves on. Fill sorts the triangles by
 * direction, then lets simplify look for meshes made of rectangles along the axes. For those,
 * simplify appends up to two cheaper forms to the same vertex and index lists: one with like
 * neighbours joined, and one first moved to a coarser grid.
 */
#include "engine/render/Prepared.h"
#include <array>
#include <map>
#include <tuple>

namespace tarnwick
{

namespace
{
// From -1..1 to a byte: -1 becomes 0, 0 becomes 127 and 1 becomes 254.
uint8_t packed(float direction) { return static_cast<uint8_t>(direction * 127 + 127.5f); }

/// Sides of a mesh that faces along its axes.
const std::vector<Prepared::Side> sixSides{{{1, 0, 0}},  {{-1, 0, 0}}, {{0, 1, 0}},
                                           {{0, -1, 0}}, {{0, 0, 1}},  {{0, 0, -1}}};

/// Which of the six axes a direction follows, or 6.
int sideOf(const Vector3& normal)
{
    // Lets a direction stray by about 0.8 degrees. Half of the answer is the axis, and an odd
    // answer points the negative way; the code below relies on both.
    constexpr float straight = 0.9999f;
    return normal.X > straight    ? 0
           : normal.X < -straight ? 1
           : normal.Y > straight  ? 2
           : normal.Y < -straight ? 3
           : normal.Z > straight  ? 4
           : normal.Z < -straight ? 5
                                  : 6;
}

/// A rectangle across one axis.
struct Patch
{
    // Where it lies on its axis. Low and High run along the next axis and the one after, wrapping
    // round: for a patch across y, [0] is z and [1] is x.
    float Place = 0;
    std::array<float, 2> Low{}, High{};
    /// Red, green, blue and alpha.
    std::array<float, 4> Colour{};

    float Area() const { return (High[0] - Low[0]) * (High[1] - Low[1]); }
    bool Resembles(const Patch& other, float shades) const
    {
        const std::array<float, 4> most{shades, shades, shades, 12}; // what glows stays as it is
        for (size_t i = 0; i < 4; ++i)
            if (std::abs(Colour[i] - other.Colour[i]) > most[i])
                return false;
        return true;
    }
};

/// Makes one of those that lie side by side.
void join(std::vector<Patch>& patches, size_t along, float shades)
{
    const size_t across = 1 - along;
    const auto strip = [&](const Patch& patch)
    { return std::tuple(patch.Place, patch.Low[across], patch.High[across]); };
    // Brings patches of one plane and strip together, in order along it, so that a look at the
    // last kept patch is enough. Strips have to match exactly.
    std::sort(patches.begin(), patches.end(),
              [&](const Patch& a, const Patch& b)
              { return std::pair(strip(a), a.Low[along]) < std::pair(strip(b), b.Low[along]); });
    size_t count = 0;
    for (const Patch& next : patches)
    {
        Patch* last = count > 0 ? &patches[count - 1] : nullptr;
        // A gap, another strip or a colour too far off starts a new patch. Kept ones overwrite the
        // front of the list, which never gets ahead of the one being read.
        if (!last || strip(*last) != strip(next) || next.Low[along] > last->High[along] ||
            !last->Resembles(next, shades))
        {
            patches[count++] = next;
            continue;
        }
        // Colours are weighed by area: a patch of 3 that takes in one of 1 moves a quarter of the
        // way to its colour. The next neighbour is compared with this mixture.
        const float share = next.Area() / (last->Area() + next.Area());
        for (size_t i = 0; i < 4; ++i)
            last->Colour[i] = Lerp(last->Colour[i], next.Colour[i], share);
        // A patch that overlaps the last one may end before it does.
        last->High[along] = std::max(last->High[along], next.High[along]);
    }
    patches.resize(count);
}

/// Rectangles of each of the six sides.
using Patches = std::array<std::vector<Patch>, 6>;

Vector3 cornerOf(size_t side, const Patch& patch, const std::array<float, 2>& across)
{
    const int axis = static_cast<int>(side / 2);
    Vector3 corner;
    corner[axis] = patch.Place, corner[(axis + 1) % 3] = across[0], corner[(axis + 2) % 3] = across[1];
    return corner;
}

/// Moves all corners onto every second line of the voxels' grid and answers how large a voxel is; 0 where there is no
/// such grid. What is closed stays closed. Of two things one voxel thick, between which a line has to choose, the
/// larger one stays, and what glows before what does not.
float coarsen(Patches& patches)
{
    constexpr int most = 64;
    constexpr float mostLost = 30, glowing = 2; // in sides of voxels
    // The shortest edge of all patches is taken for one voxel, so they must not have been joined
    // yet.
    float grain = std::numeric_limits<float>::max();
    for (const std::vector<Patch>& side : patches)
        for (const Patch& patch : side)
            for (size_t way = 0; way < 2; ++way)
                grain = std::min(grain, patch.High[way] - patch.Low[way]);
    if (grain <= 0)
        return 0;
    bool fits = true;
    const auto lineAt = [&](float place)
    {
        const float line = std::round(place / grain);
        fits = fits && line >= 0 && line < most && std::abs(place / grain - line) < 0.05f;
        return fits ? static_cast<size_t>(line) : 0;
    };
    // What is one voxel thick, and two, by the line where it begins: lost if its two ends became one.
    std::array<std::array<std::array<float, most + 2>, 2>, 3> thin{};
    for (size_t side = 0; side < 6; ++side)
        for (const Patch& patch : patches[side])
        {
            // Called only for its effect on `fits`.
            lineAt(patch.Place);
            // Adds up the area at stake by axis, thickness and first line. No edge is shorter than
            // a voxel, so thick - 1 starts at 0.
            for (size_t way = 0; way < 2; ++way)
                if (const size_t low = lineAt(patch.Low[way]), thick = lineAt(patch.High[way]) - low;
                    thick <= 2 && fits)
                    thin[(side / 2 + 1 + way) % 3][thick - 1][low] +=
                        patch.Area() * (patch.Colour[3] < 250 ? glowing : 1.0f);
        }
    if (!fits)
        return 0;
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
                // If even the cheaper way costs 30 voxel sides or more, the line stays odd and
                // flattens nothing.
                if (std::min(lostBelow, lostAbove) < mostLost * grain * grain)
                    to = rose ? line + 1 : line - 1;
                else
                    rose = false;
            }
            places[axis][line] = static_cast<float>(to) * grain;
        }
    }
    const auto moved = [&](size_t axis, float place) { return places[axis][lineAt(place)]; };
    // Boxes around all that was there and around what keeps an area; the check at the end compares
    // them.
    Bounds before, after;
    for (size_t side = 0; side < 6; ++side)
    {
        for (Patch& patch : patches[side])
        {
            // Kept to spread the glow, which is 255 less alpha: a glow of 100 over four times the
            // area becomes 25, so alpha goes from 155 to 230.
            const float area = patch.Area();
            before.Add(cornerOf(side, patch, patch.Low)), before.Add(cornerOf(side, patch, patch.High));
            // The table is read by the old line, so each coordinate may be moved only once.
            patch.Place = moved(side / 2, patch.Place);
            for (size_t way = 0; way < 2; ++way)
                for (float* place : {&patch.Low[way], &patch.High[way]})
                    *place = moved((side / 2 + 1 + way) % 3, *place);
            if (patch.Area() > 0)
                after.Add(cornerOf(side, patch, patch.Low)), after.Add(cornerOf(side, patch, patch.High));
            // What glows gives as much light as before.
            if (patch.Area() > area)
                patch.Colour[3] = 255 - (255 - patch.Colour[3]) * area / patch.Area();
        }
        std::erase_if(patches[side], [](const Patch& patch) { return patch.Area() <= 0; });
    }
    // Without the shaft of a spear, or a horn, it would be shorter.
    for (int axis = 0; axis < 3; ++axis)
        if (after.Min[axis] - before.Min[axis] > 2.5f * grain || before.Max[axis] - after.Max[axis] > 2.5f * grain)
            return 0;
    return grain;
}

/// Appends the rectangles, joined as far as possible.
void add(Patches& patches, float shades, Prepared& to, std::vector<Prepared::Side>& sides)
{
    for (size_t side = 0; side < 6; ++side)
    {
        std::vector<Patch>& own = patches[side];
        // Joining one way can give patches equal strips for the other way, so both are repeated
        // until the count stops falling. Starting one above the size makes the first round run.
        for (size_t before = own.size() + 1; own.size() < before;)
        {
            before = own.size();
            join(own, 0, shades);
            join(own, 1, shades);
        }
        const int axis = static_cast<int>(side / 2);
        // Even a side without patches gets an entry, so that its place in the list stays the
        // side's number.
        Prepared::Side& now = sides.emplace_back(Prepared::Side{sixSides[side].Normal});
        for (const Patch& patch : own)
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
            // The corners go low-low, high-low, high-high, low-high. On positive sides this order
            // faces along the axis; on negative ones it is turned round to face the other way.
            for (uint32_t corner :
                 side % 2 == 0 ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
                to.Indices.push_back(first + corner);
            // The plane's distance along the normal. An eye no further along it than Lowest sees
            // no front of this side.
            now.Lowest = std::min(now.Lowest, now.Normal[axis] * patch.Place);
        }
        // Counted from the start of the whole index list: a side begins where the one before it
        // ended, and the first one where the list stood when add was called.
        now.End = static_cast<uint32_t>(to.Indices.size());
    }
}
} // namespace

void Prepared::simplify(const std::vector<uint32_t>& sides)
{
    PlainSides.clear();
    FarSides.clear();
    Grain = 0;
    constexpr size_t worthwhile = 8;
    const size_t count = Vertices.size() / 4;
    // It takes at least eight faces of four vertices and two triangles each. A smooth mesh hands
    // in an empty list and leaves here.
    if (!FollowsAxes() || count < worthwhile || sides.size() != count * 2)
        return;
    Patches patches;
    for (size_t i = 0; i < count; ++i)
    {
        // Face i is taken to own vertices 4i to 4i + 3 and triangles 2i and 2i + 1.
        const uint32_t side = sides[i * 2];
        const int axis = static_cast<int>(side / 2);
        const SolidVertex* corners = &Vertices[i * 4];
        Patch patch{corners[0].Position[axis]};
        for (int way = 0; way < 2; ++way)
        {
            const int u = (axis + 1 + way) % 3;
            const auto [low, high] = std::minmax(
                {corners[0].Position[u], corners[1].Position[u], corners[2].Position[u], corners[3].Position[u]});
            // Each corner must lie in the plane and on the rectangle's edges. One that does not
            // ends everything before add has appended anything, so the mesh keeps just its exact
            // sides.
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
    // Copied first, because add joins its patches in place and coarsen reads the voxel size from
    // single faces.
    Patches far = patches;
    add(patches, 60, *this, PlainSides);
    Grain = coarsen(far);
    // When coarsen answers 0, `far` may be changed halfway and is dropped. Here colours may differ
    // by 90 instead of 60, so more can be joined.
    if (Grain > 0)
        add(far, 90, *this, FarSides);
}

void Prepared::Fill(const Mesh& mesh)
{
    Version = mesh.Version(), UvVersion = mesh.UvVersion();
    const size_t count = mesh.Positions.size();
    // A list of any other length than the positions is ignored as a whole.
    const bool coloured = mesh.Colours.size() == count, mapped = mesh.Uvs.size() == count,
               smooth = mesh.Normals.size() == count;
    // Also drops what an earlier Fill had appended: doubled corners and joined rectangles.
    Vertices.resize(count);
    for (size_t i = 0; i < count; ++i)
    {
        SolidVertex& vertex = Vertices[i];
        vertex.Position = mesh.Positions[i];
        vertex.Colour = coloured ? mesh.Colours[i] : Colour32{255, 255, 255, 255};
        vertex.Uv = mapped ? mesh.Uvs[i] : Vector2();
        vertex.Slot = 0; // for now: 1 once its normal is known
        if (smooth)
        {
            const Vector3& normal = mesh.Normals[i];
            vertex.Normal[0] = packed(normal.X), vertex.Normal[1] = packed(normal.Y),
            vertex.Normal[2] = packed(normal.Z);
        }
    }

    const Bounds& box = mesh.Box();
    // No vertex is further from the mesh's origin: a centre 5 away with extents of length 3 gives
    // 8.
    Reach = count > 0 ? box.Centre().Length() + box.Extents().Length() : 0;

    // Indices left over after the last whole triangle are dropped: 7 make two triangles.
    const size_t triangles = mesh.Triangles.size() / 3;
    Sides = sixSides;
    std::vector<uint32_t> sides(triangles);
    // What only surrounds the eye is never seen whole.
    constexpr float large = 30, part = 24;
    // In a large mesh, triangles along the axes are grouped by place too, so the first six sides
    // stay empty.
    const bool isLarge = Reach > large;
    std::map<std::array<int, 6>, uint32_t> others; // by direction and place
    std::vector<uint32_t> corners(mesh.Triangles.begin(),
                                  mesh.Triangles.begin() + static_cast<ptrdiff_t>(triangles * 3));
    Vector3 last, lastNormal;
    for (size_t t = 0; t < triangles; ++t)
    {
        uint32_t* corner = &corners[t * 3];
        const Vector3 a = Vertices[corner[0]].Position;
        Vector3 cross = Cross(Vertices[corner[1]].Position - a, Vertices[corner[2]].Position - a);
        // Both halves of a voxel's face have the same one.
        if (cross.X != last.X || cross.Y != last.Y || cross.Z != last.Z)
        {
            last = cross;
            float length = cross.Length();
            lastNormal = length > 0 ? cross / length : Vector3(0, 1, 0);
        }
        const Vector3 normal = lastNormal;
        auto side = static_cast<uint32_t>(sideOf(normal));
        const Vector3 b = Vertices[corner[1]].Position, c = Vertices[corner[2]].Position;
        if (side == 6 || isLarge)
        {
            const auto rounded = [](float number) { return static_cast<int>(std::lround(number)); };
            // Normals count as one direction when each part rounds to the same five-hundredth. In
            // a large mesh the middle of the edge from b to c splits them further, in cells 24
            // wide: 11 falls into cell 0, 13 into cell 1.
            const Vector3 way = normal * 500, place = isLarge ? (b + c) / (2 * part) : Vector3();
            const auto [known, isNew] = others.try_emplace(
                {rounded(way.X), rounded(way.Y), rounded(way.Z), rounded(place.X), rounded(place.Y), rounded(place.Z)},
                static_cast<uint32_t>(Sides.size()));
            if (isNew)
                Sides.push_back({normal});
            side = known->second;
        }
        sides[t] = side;
        Side& own = Sides[side];
        own.End += 3; // for now: how many there are
        own.Lowest = std::min(own.Lowest, Dot(own.Normal, a));
        if (isLarge)
            own.Box.Add(a), own.Box.Add(b), own.Box.Add(c);
        if (smooth)
            continue;
        const uint8_t flat[3] = {packed(normal.X), packed(normal.Y), packed(normal.Z)};
        for (int i = 0; i < 3; ++i)
        {
            SolidVertex* vertex = &Vertices[corner[i]];
            // Slot tells whether a triangle has given this vertex its normal yet. The first one
            // writes it in place, and later ones with the same packed normal share the vertex.
            if (vertex->Slot && !std::equal(flat, flat + 3, vertex->Normal))
            {
                // Shared with a triangle that faces elsewhere.
                SolidVertex copy = *vertex;
                corner[i] = static_cast<uint32_t>(Vertices.size());
                Vertices.push_back(copy);
                // The list may have moved as it grew, so the old pointer must not be used any
                // more.
                vertex = &Vertices.back();
            }
            std::copy(flat, flat + 3, vertex->Normal);
            vertex->Slot = 1;
        }
    }
    std::vector<uint32_t> next;
    // Turns counts into ranges: 6, 0 and 3 indices give starts 0, 6, 6 in `next` and ends 6, 6, 9.
    for (uint32_t sum = 0; Side & side : Sides)
    {
        next.push_back(sum);
        side.End = sum += side.End;
    }
    Indices.resize(triangles * 3);
    // Each side's start moves on as it fills, so triangles keep the mesh's order within their
    // side.
    for (size_t t = 0; t < triangles; ++t)
    {
        uint32_t& at = next[sides[t]];
        for (size_t c = 0; c < 3; ++c)
            Indices[at + c] = corners[t * 3 + c];
        at += 3;
    }
    // Comes last, since it appends behind the finished vertices and indices.
    simplify(smooth ? std::vector<uint32_t>() : sides);
}

// The mesh must not be null. Ready is cast without a check, so nothing but a Prepared may be kept
// there. Lists that were changed without Changed or UvsChanged go unnoticed.
Prepared& Prepared::Of(const std::shared_ptr<Mesh>& mesh)
{
    auto prepared = std::static_pointer_cast<Prepared>(mesh->Ready);
    if (!prepared)
        mesh->Ready = prepared = std::make_shared<Prepared>();
    if (prepared->Version != mesh->Version())
        prepared->Fill(*mesh);
    else if (prepared->UvVersion != mesh->UvVersion())
    {
        // Corners that were doubled come after the mesh's own; such meshes are refilled.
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
