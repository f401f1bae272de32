#pragma once
#include "engine/render/Mesh.h"
#include <array>
#include <limits>
#include <span>
#include <utility>
#include <vector>

namespace tarnwick
{

/// A vertex as mesh shaders read it.
struct SolidVertex
{
    Vector3 Position;
    /// The direction, -1..1 stored as 0..254, and the slot of its object.
    uint8_t Normal[3] = {127, 127, 127};
    uint8_t Slot = 0;
    Colour32 Colour{255, 255, 255, 255};
    Vector2 Uv;
};

/// A mesh that is prepared for drawing. It is shared by everything that shows the mesh. Its triangles are sorted by the
/// direction they face, so that those facing away need not be drawn.
struct Prepared
{
    int Version = 0, UvVersion = 0;
    std::vector<SolidVertex> Vertices;
    std::vector<uint32_t> Indices;
    /// Triangles that face in the same direction.
    struct Side
    {
        Vector3 Normal;
        /// The lowest position of the triangles along the normal.
        float Lowest = std::numeric_limits<float>::max();
        /// The end of their indices. They begin at the end of the previous side.
        uint32_t End = 0;
        /// Only for large meshes: the box around the triangles. In such a mesh, triangles with the same direction are
        /// split into several sides by position.
        Bounds Box;
        /// The number of indices, from the beginning, that belong to surfaces narrower than each of Widths.
        std::array<uint32_t, 4> Narrow{};
        /// For tiled surfaces: the index of two triangles that can replace all others when seen from afar. 0 if there
        /// are none.
        uint32_t Whole = 0;
    };
    static constexpr std::array<float, 4> Widths{0.1f, 0.2f, 0.4f, 0.8f};
    /// First the sides that face +x, -x, +y, -y, +z and -z, even if they have no triangles; then any others.
    std::vector<Side> Sides;
    /// Only for voxels: the same six sides with fewer triangles, stored after the others. Neighbours with similar
    /// colours are merged into one rectangle. Used for shadows and for distant viewers.
    std::vector<Side> PlainSides;
    /// The same six sides again, stored after PlainSides, with vertices only on every second line of the voxel grid.
    /// Used when the viewer is so far away that a voxel is the size of a pixel.
    std::vector<Side> FarSides;
    /// The same again, on every fourth line.
    std::vector<Side> CoarseSides;
    /// The size of a voxel, if there are FarSides.
    float Grain = 0;
    /// How much is left out.
    enum class Detail
    {
        Full,
        Plain,
        Far,
        Coarse
    };
    /// Returns the sides with this level of detail, or the next finer one that exists, and the index where the first of
    /// them begins.
    std::pair<std::span<const Side>, uint32_t> SidesOf(Detail detail) const;
    /// The maximum distance of a vertex from the origin.
    float Reach = 0;
    /// True if all triangles face along an axis.
    bool FollowsAxes() const { return Sides.size() == 6; }

    void Fill(const Mesh& mesh);
    static Prepared& Of(const std::shared_ptr<Mesh>& mesh);

private:
    void simplify(const std::vector<uint32_t>& sides);
    void joinTiles();
};

} // namespace tarnwick
