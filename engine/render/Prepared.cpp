#include "engine/render/Prepared.h"
#include <array>
#include <map>
#include <tuple>

namespace tarnwick
{

namespace
{
uint8_t packed(float direction) { return static_cast<uint8_t>(direction * 127 + 127.5f); }

/// Sides of a mesh that faces along its axes.
const std::vector<Prepared::Side> sixSides{{{1, 0, 0}},  {{-1, 0, 0}}, {{0, 1, 0}},
                                           {{0, -1, 0}}, {{0, 0, 1}},  {{0, 0, -1}}};

/// Which of the six axes a direction follows, or 6.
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

/// A rectangle across one axis.
struct Patch
{
    float Place = 0;
    std::array<float, 2> Low{}, High{};
    /// Red, green, blue and alpha.
    std::array<float, 4> Colour{};

    float Area() const { return (High[0] - Low[0]) * (High[1] - Low[1]); }
    bool Resembles(const Patch& other) const
    {
        constexpr std::array<float, 4> most{60, 60, 60, 12}; // what glows stays as it is
        for (size_t i = 0; i < 4; ++i)
            if (std::abs(Colour[i] - other.Colour[i]) > most[i])
                return false;
        return true;
    }
};

/// Makes one of those that lie side by side.
void join(std::vector<Patch>& patches, size_t along)
{
    const size_t across = 1 - along;
    const auto strip = [&](const Patch& patch)
    { return std::tuple(patch.Place, patch.Low[across], patch.High[across]); };
    std::sort(patches.begin(), patches.end(),
              [&](const Patch& a, const Patch& b)
              { return std::pair(strip(a), a.Low[along]) < std::pair(strip(b), b.Low[along]); });
    size_t count = 0;
    for (const Patch& next : patches)
    {
        Patch* last = count > 0 ? &patches[count - 1] : nullptr;
        if (!last || strip(*last) != strip(next) || next.Low[along] > last->High[along] || !last->Resembles(next))
        {
            patches[count++] = next;
            continue;
        }
        const float share = next.Area() / (last->Area() + next.Area());
        for (size_t i = 0; i < 4; ++i)
            last->Colour[i] = Lerp(last->Colour[i], next.Colour[i], share);
        last->High[along] = std::max(last->High[along], next.High[along]);
    }
    patches.resize(count);
}
} // namespace

void Prepared::simplify(const std::vector<uint32_t>& sides)
{
    PlainSides.clear();
    constexpr size_t worthwhile = 8;
    const size_t count = Vertices.size() / 4;
    if (!FollowsAxes() || count < worthwhile || sides.size() != count * 2)
        return;
    std::array<std::vector<Patch>, 6> patches;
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
    for (size_t side = 0; side < 6; ++side)
    {
        std::vector<Patch>& own = patches[side];
        for (size_t before = own.size() + 1; own.size() < before;)
        {
            before = own.size();
            join(own, 0);
            join(own, 1);
        }
        const int axis = static_cast<int>(side / 2);
        for (const Patch& patch : own)
        {
            const auto first = static_cast<uint32_t>(Vertices.size());
            for (int corner = 0; corner < 4; ++corner)
            {
                SolidVertex vertex;
                vertex.Position[axis] = patch.Place;
                vertex.Position[(axis + 1) % 3] = corner == 1 || corner == 2 ? patch.High[0] : patch.Low[0];
                vertex.Position[(axis + 2) % 3] = corner >= 2 ? patch.High[1] : patch.Low[1];
                for (int i = 0; i < 3; ++i)
                    vertex.Normal[i] = packed(Sides[side].Normal[i]);
                const auto part = [&](size_t i) { return static_cast<uint8_t>(patch.Colour[i] + 0.5f); };
                vertex.Colour = {part(0), part(1), part(2), part(3)};
                Vertices.push_back(vertex);
            }
            for (uint32_t corner :
                 side % 2 == 0 ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
                Indices.push_back(first + corner);
        }
        PlainSides.push_back(Sides[side]);
        PlainSides.back().End = static_cast<uint32_t>(Indices.size());
    }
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
        vertex.Slot = 0; // for now: 1 once its normal is known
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
    // What only surrounds the eye is never seen whole.
    constexpr float large = 30, part = 24;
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
            const Vector3 way = normal * 500, place = isLarge ? (b + c) / (2 * part) : Vector3();
            const auto [known, isNew] = others.try_emplace({rounded(way.X), rounded(way.Y), rounded(way.Z),
                                                            rounded(place.X), rounded(place.Y), rounded(place.Z)},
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
            if (vertex->Slot && !std::equal(flat, flat + 3, vertex->Normal))
            {
                // Shared with a triangle that faces elsewhere.
                SolidVertex copy = *vertex;
                corner[i] = static_cast<uint32_t>(Vertices.size());
                Vertices.push_back(copy);
                vertex = &Vertices.back();
            }
            std::copy(flat, flat + 3, vertex->Normal);
            vertex->Slot = 1;
        }
    }
    std::vector<uint32_t> next;
    for (uint32_t sum = 0; Side & side : Sides)
    {
        next.push_back(sum);
        side.End = sum += side.End;
    }
    Indices.resize(triangles * 3);
    for (size_t t = 0; t < triangles; ++t)
    {
        uint32_t& at = next[sides[t]];
        for (size_t c = 0; c < 3; ++c)
            Indices[at + c] = corners[t * 3 + c];
        at += 3;
    }
    simplify(smooth ? std::vector<uint32_t>() : sides);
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
