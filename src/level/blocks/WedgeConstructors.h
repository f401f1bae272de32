#pragma once
#include "level/blocks/BlockConstructor.h"

namespace tarnwick
{

/// Base of sloping blocks. Their mesh is also their collider. The left half of the picture is for the slope, the right
/// half for the borders of the sides. The texture coordinates (0.25, 0.25) and (0.75, 0.75) hold the colours of plain
/// faces.
class SlopeConstructor : public BlockConstructor
{
protected:
    explicit SlopeConstructor(const Vector3& base);

    struct Corner
    {
        Vector3 Position;
        Vector2 Uv{0.75f, 0.75f};
    };
    /// Triangle indices start at the first of these corners.
    static void addFace(Mesh& mesh, std::initializer_list<Corner> corners, std::initializer_list<uint32_t> triangles);
    void addBottom(Mesh& mesh) const;

private:
    void onBuilt() override;
};

/// A wedge that rises along z.
class WedgeConstructor : public SlopeConstructor
{
public:
    /// True if the last build was too small for borders on its sides, or on its slope.
    bool MonochromaticSides = false, SingularTopFace = false;

    WedgeConstructor() : SlopeConstructor({6.4f, 6.4f, 9.6f}) {}
    void CreateWedge() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

/// The corner between two wedges: a pyramid with its tip above the origin.
class WedgeCornerConstructor : public SlopeConstructor
{
public:
    /// True if the last build was too small for borders.
    bool Monochromatic = false;

    WedgeCornerConstructor() : SlopeConstructor({9.6f, 6.4f, 9.6f}) {}
    void CreateWedgeCorner() { build(); }
    /// Builds it again when it starts, after the level has set its scale.
    void OnCreated() override { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

} // namespace tarnwick
