#pragma once
#include "engine/render/Mesh.h"
#include <array>
#include <limits>
#include <span>
#include <utility>
#include <vector>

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
    /// Triangles that face one way.
    struct Side
    {
        Vector3 Normal;
        /// The lowest place of them along it.
        float Lowest = std::numeric_limits<float>::max();
        /// Where they end among the indices; they begin where those of the side before end.
        uint32_t End = 0;
        /// Around them, in a large mesh: there, those that face one way are several sides, by where they are.
        Bounds Box;
        /// How many indices, of the first ones, belong to triangles that are narrower than Widths.
        std::array<uint32_t, 4> Narrow{};
        /// Where two triangles begin that can stand for all, as seen from afar: those of tiles. 0 for none.
        uint32_t Whole = 0;
    };
    static constexpr std::array<float, 4> Widths{0.1f, 0.2f, 0.4f, 0.8f};
    /// First those that face +x, -x, +y, -y, +z and -z, with or without triangles, then any others.
    std::vector<Side> Sides;
    /// Of voxels, the same six with fewer triangles, after the others: neighbours of about one colour are one
    /// rectangle. For shadows, and for who is far away.
    std::vector<Side> PlainSides;
    /// Once more, after those, with corners on every second line of the voxels only: for who is so far away that a
    /// voxel is a point of the screen.
    std::vector<Side> FarSides;
    /// And once more, on every fourth line.
    std::vector<Side> CoarseSides;
    /// How large a voxel is, where there are FarSides.
    float Grain = 0;
    /// By how much is left out.
    enum class Detail
    {
        Full,
        Plain,
        Far,
        Coarse
    };
    /// The sides with as little detail as that, if it has such, and where the first of them begins among the indices.
    std::pair<std::span<const Side>, uint32_t> SidesOf(Detail detail) const;
    /// How far its corners lie from its origin at most.
    float Reach = 0;
    /// Whether all triangles face along an axis.
    bool FollowsAxes() const { return Sides.size() == 6; }

    void Fill(const Mesh& mesh);
    static Prepared& Of(const std::shared_ptr<Mesh>& mesh);

private:
    void simplify(const std::vector<uint32_t>& sides);
    void joinTiles();
};

} // namespace tarnwick
