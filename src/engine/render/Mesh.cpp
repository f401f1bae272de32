/*
 * Builds, merges and measures triangle lists. Whatever alters the lists of an existing mesh ends
 * with Changed, whose version tells the cached box that it is outdated. The shape makers need no
 * such call, because a new mesh starts with a version that its box has not seen. They wind their
 * corners so that the triangles face outwards, or upwards for the plane.
 */
#include "engine/render/Mesh.h"
#include <cmath>

namespace tarnwick
{

void Mesh::Clear()
{
    Positions.clear();
    Colours.clear();
    Uvs.clear();
    Normals.clear();
    Triangles.clear();
    Changed();
}

std::shared_ptr<Mesh> Mesh::Copy() const
{
    auto copy = std::make_shared<Mesh>(*this);
    copy->Path.clear();
    // Otherwise both meshes would hold the same renderer data although their lists can now differ.
    copy->Ready.reset();
    return copy;
}

const Bounds& Mesh::Box() const
{
    // Measured at most once per version, so repeated calls are cheap. Positions edited without
    // Changed leave the old box in place.
    if (_boxVersion != _version)
    {
        _box = Bounds();
        for (const Vector3& position : Positions)
            _box.Add(position);
        _boxVersion = _version;
    }
    return _box;
}

namespace
{
// Corners are merged by index, not by position: vertices that lie in the same place but are listed
// twice keep separate normals, and the edge stays sharp. A vertex without triangles, or with only
// degenerate ones, gets an upward normal.
std::vector<Vector3> averagedNormals(const Mesh& mesh)
{
    std::vector<Vector3> normals(mesh.Positions.size());
    for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3)
    {
        const uint32_t* corner = &mesh.Triangles[i];
        const Vector3& first = mesh.Positions[corner[0]];
        // Not normalised, so that large triangles have more weight.
        Vector3 normal = Cross(mesh.Positions[corner[1]] - first, mesh.Positions[corner[2]] - first);
        for (int c = 0; c < 3; ++c)
            normals[corner[c]] += normal;
    }
    for (Vector3& normal : normals)
    {
        float length = normal.Length(); // small triangles have tiny ones
        normal = length > 0 ? normal / length : Vector3::Up();
    }
    return normals;
}
} // namespace

void Mesh::ComputeNormals()
{
    Normals = averagedNormals(*this);
    Changed();
}

// Optional lists must stay as long as the positions or remain empty. If just one of the meshes has
// such a list, the other's share is filled with a neutral value: white, zero coordinates or
// computed normals.
void Mesh::Add(const Mesh& other, const Matrix& at)
{
    auto fill = [](auto& own, const auto& theirs, size_t before, size_t added, const auto& blank)
    {
        if (own.empty() && theirs.empty())
            return;
        // Pads the vertices that were here before; a list that is already complete keeps its size.
        own.resize(before, blank);
        if (theirs.empty())
            own.resize(before + added, blank);
        else
            own.insert(own.end(), theirs.begin(), theirs.end());
    };
    size_t before = Positions.size(), added = other.Positions.size();
    fill(Colours, other.Colours, before, added, Colour32{255, 255, 255, 255});
    fill(Uvs, other.Uvs, before, added, Vector2());
    if (!Normals.empty() || !other.Normals.empty())
    {
        // Must happen before the new positions are appended, since it makes one normal for each
        // position present.
        if (Normals.empty())
            ComputeNormals();
        // Normals go through the transposed inverse to stay perpendicular under uneven scaling.
        // With x doubled, (1, 1, 0) becomes (0.5, 1, 0) before it is brought to unit length.
        const Matrix back = at.Inverse();
        for (const Vector3& normal : other.Normals.empty() ? averagedNormals(other) : other.Normals)
            Normals.push_back(Vector3(Dot(back.X, normal), Dot(back.Y, normal), Dot(back.Z, normal)).Unit());
    }
    for (const Vector3& position : other.Positions)
        Positions.push_back(at.Point(position));
    // The other mesh counts its corners from 0, but its vertices now start after ours.
    for (uint32_t corner : other.Triangles)
        Triangles.push_back(corner + static_cast<uint32_t>(before));
    Changed();
}

// Each face has four vertices of its own, 24 in all, because texture coordinates differ between
// faces. Normals are left empty, so the faces are flat.
std::shared_ptr<Mesh> Mesh::MakeBox(const Vector3& size, Colour32 colour)
{
    auto mesh = std::make_shared<Mesh>();
    const Vector3 half = size / 2;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f})
        {
            // Seen from outside: u to the right, v up.
            Vector3 normal, v = axis == 1 ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
            (axis == 0 ? normal.X : axis == 1 ? normal.Y : normal.Z) = side;
            Vector3 u = Cross(v, normal) * -1;
            auto corner = static_cast<uint32_t>(mesh->Positions.size());
            for (Vector2 at : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)})
            {
                // The sum is a corner of a cube from -1 to 1. For a size of (2, 4, 6) it is scaled
                // by (1, 2, 3).
                mesh->Positions.push_back(Scale(normal + u * (at.X * 2 - 1) + v * (at.Y * 2 - 1), half));
                mesh->Uvs.push_back({at.X, 1 - at.Y});
                mesh->Colours.push_back(colour);
            }
            // Takes the winding from the finished positions instead of assuming it for each axis.
            Vector3 facing = Cross(mesh->Positions[corner + 1] - mesh->Positions[corner],
                                   mesh->Positions[corner + 2] - mesh->Positions[corner]);
            if (Dot(facing, normal) > 0)
                for (uint32_t i : {0u, 1u, 2u, 0u, 2u, 3u})
                    mesh->Triangles.push_back(corner + i);
            else
                for (uint32_t i : {0u, 2u, 1u, 0u, 3u, 2u})
                    mesh->Triangles.push_back(corner + i);
        }
    return mesh;
}

