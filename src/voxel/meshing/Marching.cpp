/*
 * Builds a smoothed triangle surface around a block's active voxels with marching cubes, and picks
 * between this and two other ways of meshing. Occupancy packs the voxels into rows of bits; each
 * cube of eight samples reads its corners from four such rows, turns them into an 8-bit number and
 * looks up its triangles with it. Vertices sit on samples rather than between them, and a cube has
 * one colour. The functions share no state: all output goes to the caller's lists.
 */
#include "voxel/meshing/Faces.h"

namespace tarnwick
{

namespace
{
/// Corners of a cube, in the order used by the published marching cubes tables.
constexpr CubelithPoint cornerAt[8] = {{0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {0, 0, 0},
                                       {0, 1, 1}, {1, 1, 1}, {1, 1, 0}, {0, 1, 0}};
// The two corners that each edge joins, as indices into cornerAt. The digits in trianglesOf are
// indices into this array, so all three tables must keep the same numbering.
constexpr uint8_t edgeEnds[12][2] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {4, 5}, {5, 6},
                                     {6, 7}, {7, 4}, {0, 4}, {1, 5}, {2, 6}, {3, 7}};
// clang-format off
/// The triangles for each combination of solid corners, with three edges each, as hexadecimal digits.
constexpr const char* trianglesOf[256] = {
    "", "083", "019", "183981", "12a", "08312a", "92a029", "2832a8a98", "3b2", "0b28b0", "19023b", "1b219b98b", "3a1ba3", "0a108a8ba",
    "3903b9ba9", "98aa8b", "478", "430734", "019847", "419471731", "12a847", "34730412a", "92a902847", "2a9297273794", "8473b2",
    "b47b24204", "90184723b", "47b94b9b2921", "3a13ba784", "1ba14b1047b4", "47890b9bab03", "47b4b99ba", "954", "954083", "054150",
    "854835315", "12a954", "30812a495", "52a542402", "2a5325354348", "95423b", "0b208b495", "05401523b", "21525828b485", "a3ba13954",
    "4950818a18ba", "54050b5bab03", "54858aa8b", "978579", "930953573", "078017157", "153357", "978957a12", "a12950530573", "802825857a52",
    "2a5253357", "7957893b2", "95797292027b", "23b018178157", "b21b17715", "958857a13a3b", "5705097b010aba0", "ba0b03a50807570", "ba57b5",
    "a65", "0835a6", "9015a6", "1831985a6", "165261", "165126308", "965906026", "598582526328", "23ba65", "b08b20a65", "01923b5a6",
    "5a61929b298b", "63b653513", "08b0b50515b6", "3b6036065059", "65969bb98", "5a6478", "43047365a", "1905a6847", "a65197173794",
    "612651478", "125526304347", "847905065026", "739794329596269", "3b2784a65", "5a647242027b", "01947823b5a6", "9219b294b7b45a6",
    "8473b53515b6", "51b5b610b7b404b", "059065036b63847", "65969b4797b9", "a4964a", "4a649a083", "a01a60640", "83181686461a", "149124264",
    "308129249264", "024426", "832824426", "a49a64b23", "08228b49a4a6", "3b201606461a", "64161a48121b8b1", "964936913b63",
    "8b1810b61914641", "3b6360064", "648b68", "7a678a89a", "0730a709a67a", "a671a7178180", "a67a71173", "126168189867", "269291679093739",
    "780706602", "732672", "23ba68a89867", "20727b09767a9a7", "1801781a767a23b", "b21b17a61671", "896867916b63136", "091b67",
    "7807063b0b60", "7b6", "76b", "308b76", "019b76", "819831b76", "a126b7", "12a3086b7", "2902a96b7", "6b72a3a83a98", "723627",
    "708760620", "276237019", "162186198876", "a76a17137", "a7617a187108", "03707a0a96a7", "76a7a88a9", "684b86", "36b306046", "86b846901",
    "946963931b36", "6846b82a1", "12a30b06b046", "4b846b0292a9", "a93a32943b36463", "823842462", "042462", "190234246438", "194142246",
    "8138618466a1", "a10a06604", "4634386a3039a93", "a946a4", "49576b", "083495b76", "50154076b", "b76834354315", "954a1276b",
    "6b712a083495", "76b54a42a402", "348354325a52b76", "723762549", "954086062687", "362376150540", "628687218485158", "954a16176137",
    "16a176107870954", "40a4a503a6a737a", "76a7a854a48a", "6956b9b89", "36b063056095", "0b805b01556b", "6b3635531", "12a95b9b8b56",
    "0b306b09656912a", "b85b56805a52025", "6b36352a3a53", "589528562382", "956960062", "158180568382628", "156216", "13616a386569896",
    "a10a06950560", "03856a", "a56", "b5a75b", "b5ab75830", "5b75ab190", "a75ab7981831", "b12b71751", "08312717572b", "9759279022b7",
    "75272b592328982", "25a235375", "820852875a25", "9015a35373a2", "982921872a25752", "135375", "087071175", "903935537", "987597",
    "5845a8ab8", "5045b05abb30", "01984a8aba45", "ab4a45b34941314", "2512852b8458", "04b0b345b2b151b", "0250592b5458b85", "9452b3",
    "25a352345384", "5a2524420", "3a235a385458019", "5a2524192942", "845853351", "045105", "845853905035", "945", "4b749b9ab",
    "0834979b79ab", "1ab1b414074b", "3143481a474bab4", "4b79b492b912", "9749b791b2b1083", "b74b42240", "b74b42834324", "29a279237749",
    "9a7974a27870207", "37a3a274a1a040a", "1a2874", "491417713", "491417081871", "403743", "487", "9a8ab8", "30939bb9a", "01a0a88ab",
    "31ab3a", "12b1b99b8", "30939b1292b9", "02b80b", "32b", "23828aa89", "9a2092", "23828a0181a8", "1a2", "138918", "091", "038", ""
};
// clang-format on

/// Returns the colour of the first active voxel among this one and its neighbours towards higher coordinates.
Colour32 colourNear(const VoxelGrid& frame, int x, int y, int z)
{
    // Nearest first: the voxel itself, then those that differ along one, two and three axes.
    constexpr CubelithPoint order[8] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1},
                                        {1, 1, 0}, {1, 0, 1}, {0, 1, 1}, {1, 1, 1}};
    for (const CubelithPoint& way : order)
        if (frame.IsVoxelAt(x + way.X, y + way.Y, z + way.Z))
            return frame.At(x + way.X, y + way.Y, z + way.Z).Color;
    // Reached only if none of the eight is active. GenerateMarching asks just for cubes with a
    // solid corner, whose voxel is one of the eight.
    return {255, 0, 0, 255};
}
} // namespace

