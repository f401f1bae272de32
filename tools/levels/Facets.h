#pragma once
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include <array>

namespace tarnwick
{

/// A flat, convex part of what somebody sees.
struct Facet
{
    /// Clockwise for who sees it.
    std::vector<Vector3> Corners;
    /// Of length one, outwards.
    Vector3 Normal;
    /// Of its plane, along the normal.
    float Height = 0;
    Bounds Around;
    /// Its colours change evenly between these places.
    std::array<Vector3, 3> Places;
    std::array<Colour32, 3> Colours;
    const tarnwick::Material* Material = nullptr;

    Facet(const std::array<Vector3, 3>& places, const std::array<Colour32, 3>& colours);
    Facet Moved(const Matrix& by) const;
};

using Facets = std::vector<Facet>;
using Polygon = std::vector<Vector3>;

/// Those of a mesh. Triangles that lie side by side in one plane are one.
Facets FacetsOf(const Mesh& mesh);

/// What two of them have in common; empty where they lie in different planes, or where nobody would notice a part so
/// narrow.
Polygon CommonPart(const Facet& a, const Facet& b);
Vector3 MiddleOf(const Polygon& shape);
/// Whether one of them has another colour than the other anywhere in that part.
bool DifferIn(const Polygon& part, const Facet& a, const Facet& b);
/// Whether that place lies inside of what they enclose.
bool Enclose(const Facets& facets, const Vector3& place);

/// The middle of a part that two of a mesh's surfaces share, each in its own colour, and that somebody sees.
std::optional<Vector3> SharedPlaneIn(const Mesh& mesh);

} // namespace tarnwick
