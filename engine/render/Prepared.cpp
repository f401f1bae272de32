#include "engine/render/Prepared.h"
#include <map>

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
} // namespace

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
    std::map<std::array<int, 3>, uint32_t> tilted;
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
        if (side == 6)
        {
            const auto rounded = [](float part) { return static_cast<int>(std::lround(part * 500)); };
            const auto [known, isNew] = tilted.try_emplace({rounded(normal.X), rounded(normal.Y), rounded(normal.Z)},
                                                           static_cast<uint32_t>(Sides.size()));
            if (isNew)
                Sides.push_back({normal});
            side = known->second;
        }
        sides[t] = side;
        Side& own = Sides[side];
        own.End += 3; // for now: how many there are
        own.Lowest = std::min(own.Lowest, Dot(own.Normal, a));
        if (smooth)
            continue;
        const uint8_t flat[3] = {packed(normal.X), packed(normal.Y), packed(normal.Z)};
        for (int c = 0; c < 3; ++c)
        {
            SolidVertex* vertex = &Vertices[corner[c]];
            if (vertex->Slot && !std::equal(flat, flat + 3, vertex->Normal))
            {
                // Shared with a triangle that faces elsewhere.
                SolidVertex copy = *vertex;
                corner[c] = static_cast<uint32_t>(Vertices.size());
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
