#include "voxel/meshing/Faces.h"
#include <array>

namespace tarnwick
{

Occupancy::Occupancy(const MeshBlock& block)
    : _stride(block.Size.Y + 2), _inside(((Row(1) << block.Size.X) - 1) << 1),
      _rows(new Row[static_cast<size_t>(_stride * (block.Size.Z + 2))])
{
    const VoxelGrid& frame = block.Frame;
    const CubelithPoint offset = block.Offset, size = block.Size;
    const int first = std::max(offset.X - 1, 0), last = std::min(offset.X + size.X, frame.Size.X - 1);
    Row* row = _rows.get();
    for (int z = offset.Z - 1; z <= offset.Z + size.Z; ++z)
        for (int y = offset.Y - 1; y <= offset.Y + size.Y; ++y)
        {
            Row bits = 0;
            if (frame.Contains(0, y, z))
            {
                const Voxel* voxels = &frame.At(0, y, z);
                for (int x = last; x >= first; --x)
                    bits += bits + voxels[x].Active();
                bits <<= first - offset.X + 1;
            }
            *row++ = bits;
        }
}

QuadWriter::QuadWriter(const MeshBlock& block, const MeshLists& lists)
    : _lists(lists), _voxelSize(block.VoxelSize), _overlap(std::max(block.OverlapAmount, 0.0f)),
      _light(1 - block.SelfShadeIntensity)
{
    resize(std::min({lists.Positions.capacity() / 4, lists.Colours.capacity() / 4, lists.Uvs.capacity() / 4,
                     lists.Triangles.capacity() / 6}));
}

QuadWriter::~QuadWriter() { resize(_count); }

void QuadWriter::resize(size_t quads)
{
    _room = quads;
    _lists.Positions.resize(quads * 4);
    _lists.Colours.resize(quads * 4);
    _lists.Uvs.resize(quads * 4);
    _lists.Triangles.resize(quads * 6);
    _position = _lists.Positions.data() + _count * 4;
    _colour = _lists.Colours.data() + _count * 4;
    _uv = _lists.Uvs.data() + _count * 4;
    _triangle = _lists.Triangles.data() + _count * 6;
}

Colour32 QuadWriter::shaded(Colour32 colour)
{
    if (colour != _lastColour)
    {
        auto part = [&](uint8_t byte)
        { return static_cast<uint8_t>(std::lrint(Clamp01(byte / 255.0f * _light) * 255)); };
        _lastColour = colour;
        _lastShaded = {part(colour.R), part(colour.G), part(colour.B), colour.A};
    }
    return _lastShaded;
}

namespace
{
constexpr Cut cutOf(bool low, int shade)
{
    const int own = (shade & LowLow ? 1 : 0) + (shade & HighHigh ? 1 : 0),
              others = (shade & LowHigh ? 1 : 0) + (shade & HighLow ? 1 : 0);
    const bool across = others > own ? own + others > 2 : own + others == 1;
    if (across)
        return low ? Cut{{2, 0, 1, 1, 3, 2}} : Cut{{2, 3, 1, 1, 0, 2}};
    return low ? Cut{{3, 2, 0, 0, 1, 3}} : Cut{{3, 1, 0, 0, 2, 3}};
}
constexpr std::array<Cut, 16> cutsOf(bool low)
{
    std::array<Cut, 16> all{};
    for (int shade = 0; shade < 16; ++shade)
        all[static_cast<size_t>(shade)] = cutOf(low, shade);
    return all;
}
} // namespace

const std::array<std::array<Cut, 16>, 2> Cuts = {cutsOf(false), cutsOf(true)};

} // namespace tarnwick