// Samples are half a voxel apart, two in each voxel. Along an axis, a cube of eight samples therefore reaches into the
// next voxel if its first sample there is odd. Samples beyond the block are taken from the next block, so that the
// surfaces of both meet.
void MeshGenerator::GenerateMarching(const MeshBlock& block, const MeshLists& into)
{
    into.Positions.clear(), into.Colours.clear(), into.Triangles.clear();
    const Occupancy occupancy(block);
    const CubelithPoint& offset = block.Offset;
    // The first layer of a frame is never solid.
    const Occupancy::Row firstLayer = offset.X <= 1 ? Occupancy::Row(1) << (1 - offset.X) : 0;
    // The mask empties the frame's first layer along x, the comparisons do so along y and z. Cubes
    // begin at sample 0, so none straddles the frame's lower border, and a solid voxel there would
    // leave the surface open. With an offset of 0 the mask is bit 1, the block's own first voxel;
    // with 1 it is bit 0, the neighbour before it.
    auto solidRow = [&](int y, int z)
    { return y + offset.Y > 0 && z + offset.Z > 0 ? occupancy.At(y, z) & ~firstLayer : 0; };
    const float step = block.VoxelSize * 0.5f;
    for (int sz = 0; sz < 2 * block.Size.Z; ++sz)
        for (int sy = 0; sy < 2 * block.Size.Y; ++sy)
        {
            // Bits set in at least one of the four rows, and bits set in all four. The second
            // starts as the complement of the first, so their order matters.
            Occupancy::Row rows[2][2], any = 0, all = ~any;
            for (int z = 0; z < 2; ++z)
                for (int y = 0; y < 2; ++y)
                {
                    // Halving turns samples into voxels: samples 2 and 3 are both in voxel 1, but
                    // 3 and 4 are in voxels 1 and 2.
                    rows[z][y] = solidRow((sy + y) / 2, (sz + z) / 2);
                    any |= rows[z][y], all &= rows[z][y];
                }
            for (int sx = 0; sx < 2 * block.Size.X; ++sx)
            {
                // Bit 0 is the neighbour before the block, so voxel x has bit x + 1. For sx = 3
                // these are bits 2 and 3. In a block 62 wide the last cube reads bit 63, the end
                // of the word.
                const int bits[2] = {sx / 2 + 1, (sx + 1) / 2 + 1};
                if (!((any >> bits[0] | any >> bits[1]) & 1) || (all >> bits[0] & all >> bits[1] & 1))
                    continue; // all empty or all solid
                int solidCorners = 0;
                for (int i = 0; i < 8; ++i)
                    solidCorners |= static_cast<int>(rows[cornerAt[i].Z][cornerAt[i].Y] >> bits[cornerAt[i].X] & 1)
                                    << i;
                const Colour32 colour =
                    colourNear(block.Frame, sx / 2 + offset.X, sy / 2 + offset.Y, sz / 2 + offset.Z);
                // The end of the string is looked for only after three digits, so the length of an
                // entry must be a multiple of three.
                for (const char* edge = trianglesOf[solidCorners]; *edge; edge += 3)
                {
                    const uint32_t first = static_cast<uint32_t>(into.Positions.size());
                    for (int i = 0; i < 3; ++i)
                    {
                        const uint8_t* ends = edgeEnds[edge[i] <= '9' ? edge[i] - '0' : edge[i] - 'a' + 10];
                        // A listed edge has one solid end, and the vertex goes to the other. Digit
                        // b is edge 11, between corners 3 and 7: if 3 is solid, 7 is used. A lone
                        // voxel at x = 3 has solid samples 6 and 7, so its surface reaches from
                        // sample 5 to 8, or from 2.5 to 4 voxel sizes.
                        const CubelithPoint& empty = cornerAt[solidCorners >> ends[0] & 1 ? ends[1] : ends[0]];
                        into.Positions.push_back((CubelithPoint(sx, sy, sz) + empty).ToVector3() * step);
                        into.Colours.push_back(colour);
                    }
                    // Taken backwards, which reverses the winding of the table; in its own order
                    // the triangles would face the other way.
                    into.Triangles.insert(into.Triangles.end(), {first + 2, first + 1, first});
                }
            }
        }
    // One value-initialised entry for each vertex, so that the list matches Positions in length.
    if (into.Uvs)
        into.Uvs->assign(into.Positions.size(), {});
}

// A number that is none of the three modes calls nothing, and the lists then keep their previous
// content.
void MeshGenerator::Generate(MeshingMode mode, const MeshBlock& block, const MeshLists& into)
{
    switch (mode)
    {
    case MeshingMode::Greedy:
        return GenerateGreedy(block, into);
    case MeshingMode::Culled:
        return GenerateCulled(block, into);
    case MeshingMode::Marching:
        return GenerateMarching(block, into);
    }
}

} // namespace tarnwick
