#pragma once
#include "level/blocks/BlockConstructor.h"

namespace tarnwick
{

/// What sloping blocks share: their mesh is their collider too. Their picture has the slope in its left half and the
/// borders of the sides in its right one; (0.25, 0.25) and (0.75, 0.75) are the colours of plain faces.
class SlopeConstructor : public BlockConstructor
{
protected:
    explicit SlopeConstructor(const Vector3& base);

    struct Corner
    {
        Vector3 Position;
        Vector2 Uv{0.75f, 0.75f};
    };
    /// The triangles count from the first of these corners.
    static void addFace(Mesh& mesh, std::initializer_list<Corner> corners, std::initializer_list<uint32_t> triangles);
    void addBottom(Mesh& mesh) const;

private:
    void onBuilt() override;
};

/// A wedge that rises along z.
class WedgeConstructor : public SlopeConstructor
{
public:
    /// Of the last build: it was too small for borders on its sides, and on its slope.
    bool MonochromaticSides = false, SingularTopFace = false;

    WedgeConstructor() : SlopeConstructor({6.4f, 6.4f, 9.6f}) {}
    void CreateWedge() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

/// The corner between two wedges: a pyramid whose tip stands above its origin.
class WedgeCornerConstructor : public SlopeConstructor
{
public:
    /// Of the last build: it was too small for borders.
    bool Monochromatic = false;

    WedgeCornerConstructor() : SlopeConstructor({9.6f, 6.4f, 9.6f}) {}
    void CreateWedgeCorner() { build(); }
    /// And again at its start, when a level has given it its scale.
    void OnCreated() override { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

} // namespace tarnwick