// Each ring repeats its first position at the end, so that u can reach 1 there instead of jumping
// back to 0. Caps and side have separate vertices because their normals differ. Below three sides
// there are no cap triangles.
std::shared_ptr<Mesh> Mesh::MakeCylinder(float radius, float height, int sides, Colour32 colour)
{
    auto mesh = std::make_shared<Mesh>();
    const auto count = static_cast<uint32_t>(sides);
    // Vertices in order around the axis: one ring for each cap, then those of the side.
    for (const float side : {1.0f, -1.0f, 0.0f})
        for (uint32_t i = 0; i <= count; ++i)
        {
            const float u = static_cast<float>(i) / static_cast<float>(count);
            const Vector3 out(std::sin(u * 2 * Pi), 0, std::cos(u * 2 * Pi));
            const auto add = [&](float end, Vector2 uv)
            {
                mesh->Positions.push_back(out * radius + Vector3::Up() * (height / 2 * end));
                mesh->Normals.push_back(side == 0 ? out : Vector3::Up() * side);
                mesh->Uvs.push_back(uv);
                mesh->Colours.push_back(colour);
            };
            if (side != 0)
                add(side, {out.X * 0.5f + 0.5f, out.Z * 0.5f + 0.5f});
            else
                add(1, {u, 0}), add(-1, {u, 1});
        }
    // With 16 sides, the lower cap starts at 17 and the side at 34, where each step around holds
    // an upper and a lower vertex.
    const uint32_t low = count + 1, around = low * 2;
    // Each cap is a fan from its first vertex. The lower one runs the other way round, to face
    // down.
    for (uint32_t i = 1; i + 1 < count; ++i)
        mesh->Triangles.insert(mesh->Triangles.end(), {0, i, i + 1, low, low + i + 1, low + i});
    for (uint32_t i = 0; i < count; ++i)
    {
        const uint32_t up = around + i * 2;
        mesh->Triangles.insert(mesh->Triangles.end(), {up, up + 1, up + 2, up + 2, up + 1, up + 3});
    }
    return mesh;
}

// A grid of rows from the top pole to the bottom one, with twice as many segments as rings. 12
// rings give 13 rows of 25 vertices, the last in each row repeating the first for the texture's
// seam.
std::shared_ptr<Mesh> Mesh::MakeSphere(float radius, int rings, Colour32 colour)
{
    auto mesh = std::make_shared<Mesh>();
    const int segments = rings * 2;
    for (int ring = 0; ring <= rings; ++ring)
        for (int segment = 0; segment <= segments; ++segment)
        {
            float v = static_cast<float>(ring) / static_cast<float>(rings),
                  u = static_cast<float>(segment) / static_cast<float>(segments);
            Vector3 out(std::sin(v * Pi) * std::sin(u * 2 * Pi), std::cos(v * Pi),
                        std::sin(v * Pi) * std::cos(u * 2 * Pi));
            mesh->Positions.push_back(out * radius);
            mesh->Normals.push_back(out);
            mesh->Uvs.push_back({u, v});
            mesh->Colours.push_back(colour);
        }
    auto row = static_cast<uint32_t>(segments + 1);
    for (uint32_t ring = 0; ring < static_cast<uint32_t>(rings); ++ring)
        for (uint32_t segment = 0; segment < static_cast<uint32_t>(segments); ++segment)
        {
            uint32_t a = ring * row + segment, b = a + 1, c = a + row, d = c + 1;
            // In the top row a and b coincide at the pole, and in the last one c and d do. The
            // triangle that would have no area is left out.
            if (ring > 0)
                mesh->Triangles.insert(mesh->Triangles.end(), {a, c, b});
            if (ring + 1 < static_cast<uint32_t>(rings))
                mesh->Triangles.insert(mesh->Triangles.end(), {b, c, d});
        }
    return mesh;
}

std::shared_ptr<Mesh> Mesh::MakePlane(float width, float length, float tile)
{
    auto mesh = std::make_shared<Mesh>();
    // A width of 10 with a tile of 2 lets u run from 0 to 5.
    Vector2 times = tile > 0 ? Vector2(width / tile, length / tile) : Vector2(1, 1);
    for (Vector2 at : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)})
    {
        mesh->Positions.push_back({(at.X - 0.5f) * width, 0, (at.Y - 0.5f) * length});
        mesh->Normals.push_back(Vector3::Up());
        mesh->Uvs.push_back({at.X * times.X, (1 - at.Y) * times.Y});
        mesh->Colours.push_back({255, 255, 255, 255});
    }
    mesh->Triangles = {0, 1, 2, 0, 2, 3};
    return mesh;
}

} // namespace tarnwick
