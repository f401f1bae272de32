/*
 * Builds blocks with sloping faces, as lists of corners and triangles written out per face. Each
 * face adds its own corners, even where edges meet, because neighbouring faces need different
 * normals and texture coordinates. Both shapes draw borders in world width where there is room,
 * and simpler faces where there is not. After every build, onBuilt also gives the mesh to the
 * collider.
 */
#include "level/blocks/WedgeConstructors.h"
#include "engine/physics/MeshCollider.h"

namespace tarnwick
{

SlopeConstructor::SlopeConstructor(const Vector3& base) : BlockConstructor(base, 2.1333334f, 0.16666667f, 0.33333334f)
{
}

void SlopeConstructor::addFace(Mesh& mesh, std::initializer_list<Corner> corners,
                               std::initializer_list<uint32_t> triangles)
{
    // Triangles count from the corners already in the mesh, so they must be added before the new
    // corners. With 8 corners present, corner 3 becomes index 11.
    for (const uint32_t corner : triangles)
        mesh.Triangles.push_back(static_cast<uint32_t>(mesh.Positions.size()) + corner);
    for (const Corner& corner : corners)
    {
        mesh.Positions.push_back(corner.Position);
        mesh.Uvs.push_back(corner.Uv);
    }
}

void SlopeConstructor::addBottom(Mesh& mesh) const
{
    addFace(mesh, {{{0, 0, _zBase}}, {{_xBase, 0, _zBase}}, {{0, 0, 0}}, {{_xBase, 0, 0}}}, {0, 2, 3, 0, 3, 1});
}

void SlopeConstructor::onBuilt()
{
    // The collider gets the same mesh object as the renderer, so the slope that is seen is the one
    // that is hit. A block without a collider is left as it is.
    if (MeshCollider* collider = Find<MeshCollider>())
        collider->SetMesh(_mesh);
}

void WedgeConstructor::fill(Mesh& mesh, const Vector3& scale)
{
    const float x = _xBase, y = _yBase, z = _zBase, u = _uMargin;
    const Vector3 inset(_margin / scale.X, _margin / scale.Y, _margin / scale.Z);
    // The distance at which the borders along the slope and along the floor meet.
    const float meet = inset.Y / (y / z * 0.5f);
    // Measured in margins along z, so the picture repeats by world length: 6.4 units are three
    // margins of 2.1333, each a third of the picture, which makes one repeat.
    const float vTop = z / inset.Z * _vMargin, vMeet = _vMargin * (meet / inset.Z);
    MonochromaticSides = z <= meet / scale.Z || y <= 2 * inset.Y;
    // Too narrow for a border on both sides. The top then becomes one quad that shows only the
    // strip of the left border.
    SingularTopFace = x <= 2 * inset.X;

    if (SingularTopFace)
        addFace(mesh,
                {{{0, y, z}, {0, vTop}},
                 {{x, y, z}, {u - 0.003f, vTop}},
                 {{0, 0, 0}, {0, 0}},
                 {{x, 0, 0}, {u - 0.003f, 0}}},
                {0, 3, 2, 0, 1, 3});
    else
        addFace(mesh,
                {{{0, y, z}, {0, vTop}},
                 {{inset.X, y, z}, {u, vTop}},
                 {{x - inset.X, y, z}, {0.5f - u, vTop}},
                 {{x, y, z}, {0.5f, vTop}},
                 {{0, 0, 0}, {0, 0}},
                 {{inset.X, 0, 0}, {u, 0}},
                 {{x - inset.X, 0, 0}, {0.5f - u, 0}},
                 {{x, 0, 0}, {0.5f, 0}}},
                {0, 5, 4, 0, 1, 5, 1, 6, 5, 1, 2, 6, 2, 7, 6, 2, 3, 7});
    addBottom(mesh);
    addFace(mesh, {{{0, y, z}}, {{x, y, z}}, {{0, 0, z}}, {{x, 0, z}}}, {0, 2, 3, 0, 3, 1});

    auto addSide = [&](float at, std::initializer_list<uint32_t> plain, std::initializer_list<uint32_t> bordered)
    {
        // The borders do not fit on the side, so it is a single triangle with no texture
        // coordinates of its own.
        if (MonochromaticSides)
            return addFace(mesh, {{{at, 0, 0}}, {{at, y, z}}, {{at, 0, z}}}, plain);
        // At the tip the slope is two insets high, one for each border. The tip is listed three
        // times below, because each of the three areas gives it another texture coordinate.
        const Vector3 tip(at, inset.Y, meet), high(at, y - inset.Y, z), low(at, inset.Y, z);
        // The border along the slope, the area in between, and the border along the floor.
        addFace(mesh,
                {{{at, 0, 0}, {0.5f, 0}},
                 {{at, y, z}, {0.5f, vTop}},
                 {tip, {0.5f + u, vMeet}},
                 {high, {0.5f + u, vTop}},
                 {tip},
                 {high},
                 {low},
                 {tip, {1 - u, vMeet}},
                 {low, {1 - u, vTop}},
                 {{at, 0, 0}, {1, 0}},
                 {{at, 0, z}, {1, vTop}}},
                bordered);
    };
    // Both sides use the same corners but face opposite ways, so each triangle of one list runs in
    // reverse in the other. Keep the two lists in step when the corners change.
    addSide(0, {0, 2, 1}, {0, 2, 1, 2, 3, 1, 4, 6, 5, 7, 9, 10, 7, 10, 8});
    addSide(x, {0, 1, 2}, {0, 1, 2, 2, 1, 3, 4, 5, 6, 7, 10, 9, 7, 8, 10});
}

void WedgeCornerConstructor::fill(Mesh& mesh, const Vector3& scale)
{
    const float x = _xBase, y = _yBase, z = _zBase;
    const Vector3 inset(_margin / scale.X, _margin / scale.Y, _margin / scale.Z);
    // The inset times its scale is the margin again, so both drops come to 1 / scale.Y: one unit
    // of world height, or 0.5 in the mesh at scale 2.
    const float dropX = inset.Y / (scale.X * inset.X), dropZ = inset.Y / (scale.Z * inset.Z);
    Monochromatic = std::min({scale.X, scale.Y, scale.Z}) <= 0.25f;

    // The sloping edge runs from the tip above the origin down to the opposite corner of the
    // floor, and divides the two sloping faces.
    const Vector3 tip(0, y, 0), far(x, 0, z);
    // The borders beside the sloping edge run from the high points to the low ones.
    const Vector3 frontHigh(0, y - dropZ, dropX / y * z), frontLow(x - inset.X, 0, z);
    const Vector3 rightHigh(x * (dropZ / y), y - dropX, 0), rightLow(x, 0, z - inset.Z);
    // Dividing by the sum of the scales means that a block scaled evenly keeps its coordinates:
    // its picture grows with it instead of repeating.
    auto along = [&](const Vector3& from, const Vector3& to)
    { return _vMargin * (Scale(to - from, scale).Length() / (_margin * (scale.X + scale.Y + scale.Z))); };
    const Vector2 plain(0.25f, 0.25f), hipHigh(_uMargin + 0.45f, along(far, tip)), hipLow(hipHigh.X, 0);

    addBottom(mesh);
    addFace(mesh, {{tip}, {{0, 0, 0}}, {{x, 0, 0}}}, {0, 2, 1});
    // With one coordinate at all three corners, a small corner block shows a single colour.
    // Otherwise two triangles form the border along the sloping edge, and the third fills the
    // rest.
    if (Monochromatic)
        addFace(mesh, {{tip, plain}, {{0, 0, z}, plain}, {far, plain}}, {0, 1, 2});
    else
        addFace(mesh,
                {{tip, hipHigh},
                 {frontHigh, {0.5f, along(frontLow, frontHigh)}},
                 {far, hipLow},
                 {frontLow, {0.5f, 0}},
                 {{0, 0, z}, {0, 0}}},
                {0, 1, 2, 1, 3, 2, 1, 4, 3});
    addFace(mesh, {{tip}, {{0, 0, z}}, {{0, 0, 0}}}, {0, 2, 1});
    // The counterpart of the face above, with its corners in another order. It repeats the tip and
    // the far corner with the same coordinates, so the borders match along the shared edge.
    if (Monochromatic)
        addFace(mesh, {{tip, plain}, {far, plain}, {{x, 0, 0}, plain}}, {0, 1, 2});
    else
        addFace(mesh,
                {{tip, hipHigh},
                 {rightHigh, {0.5f, along(rightLow, rightHigh)}},
                 {{x, 0, 0}, {0, 0}},
                 {rightLow, {0.5f, 0}},
                 {far, hipLow}},
                {0, 4, 1, 1, 4, 3, 1, 3, 2});
}

} // namespace tarnwick
