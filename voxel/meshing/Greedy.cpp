#include "voxel/meshing/Faces.h"
#include <bit>

namespace tarnwick
{

namespace
{
/// A face's colour and, above it, its shade. Only what looks the same is joined.
using Look = uint64_t;
Look lookOf(Colour32 colour, uint8_t shade) { return std::bit_cast<uint32_t>(colour) | Look(shade) << 32; }
Colour32 colourOf(Look look) { return std::bit_cast<Colour32>(static_cast<uint32_t>(look)); }

/// The visible faces of one side of a block, sorted into the planes they lie in: rows along u, one bit a face, and each
/// face's look.
class Planes
{
public:
    explicit Planes(const CubelithPoint& size)
    {
        const int longest = std::max({size.X, size.Y, size.Z});
        _rows.reset(new uint64_t[static_cast<size_t>(longest * longest)]());
        _looks.reset(new Look[static_cast<size_t>(size.X * size.Y * size.Z)]);
    }

    template <Side S>
    void Collect(const MeshBlock& block, const Occupancy& occupancy);
    /// Writes the rectangles of all planes and leaves no face behind.
    template <Side S>
    void Join(QuadWriter& writer);

private:
    int _depth = 0, _width = 0, _height = 0; // planes, then cells along u and v
    std::unique_ptr<uint64_t[]> _rows;
    std::unique_ptr<Look[]> _looks;
};

template <Side S>
void Planes::Collect(const MeshBlock& block, const Occupancy& occupancy)
{
    constexpr int axis = AxisOf[S], u = (axis + 1) % 3, v = (axis + 2) % 3;
    _depth = block.Size[axis], _width = block.Size[u], _height = block.Size[v];
    for (int z = 0; z < block.Size.Z; ++z)
        for (int y = 0; y < block.Size.Y; ++y)
        {
            Occupancy::Row visible = occupancy.Visible<S>(y, z);
            if (!visible)
                continue;
            const Occupancy::Shade shade =
                block.SelfShadeIntensity > 0 ? occupancy.ShadeOf<S>(y, z) : Occupancy::Shade();
            const bool isShaded = shade.Any() & visible;
            const Voxel* row = &block.Frame.At(block.Offset.X, y + block.Offset.Y, z + block.Offset.Z);
            for (; visible; visible &= visible - 1)
            {
                const int bit = std::countr_zero(visible);
                const CubelithPoint at(bit - 1, y, z);
                const int line = at[axis] * _height + at[v];
                _rows[static_cast<size_t>(line)] |= uint64_t(1) << at[u];
                _looks[static_cast<size_t>(line * _width + at[u])] =
                    lookOf(row[at.X].Color, isShaded ? shade.At(bit) : 0);
            }
        }
}

template <Side S>
void Planes::Join(QuadWriter& writer)
{
    constexpr int axis = AxisOf[S];
    for (int plane = 0; plane < _depth; ++plane)
        for (int y = 0; y < _height; ++y)
        {
            uint64_t* row = &_rows[static_cast<size_t>(plane * _height + y)];
            const Look* looks = &_looks[static_cast<size_t>((plane * _height + y) * _width)];
            while (*row)
            {
                const int x = std::countr_zero(*row);
                const Look look = looks[x];
                int width = 1, height = 1;
                while (*row >> (x + width) & 1 && looks[x + width] == look)
                    ++width;
                const uint64_t bits = ((uint64_t(1) << width) - 1) << x;
                *row &= ~bits;
                auto continues = [&]
                {
                    if (y + height == _height || (row[height] & bits) != bits)
                        return false;
                    const Look* next = looks + height * _width + x;
                    for (int i = 0; i < width; ++i)
                        if (next[i] != look)
                            return false;
                    return true;
                };
                for (; continues(); ++height)
                    row[height] &= ~bits;
                const CubelithPoint corner = axis == 0   ? CubelithPoint(plane, x, y)
                                             : axis == 1 ? CubelithPoint(y, plane, x)
                                                         : CubelithPoint(x, y, plane);
                writer.Quad<S>(corner, width, height, colourOf(look), static_cast<uint8_t>(look >> 32));
            }
        }
}
} // namespace

void MeshGenerator::GenerateGreedy(const MeshBlock& block, const MeshLists& into)
{
    const Occupancy occupancy(block);
    QuadWriter writer(block, into);
    Planes planes(block.Size);
    ForSides<WEST, BOTTOM, SOUTH, EAST, TOP, NORTH>(
        [&]<Side S>()
        {
            planes.Collect<S>(block, occupancy);
            planes.Join<S>(writer);
        });
}

} // namespace tarnwick
