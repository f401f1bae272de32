#include "voxel/meshing/Faces.h"
#include <bit>

namespace tarnwick
{

namespace
{
/// A face's colour in the low 32 bits, and its shade above. Only faces with the same look are merged.
using Look = uint64_t;
Look lookOf(Colour32 colour, uint8_t shade) { return std::bit_cast<uint32_t>(colour) | Look(shade) << 32; }
Colour32 colourOf(Look look) { return std::bit_cast<Colour32>(static_cast<uint32_t>(look)); }

/// The visible faces of one side of a block, sorted by plane.
class Planes
{
public:
    explicit Planes(const CubelithPoint& size)
    {
        const int longest = std::max({size.X, size.Y, size.Z});
        _lines.reset(new Line[static_cast<size_t>(longest * longest)]);
        _looks.reset(new Look[static_cast<size_t>(size.X * size.Y * size.Z)]);
    }

    template <Side S>
    void Collect(const MeshBlock& block, const Occupancy& occupancy);
    /// Writes the rectangles of all planes, and removes their faces.
    template <Side S>
    void Join(QuadWriter& writer);

private:
    /// The faces of a plane with the same v, one bit each. Most lines look the same from end to end, so the bits alone
    /// are enough to merge them.
    struct Line
    {
        uint64_t Faces = 0;
        Look First = 0;
        Look Differences = 0;

        void Add(int at, Look look)
        {
            if (!Faces)
                First = look, Differences = 0;
            Differences |= First ^ look;
            Faces |= uint64_t(1) << at;
        }
    };
    /// True if all these faces exist and have this look.
    static bool areAll(const Line& line, uint64_t faces, const Look* looks, Look look)
    {
        if ((line.Faces & faces) != faces)
            return false;
        if (!line.Differences)
            return line.First == look;
        for (; faces; faces &= faces - 1)
            if (looks[std::countr_zero(faces)] != look)
                return false;
        return true;
    }

    int _width = 0, _height = 0; // size of a plane in faces, along u and v
    uint64_t _planes = 0;        // the planes that have faces, one bit each
    std::unique_ptr<Line[]> _lines;
    std::unique_ptr<Look[]> _looks;
};

template <Side S>
void Planes::Collect(const MeshBlock& block, const Occupancy& occupancy)
{
    constexpr int axis = AxisOf[S], u = (axis + 1) % 3, v = (axis + 2) % 3;
    _width = block.Size[u], _height = block.Size[v];
    // How far apart neighbours along x are in these arrays.
    const int lineStep = axis == 0 ? _height : v == 0 ? 1 : 0, faceStep = u == 0 ? 1 : 0;
    const int lookStep = lineStep * _width + faceStep;
    for (int z = 0; z < block.Size.Z; ++z)
        for (int y = 0; y < block.Size.Y; ++y)
        {
            Occupancy::Row visible = occupancy.Visible<S>(y, z) >> 1;
            if (!visible)
                continue;
            const CubelithPoint first(0, y, z);
            _planes |= axis == 0 ? visible : uint64_t(1) << first[axis];
            Line* lines = &_lines[static_cast<size_t>(first[axis] * _height + first[v])];
            Look* looks = &_looks[static_cast<size_t>((first[axis] * _height + first[v]) * _width + first[u])];
            const Voxel* voxels = &block.Frame.At(block.Offset.X, y + block.Offset.Y, z + block.Offset.Z);
            const Occupancy::Shade shade =
                block.SelfShadeIntensity > 0 ? occupancy.ShadeOf<S>(y, z) : Occupancy::Shade();
            const Occupancy::Row shaded = shade.Any() >> 1;
            for (; visible; visible &= visible - 1)
            {
                const int x = std::countr_zero(visible);
                const Look look = lookOf(voxels[x].Color, shaded >> x & 1 ? shade.At(x + 1) : 0);
                looks[x * lookStep] = look;
                lines[x * lineStep].Add(first[u] + x * faceStep, look);
            }
        }
}

template <Side S>
void Planes::Join(QuadWriter& writer)
{
    constexpr int axis = AxisOf[S];
    for (; _planes; _planes &= _planes - 1)
        for (int plane = std::countr_zero(_planes), y = 0; y < _height; ++y)
        {
            Line* line = &_lines[static_cast<size_t>(plane * _height + y)];
            const Look* looks = &_looks[static_cast<size_t>((plane * _height + y) * _width)];
            while (line->Faces)
            {
                const int x = std::countr_zero(line->Faces);
                const Look look = looks[x];
                int width = std::countr_one(line->Faces >> x), height = 1;
                if (line->Differences)
                    for (int i = 1; i < width; ++i)
                        if (looks[x + i] != look)
                            width = i;
                const uint64_t faces = ((uint64_t(1) << width) - 1) << x;
                line->Faces &= ~faces;
                for (; y + height < _height && areAll(line[height], faces, looks + height * _width, look); ++height)
                    line[height].Faces &= ~faces;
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
