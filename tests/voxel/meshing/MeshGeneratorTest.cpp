/*
 * Checks the mesh generators and the hull points against slow but simple calculations on random
 * volumes, and against small shapes whose faces can be counted by hand. Frames are filled in
 * memory and meshed as a block, which may be only a section of the frame. For the greedy mesher,
 * the expected rectangles come from a face-by-face model, while the actual ones are recovered from
 * the vertices, and both lists must agree in order, too. Marching surfaces are tested for being
 * closed, hulls for reaching equally far. Random seeds are fixed, so a failure can be repeated.
 */
#include "engine/base/Random.h"
#include "voxel/meshing/HullPoints.h"
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace tarnwick
{

namespace
{
constexpr Colour32 red{200, 0, 0, 255}, blue{0, 0, 200, 255};

struct TestFrame
{
    explicit TestFrame(CubelithPoint size) : Size(size), Voxels(static_cast<size_t>(size.X * size.Y * size.Z)) {}
    CubelithPoint Size;
    std::vector<Voxel> Voxels;
    // Only a view of the voxels, so it must not outlive the frame or a change of the vector's
    // size.
    VoxelGrid Grid() const { return {Voxels.data(), Size}; }
    Voxel& At(int x, int y, int z) { return Voxels[static_cast<size_t>(Grid().Index(x, y, z))]; }
    // Both corners are inclusive, so a box with equal corners is a single voxel.
    void Fill(CubelithBox box, Colour32 colour, VoxelState state = VoxelState::Active)
    {
        for (int z = box.BottomLeftFront.Z; z <= box.TopRightBack.Z; ++z)
            for (int y = box.BottomLeftFront.Y; y <= box.TopRightBack.Y; ++y)
                for (int x = box.BottomLeftFront.X; x <= box.TopRightBack.X; ++x)
                    At(x, y, z) = {state, Voxel::UsualValue, colour};
    }
};

struct TestMesh
{
    std::vector<Vector3> Positions;
    std::vector<Colour32> Colours;
    std::vector<Vector2> Uvs;
    std::vector<uint32_t> Triangles;
    // Holds for meshes made of rectangles, with two triangles and thus six indices each, but not
    // for marching surfaces.
    size_t Quads() const { return Triangles.size() / 6; }
    // Not normalised: the length is twice the triangle's area, and the direction follows from the
    // order of its vertices.
    Vector3 Normal(size_t triangle) const
    {
        const uint32_t* at = &Triangles[triangle * 3];
        return Cross(Positions[at[1]] - Positions[at[0]], Positions[at[2]] - Positions[at[0]]);
    }
};

TestMesh meshOf(const TestFrame& frame, MeshingMode mode, float shade = 0, CubelithPoint offset = {},
                CubelithPoint size = {}, float overlap = 0)
{
    TestMesh mesh;
    // A size with X = 0 stands for the whole frame. The voxel edge is 1, so positions can be read
    // as voxel coordinates relative to the block.
    MeshBlock block{frame.Grid(), offset, size.X ? size : frame.Size, 1, overlap, shade};
    MeshGenerator::Generate(mode, block, {mesh.Positions, mesh.Colours, mesh.Triangles, &mesh.Uvs});
    EXPECT_EQ(mesh.Colours.size(), mesh.Positions.size());
    EXPECT_EQ(mesh.Uvs.size(), mesh.Positions.size());
    return mesh;
}

// A simple implementation of the rules of both meshers, face by face.
struct Face
{
    // -1 marks a place without a face, such as beyond the block or already used by a rectangle.
    int Side = -1;
    uint32_t Look = 0;
    int Shade = 0;
    bool Drawn = false;
    // Leaves out the side, because the faces compared belong to the same side.
    bool SameAs(const Face& o) const { return Look == o.Look && Shade == o.Shade && Drawn == o.Drawn; }
};
// Indexed by side. Sides 0 and 1 lie along z, 2 and 3 along x, 4 and 5 along y, and the code below
// derives the axis from this order.
constexpr CubelithPoint outward[6] = {{0, 0, -1}, {0, 0, 1}, {1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
// Looks at the whole grid, not just the block, so voxels next to the block still cover and shade
// its faces. An inactive voxel yields a face that is never drawn.
Face faceOf(const VoxelGrid& grid, CubelithPoint at, int side, bool shaded)
{
    const Voxel& voxel = grid.At(at.X, at.Y, at.Z);
    Colour32 c = voxel.Color;
    Face face{side, uint32_t(c.A) << 24 | uint32_t(c.R) << 16 | uint32_t(c.G) << 8 | c.B, 0, false};
    if (!voxel.Active())
        return face;
    // a and b are the axes that span the face, in cyclic order. For side 2 the axis is x, so a is
    // y and b is z.
    int axis = side < 2 ? 2 : side < 4 ? 0 : 1, a = (axis + 1) % 3, b = (axis + 2) % 3;
    auto front = [&](int alongA, int alongB)
    {
        CubelithPoint p = at + outward[side];
        p[a] += alongA, p[b] += alongB;
        return grid.IsVoxelAt(p.X, p.Y, p.Z);
    };
    // A corner is shaded if at least one of the three cells that meet there, in the layer in front
    // of the face, is filled.
    auto corner = [&](int sa, int sb) { return front(sa, 0) || front(sa, sb) || front(0, sb); };
    // One bit per corner: 1 for low a and b, 2 for high a, 4 for both high, 8 for high b. A
    // neighbour along positive a alone thus gives 2 + 4 = 6.
    if (shaded)
        face.Shade = corner(-1, -1) * 1 + corner(1, -1) * 2 + corner(1, 1) * 4 + corner(-1, 1) * 8;
    face.Drawn = !front(0, 0);
    return face;
}

// The default comparison covers all the fields, so two lists match only if position, size, colour
// and shading agree.
struct Rectangle
{
    int Side, Plane, U, V, Width, Height;
    uint32_t Look;
    int Shade;
    auto operator<=>(const Rectangle&) const = default;
};
// Sweeps a plane through the block along each axis, first for the faces that look backwards and
// then for those that look forwards. In each plane a mask of faces is built and cut greedily into
// rectangles, and their order is part of the expected result.
std::vector<Rectangle> joinedSlowly(const TestFrame& frame, CubelithPoint offset, CubelithPoint size, bool shaded)
{
    std::vector<Rectangle> all;
    for (bool back : {true, false})
        for (int d = 0; d < 3; ++d)
        {
            int u = (d + 1) % 3, v = (d + 2) % 3,
                side = d == 0   ? (back ? 3 : 2)
                       : d == 1 ? (back ? 5 : 4)
                       : back   ? 0
                                : 1;
            // Begins at -1 because a block with n layers has n + 1 planes. On the first plane
            // there is no voxel behind, and on the last none ahead.
            for (int plane = -1; plane < size[d]; ++plane)
            {
                std::vector<Face> mask(static_cast<size_t>(size[u] * size[v]));
                for (int j = 0, n = 0; j < size[v]; ++j)
                    for (int i = 0; i < size[u]; ++i, ++n)
                    {
                        CubelithPoint at = offset;
                        at[d] += plane, at[u] += i, at[v] += j;
                        CubelithPoint next = at;
                        ++next[d];
                        Face a = plane >= 0 ? faceOf(frame.Grid(), at, side, shaded) : Face();
                        Face b = plane < size[d] - 1 ? faceOf(frame.Grid(), next, side, shaded) : Face();
                        // Matching faces are left out. This loses nothing visible: a drawn face
                        // has an empty cell in front of it, whose own face is not drawn, so the
                        // two never match.
                        if (!(a.Side >= 0 && b.Side >= 0 && a.SameAs(b)))
                            mask[static_cast<size_t>(n)] = back ? b : a;
                    }
                for (int j = 0; j < size[v]; ++j)
                    for (int i = 0; i < size[u];)
                    {
                        auto cell = [&](int x, int y) -> Face& { return mask[static_cast<size_t>(x + y * size[u])]; };
                        Face face = cell(i, j);
                        if (face.Side < 0)
                        {
                            ++i;
                            continue;
                        }
                        int w = 1, h = 1;
                        // Grows in width first and then in height, by whole rows only. The order
                        // matters, since an L shape would be cut differently the other way round.
                        while (i + w < size[u] && cell(i + w, j).Side >= 0 && cell(i + w, j).SameAs(face))
                            ++w;
                        for (; j + h < size[v]; ++h)
                        {
                            bool same = true;
                            for (int k = 0; k < w; ++k)
                                same &= cell(i + k, j + h).SameAs(face);
                            // No test of the side is needed for rows: an empty place is not drawn,
                            // so it cannot match a drawn face.
                            if (!same)
                                break;
                        }
                        // Covered faces are joined like the others but give no rectangle. The
                        // plane number is shifted by one to become the coordinate of the plane.
                        if (face.Drawn)
                            all.push_back({side, plane + 1, i, j, w, h, face.Look, face.Shade});
                        // Clears the used faces so that later rows do not find them again.
                        for (int y = 0; y < h; ++y)
                            for (int x = 0; x < w; ++x)
                                cell(i + x, j + y) = Face();
                        i += w;
                    }
            }
        }
    return all;
}

/// Reconstructs rectangles from vertices: their position, size and direction.
std::vector<Rectangle> rectanglesIn(const TestMesh& mesh, float shade)
{
    std::vector<Rectangle> all;
    for (size_t quad = 0; quad < mesh.Quads(); ++quad)
    {
        // Relies on four vertices per rectangle, stored one after another. The first is the low
        // corner and the fourth the one opposite, so their difference is the size.
        const Vector3* p = &mesh.Positions[quad * 4];
        const Colour32* c = &mesh.Colours[quad * 4];
        Vector3 normal = mesh.Normal(quad * 2).Unit();
        EXPECT_LT(Distance(normal, mesh.Normal(quad * 2 + 1).Unit()), 0.001f);
        int side = 0;
        // Finds the side whose direction equals the normal, and reports a failure if none of the
        // six does.
        while (Distance(outward[side].ToVector3(), normal) > 0.001f)
            if (++side == 6)
            {
                ADD_FAILURE() << "quad " << quad << " faces nowhere";
                return all;
            }
        int d = side < 2 ? 2 : side < 4 ? 0 : 1, u = (d + 1) % 3, v = (d + 2) % 3;
        // The brightest corner is taken as the colour without shading, and corners that differ
        // from it count as shaded. With all four shaded none differs, so the result is a darker
        // colour and no shading.
        Colour32 bright = c[0];
        for (int i = 1; i < 4; ++i)
            if (c[i].R + c[i].G + c[i].B > bright.R + bright.G + bright.B)
                bright = c[i];
        int dark = 0;
        // The bits of faceOf in vertex order: low, high v, high u, both high.
        const int flags[4] = {1, 8, 2, 4};
        for (int i = 0; i < 4; ++i)
            dark |= c[i] == bright ? 0 : flags[i];
        (void)shade;
        all.push_back({side, static_cast<int>(p[0][d]), static_cast<int>(p[0][u]), static_cast<int>(p[0][v]),
                       static_cast<int>(p[3][u] - p[0][u]), static_cast<int>(p[3][v] - p[0][v]),
                       uint32_t(bright.A) << 24 | uint32_t(bright.R) << 16 | uint32_t(bright.G) << 8 | bright.B, dark});
    }
    return all;
}
} // namespace

TEST(MeshGenerator, JoinsFacesAsTheRulesSayOnAnyVolume)
{
    Random chance(7);
    for (int round = 0; round < 40; ++round)
    {
        TestFrame frame({chance.Int(1, 12), chance.Int(1, 12), chance.Int(1, 12)});
        // Drawn anew for each round, so the volumes range from nearly empty to nearly full.
        const float density = chance.Value();
        for (Voxel& voxel : frame.Voxels)
            if (chance.Value() < density)
                voxel = {chance.Value() < 0.9f ? VoxelState::Active : VoxelState::Hidden, 128,
                         chance.Value() < 0.8f ? red : blue};
        // The offset has to stay below the frame's size, because a block with X = 0 would be taken
        // for the whole frame.
        CubelithPoint offset(chance.Int(0, frame.Size.X), chance.Int(0, frame.Size.Y), chance.Int(0, frame.Size.Z)),
            size = frame.Size - offset;
        for (float shade : {0.0f, 0.2f})
        {
            // A face that is shaded at all four corners looks the same as a darker one without shading, so the mesh
            // does not distinguish them.
            auto expected = joinedSlowly(frame, offset, size, shade > 0);
            for (Rectangle& r : expected)
                if (r.Shade == 15)
                    r.Shade = 0, r.Look = r.Look & 0xFF0000 ? 0xFFA00000 : 0xFF0000A0;
            EXPECT_EQ(rectanglesIn(meshOf(frame, MeshingMode::Greedy, shade, offset, size), shade), expected)
                << "round " << round;
        }
    }
}

TEST(MeshGenerator, DrawsEachVisibleFaceOnce)
{
    TestFrame frame({4, 3, 3});
    frame.Fill({1, 1, 1, 2, 1, 1}, red);
    // Two voxels have 12 faces, and the two between them are covered. Joined, the bar is a box
    // with 6 faces.
    EXPECT_EQ(meshOf(frame, MeshingMode::Culled).Quads(), 10u);
    EXPECT_EQ(meshOf(frame, MeshingMode::Greedy).Quads(), 6u);
    // Either half alone leaves the seam open. Hiding the neighbour exposes a face.
    EXPECT_EQ(meshOf(frame, MeshingMode::Culled, 0, {}, {2, 3, 3}).Quads(), 5u);
    // The block ends before this voxel, yet its state decides whether the last face of the block
    // is drawn.
    frame.At(2, 1, 1).State = VoxelState::Hidden;
    EXPECT_EQ(meshOf(frame, MeshingMode::Culled, 0, {}, {2, 3, 3}).Quads(), 6u);
    EXPECT_EQ(meshOf(frame, MeshingMode::Greedy, 0, {2, 0, 0}, {2, 3, 3}).Positions.size(), 0u);
    // The order of sides.
    std::vector<int> sides;
    for (const Rectangle& r : rectanglesIn(meshOf(frame, MeshingMode::Culled), 0))
        sides.push_back(r.Side);
    // The culled mesher goes through the sides of a voxel by number. The greedy one sweeps by
    // direction instead, which for a single voxel gives 3, 5, 0, 2, 4, 1.
    EXPECT_EQ(sides, (std::vector{0, 1, 2, 3, 4, 5}));
}

TEST(MeshGenerator, ShadesAndWidens)
{
    TestFrame frame({3, 2, 3});
    frame.Fill({1, 0, 1, 1, 0, 1}, {101, 7, 255, 128});
    TestMesh wide = meshOf(frame, MeshingMode::Greedy, 0, {}, {}, 0.01f);
    // The rectangle is widened by 0.01 at both ends, so its edge of 1 grows to 1.02.
    EXPECT_FLOAT_EQ(wide.Positions[3].Y - wide.Positions[0].Y, 1.02f);
    frame.Fill({0, 1, 1, 0, 1, 1}, red); // above and to the left of it
    TestMesh mesh = meshOf(frame, MeshingMode::Culled, 0.2f);
    // The edge below the second voxel is shaded on both faces that meet there. Alpha does not change.
    int dark = 0;
    // Shading by 0.2 turns 101, 7 and 255 into 80.8, 5.6 and 204, rounded to 81, 6 and 204. Two
    // corners of the top and two of the left face have this colour, which makes four.
    for (size_t i = 0; i < mesh.Positions.size(); ++i)
        if (mesh.Colours[i] == Colour32{81, 6, 204, 128})
        {
            ++dark;
            EXPECT_EQ(mesh.Positions[i].Y, 1);
        }
    EXPECT_EQ(dark, 4);
    // One corner is shaded, and the face's diagonal does not touch it.
    frame.Fill({0, 1, 1, 0, 1, 1}, red, VoxelState::Inactive);
    frame.Fill({0, 1, 0, 0, 1, 0}, red);
    mesh = meshOf(frame, MeshingMode::Culled, 0.2f);
    for (size_t triangle = 0; triangle < mesh.Triangles.size(); triangle += 6)
    {
        // The ends of the diagonal are used by both triangles, the other two corners by one. A
        // shaded corner used once keeps its darkness within a single triangle.
        std::map<uint32_t, int> uses;
        for (size_t i = 0; i < 6; ++i)
            ++uses[mesh.Triangles[triangle + i]];
        for (auto [vertex, count] : uses)
        {
            EXPECT_TRUE(mesh.Colours[vertex] != (Colour32{81, 6, 204, 128}) || count == 1);
        }
    }
}

TEST(MeshGenerator, MarchingSurfacesAreClosed)
{
    Random chance(3);
    TestFrame frame({9, 8, 7});
    // Not in the first layers, which never count, and not in the last ones, which have no neighbour to close them.
    for (int z = 1; z < 6; ++z)
        for (int y = 1; y < 7; ++y)
            for (int x = 1; x < 8; ++x)
                if (chance.Value() < 0.4f)
                    frame.At(x, y, z) = {VoxelState::Active, 128, red};
    // Both halves together form a closed surface: each edge is used once in each direction.
    std::map<std::array<int, 6>, int> edges;
    float volume = 0;
    for (CubelithPoint offset : {CubelithPoint(0, 0, 0), CubelithPoint(4, 0, 0)})
    {
        // The halves are 4 and 5 voxels wide and meet at x = 4. Their positions start at the
        // block, so the offset is added before edges are matched across the seam.
        TestMesh mesh = meshOf(frame, MeshingMode::Marching, 0, offset, {offset.X ? 5 : 4, 8, 7});
        for (size_t i = 0; i < mesh.Triangles.size(); i += 3)
        {
            Vector3 corners[3];
            for (size_t k = 0; k < 3; ++k)
                corners[k] = (mesh.Positions[mesh.Triangles[i + k]] + offset.ToVector3()) * 2;
            // Sums six times the signed volume of the pyramids between the origin and the
            // triangles. Only the sign matters: it is positive if the triangles face outwards.
            volume += Dot(corners[0], Cross(corners[1], corners[2]));
            for (size_t k = 0; k < 3; ++k)
            {
                CubelithPoint a(corners[k]), b(corners[(k + 1) % 3]);
                if (a == b)
                    continue; // vertices can coincide with samples, so some triangles have no area
                // An edge adds one in its own direction and takes one from the opposite direction.
                // If a neighbouring triangle runs along it the other way, both entries return to
                // 0, while a hole or a flipped triangle leaves a remainder.
                ++edges[{a.X, a.Y, a.Z, b.X, b.Y, b.Z}];
                --edges[{b.X, b.Y, b.Z, a.X, a.Y, a.Z}];
            }
        }
        EXPECT_TRUE(mesh.Colours.empty() || mesh.Colours[0] == red || mesh.Colours[0] == (Colour32{255, 0, 0, 255}));
    }
    EXPECT_GT(volume, 0);
    for (const auto& [edge, count] : edges)
        EXPECT_EQ(count, 0);
    frame = TestFrame({4, 4, 4});
    // Fills only the layer z = 0, which gives no surface at all.
    frame.Fill({0, 0, 0, 3, 3, 0}, red);
    EXPECT_TRUE(meshOf(frame, MeshingMode::Marching).Positions.empty());
}

// Two sets of points have the same convex hull if they reach equally far in every direction, so
// comparing that reach in random directions avoids comparing the points themselves.
TEST(MeshGenerator, HullPointsReachAsFarAsAllVoxels)
{
    Random chance(11);
    for (int round = 0; round < 20; ++round)
    {
        TestFrame frame({chance.Int(1, 17), chance.Int(1, 17), chance.Int(1, 17)});
        std::vector<Vector3> corners;
        for (int i = 0, count = chance.Int(1, 40); i < count; ++i)
        {
            const CubelithPoint at(chance.Int(0, frame.Size.X), chance.Int(0, frame.Size.Y),
                                   chance.Int(0, frame.Size.Z));
            frame.At(at.X, at.Y, at.Z) = {VoxelState::Active, 128, red};
            // The three bits of the number select the low or high end on x, y and z: corner 5,
            // binary 101, is (1, 0, 1).
            for (int corner = 0; corner < 8; ++corner)
                corners.push_back((at + CubelithPoint(corner & 1, corner >> 1 & 1, corner >> 2)).ToVector3());
        }
        const std::vector<Vector3> points = HullPoints({frame.Grid(), {}, frame.Size, 1, 0, 0});
        auto reach = [](const std::vector<Vector3>& all, const Vector3& way)
        {
            // Lower than any product that can occur here, so a hull without points would fail the
            // comparison instead of passing unnoticed.
            float farthest = -1e9f;
            for (const Vector3& point : all)
                farthest = std::max(farthest, Dot(point, way));
            return farthest;
        };
        for (int i = 0; i < 200; ++i)
        {
            const Vector3 way = chance.InUnitSphere();
            EXPECT_NEAR(reach(points, way), reach(corners, way), 0.001f);
        }
    }
    TestFrame full({16, 16, 16});
    full.Fill({0, 0, 0, 15, 15, 15}, red);
    // The hull of a solid block needs only its 8 corners, so points on the faces and edges must
    // have been dropped.
    EXPECT_EQ(HullPoints({full.Grid(), {}, full.Size, 1, 0, 0}).size(), 8u);
}

} // namespace tarnwick
