#pragma once
#include "engine/render/Mesh.h"
#include <array>

namespace tarnwick
{

/// A corner as the mesh shaders read it.
struct SolidVertex
{
    Vector3 Position;
    /// Direction -1..1 as 0..254, and the slot of its object.
    uint8_t Normal[3] = {127, 127, 127};
    uint8_t Slot = 0;
    Colour32 Colour{255, 255, 255, 255};
    Vector2 Uv;
};

/// A mesh made ready for drawing, shared by all that show it. Its triangles are sorted by where they face, so that
/// those facing away are never sent.
struct Prepared
{
    int Version = 0, UvVersion = 0;
    std::vector<SolidVertex> Vertices;
    std::vector<uint32_t> Indices;
    /// Where the triangles end that face +x, -x, +y, -y, +z, -z, and all others.
    std::array<uint32_t, 7> Ends{};
    /// The lowest place along its axis, outwards, of the triangles that face along one.
    std::array<float, 6> Lowest{};

    void Fill(const Mesh& mesh);
    static Prepared& Of(const std::shared_ptr<Mesh>& mesh);
};

} // namespace tarnwick
