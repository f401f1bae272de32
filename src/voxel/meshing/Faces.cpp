/*
 * Turns a block into rows of bits, and collects the rectangles that mesh generators write.
 * Occupancy copies the block and the layer around it once, so that faces can be found without
 * going back to the voxels. QuadWriter writes into buffers that belong to the thread and copies
 * them to the mesh lists in its destructor, so the lists are filled only then, and a thread can
 * have just one writer at a time.
 */
#include "voxel/meshing/Faces.h"
#include <array>

namespace tarnwick
{

// A row needs Size.X + 2 bits, so a block can be at most 62 voxels wide. For a width of 4, _inside
// is 30, which is bits 1 to 4.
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
            // Rows outside the frame stay zero, so faces on the frame's border count as visible.
            Row bits = 0;
            if (frame.Contains(0, y, z))
            {
                const Voxel* voxels = &frame.At(0, y, z);
                // Going down from the last voxel, each doubling moves earlier bits up, so the
                // voxel at `first` ends in bit 0.
                for (int x = last; x >= first; --x)
                    bits += bits + voxels[x].Active();
                // At offset 0 there is no voxel before the block, so the shift is 1 and bit 0
                // stays empty. At offset 16, `first` is 15 and the shift is 0.
                bits <<= first - offset.X + 1;
            }
            *row++ = bits;
        }
}

namespace
{
/// Buffers that rectangles are written to, since their number is not known in advance. They are never freed, because a
/// robot that falls apart creates hundreds of small meshes.
struct Bench
{
    std::unique_ptr<Vector3[]> Positions;
    std::unique_ptr<Colour32[]> Colours;
    std::unique_ptr<uint32_t[]> Triangles;
    size_t Room = 0;
};
thread_local Bench bench;

template <class T>
void grow(std::unique_ptr<T[]>& list, size_t used, size_t size)
{
    std::unique_ptr<T[]> larger(new T[size]);
    std::copy_n(list.get(), used, larger.get());
    list = std::move(larger);
}
} // namespace

QuadWriter::QuadWriter(const MeshBlock& block, const MeshLists& lists)
    : _lists(lists), _voxelSize(block.VoxelSize), _overlap(std::max(block.OverlapAmount, 0.0f)),
      _light(1 - block.SelfShadeIntensity)
{
    // Takes over the room that earlier writers on this thread have made, and starts again at the
    // front.
    _room = bench.Room;
    place();
}

QuadWriter::~QuadWriter()
{
    _lists.Positions.assign(bench.Positions.get(), bench.Positions.get() + _count * 4);
    _lists.Colours.assign(bench.Colours.get(), bench.Colours.get() + _count * 4);
    _lists.Triangles.assign(bench.Triangles.get(), bench.Triangles.get() + _count * 6);
    // Each rectangle gets the full 0 to 1 square, whatever its size. The corners follow the vertex
    // order of Quad, whose second vertex is at low u and high v.
    if (_lists.Uvs)
    {
        constexpr Vector2 corners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
        _lists.Uvs->clear();
        for (size_t i = 0; i < _count; ++i)
            _lists.Uvs->insert(_lists.Uvs->end(), std::begin(corners), std::end(corners));
    }
}

void QuadWriter::makeRoom()
{
    // Doubling keeps copying rare. The first call makes room for 256 rectangles: 1024 vertices and
    // 1536 indices.
    _room = std::max<size_t>(_room * 2, 256);
    grow(bench.Positions, _count * 4, _room * 4);
    grow(bench.Colours, _count * 4, _room * 4);
    grow(bench.Triangles, _count * 6, _room * 6);
    bench.Room = _room;
    // The old buffers are gone, so the write pointers must be set again.
    place();
}

void QuadWriter::place()
{
    _position = bench.Positions.get() + _count * 4;
    _colour = bench.Colours.get() + _count * 4;
    _triangle = bench.Triangles.get() + _count * 6;
}

Colour32 QuadWriter::shaded(Colour32 colour)
{
    // Neighbouring faces often share a colour, so the last result is kept. With a light of 0.75, a
    // byte of 200 becomes 150; alpha is unchanged.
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
    const int own = (shade & TopLeft ? 1 : 0) + (shade & BottomRight ? 1 : 0),
              others = (shade & BottomLeft ? 1 : 0) + (shade & TopRight ? 1 : 0);
    // True if the diagonal joins vertices 1 and 2 instead of 0 and 3. If one corner differs from
    // the other three, the diagonal cuts it off: for TopLeft alone, own is 1 and others 0, so
    // vertex 0 gets a triangle of its own and the other triangle has one even colour.
    const bool across = others > own ? own + others > 2 : own + others == 1;
    if (across)
        return low ? Cut{{2, 0, 1, 1, 3, 2}} : Cut{{2, 3, 1, 1, 0, 2}};
    // Low sides face the other way along their axis, so their triangles run in the opposite order.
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

// The cuts for high sides come first, because Quad uses IsLowSide as the index and false is 0.
const std::array<std::array<Cut, 16>, 2> Cuts = {cutsOf(false), cutsOf(true)};

} // namespace tarnwick
