#pragma once
#include "voxel/meshing/MeshGenerator.h"
#include <array>
#include <memory>

namespace tarnwick
{

/// The six sides of a voxel, in the order in which their faces are drawn.
enum Side : int
{
    SOUTH, ///< -z
    NORTH, ///< +z
    EAST,  ///< +x
    WEST,  ///< -x
    TOP,   ///< +y
    BOTTOM ///< -y
};
inline constexpr CubelithPoint Outward[6] = {{0, 0, -1}, {0, 0, 1}, {1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
inline constexpr int AxisOf[6] = {2, 2, 0, 0, 1, 1};
inline constexpr bool IsLowSide[6] = {true, false, false, true, false, true};

/// Calls `call` for each of these sides, with the side as a template argument.
template <Side... Sides, class F>
void ForSides(F&& call)
{
    (call.template operator()<Sides>(), ...);
}

/// The corners of a face. u and v are the two axes that follow the face's own axis: y and z for x, z and x for y, x and
/// y for z.
enum Corners : uint8_t
{
    TopLeft = 1,     ///< low u, low v
    TopRight = 2,    ///< high u, low v
    BottomRight = 4, ///< high u, high v
    BottomLeft = 8   ///< low u, high v
};

/// Records which voxels of a block, and of the layer around it, are active. Each voxel is one bit, in rows along x. A
/// few operations on these words find the visible or shaded faces of a whole row.
class Occupancy
{
public:
    using Row = uint64_t;

    explicit Occupancy(const MeshBlock& block);

    /// Bit x + 1 is the voxel (x, y, z) of the block. Each coordinate may be up to one step outside the block.
    Row At(int y, int z) const { return _rows[static_cast<size_t>((z + 1) * _stride + y + 1)]; }
    /// Mask of the bits that belong to the block itself.
    Row Inside() const { return _inside; }
    /// The active voxels of a row whose neighbour on side S is not active.
    template <Side S>
    Row Visible(int y, int z) const
    {
        return At(y, z) & ~neighbours<Outward[S].X, Outward[S].Y, Outward[S].Z>(y, z) & _inside;
    }

    /// For each face of a row and each of its corners, one bit: set if a voxel in front of the face touches that
    /// corner.
    struct Shade
    {
        Row TopLeft = 0, TopRight = 0, BottomRight = 0, BottomLeft = 0;
        Row Any() const { return TopLeft | TopRight | BottomRight | BottomLeft; }
        uint8_t At(int bit) const
        {
            return static_cast<uint8_t>((TopLeft >> bit & 1) | (TopRight >> bit & 1) << 1 |
                                        (BottomRight >> bit & 1) << 2 | (BottomLeft >> bit & 1) << 3);
        }
    };
    template <Side S>
    Shade ShadeOf(int y, int z) const
    {
        const Row lowU = front<S, -1, 0>(y, z), highU = front<S, 1, 0>(y, z), lowV = front<S, 0, -1>(y, z),
                  highV = front<S, 0, 1>(y, z);
        return {lowU | front<S, -1, -1>(y, z) | lowV, highU | front<S, 1, -1>(y, z) | lowV,
                highU | front<S, 1, 1>(y, z) | highV, lowU | front<S, -1, 1>(y, z) | highV};
    }

private:
    /// The neighbours of a row in direction (X, Y, Z), shifted onto the row's own bits.
    template <int X, int Y, int Z>
    Row neighbours(int y, int z) const
    {
        const Row row = At(y + Y, z + Z);
        return X > 0 ? row >> 1 : X < 0 ? row << 1 : row;
    }
    /// The voxels in front of side S, offset by U and V steps along u and v.
    template <Side S, int U, int V>
    Row front(int y, int z) const
    {
        constexpr int u = (AxisOf[S] + 1) % 3, v = (AxisOf[S] + 2) % 3;
        return neighbours<Outward[S].X + U*(u == 0) + V*(v == 0), Outward[S].Y + U*(u == 1) + V*(v == 1),
                          Outward[S].Z + U*(u == 2) + V*(v == 2)>(y, z);
    }

    int _stride;
    Row _inside;
    std::unique_ptr<Row[]> _rows;
};

/// Writes rectangles into the lists of a mesh.
class QuadWriter
{
public:
    QuadWriter(const MeshBlock& block, const MeshLists& lists);
    /// Copies what was written into the lists.
    ~QuadWriter();
    QuadWriter(const QuadWriter&) = delete;

    /// Writes a rectangle on side S. `corner` is its lowest voxel; width and height are in voxels along u and v.
    template <Side S>
    void Quad(const CubelithPoint& corner, int width, int height, Colour32 colour, uint8_t shade);

private:
    void makeRoom();
    void place();
    Colour32 shaded(Colour32 colour);

    const MeshLists& _lists;
    const float _voxelSize, _overlap, _light;
    size_t _count = 0, _room = 0;
    // Where the next rectangle is written.
    Vector3* _position = nullptr;
    Colour32* _colour = nullptr;
    uint32_t* _triangle = nullptr;
    Colour32 _lastColour, _lastShaded;
};

/// How a rectangle is split into triangles. The diagonal is chosen so that the shade changes evenly, and the triangles
/// are clockwise when seen from the front.
struct Cut
{
    uint32_t Vertices[6];
};
extern const std::array<std::array<Cut, 16>, 2> Cuts; // index: [is low side][shaded corners]

template <Side S>
inline void QuadWriter::Quad(const CubelithPoint& corner, int width, int height, Colour32 colour, uint8_t shade)
{
    if (_count == _room)
        makeRoom();

    constexpr int axis = AxisOf[S];
    const float plane = static_cast<float>((axis == 0   ? corner.X
                                            : axis == 1 ? corner.Y
                                                        : corner.Z) +
                                           !IsLowSide[S]) *
                        _voxelSize;
    const int u = axis == 0   ? corner.Y
                  : axis == 1 ? corner.Z
                              : corner.X,
              v = axis == 0   ? corner.Z
                  : axis == 1 ? corner.X
                              : corner.Y;
    const float lowU = static_cast<float>(u) * _voxelSize - _overlap,
                highU = static_cast<float>(u + width) * _voxelSize + _overlap;
    const float lowV = static_cast<float>(v) * _voxelSize - _overlap,
                highV = static_cast<float>(v + height) * _voxelSize + _overlap;
    auto vertex = [&](float alongU, float alongV)
    {
        return axis == 0   ? Vector3(plane, alongU, alongV)
               : axis == 1 ? Vector3(alongV, plane, alongU)
                           : Vector3(alongU, alongV, plane);
    };
    _position[0] = vertex(lowU, lowV);
    _position[1] = vertex(lowU, highV);
    _position[2] = vertex(highU, lowV);
    _position[3] = vertex(highU, highV);
    _position += 4;

    const Colour32 dark = shade ? shaded(colour) : colour;
    _colour[0] = shade & TopLeft ? dark : colour;
    _colour[1] = shade & BottomLeft ? dark : colour;
    _colour[2] = shade & TopRight ? dark : colour;
    _colour[3] = shade & BottomRight ? dark : colour;
    _colour += 4;

    const Cut& cut = Cuts[IsLowSide[S]][shade];
    for (int i = 0; i < 6; ++i)
        _triangle[i] = static_cast<uint32_t>(_count * 4) + cut.Vertices[i];
    _triangle += 6;
    ++_count;
}

} // namespace tarnwick
