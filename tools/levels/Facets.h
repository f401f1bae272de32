#pragma once
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include <array>
#include <optional>
#include <vector>

namespace tarnwick
{

/// A flat, convex part of a visible surface.
struct Facet
{
    /// Clockwise for the viewer.
    std::vector<Vector3> Corners;
    /// Unit length, pointing outwards.
    Vector3 Normal;
    /// Distance of its plane from the origin, along the normal.
    float Height = 0;
    Bounds Around;
    /// Its colours change linearly between these places.
    std::array<Vector3, 3> Places;
    std::array<Colour32, 3> Colours;
    const tarnwick::Material* Material = nullptr;

    Facet(const std::array<Vector3, 3>& places, const std::array<Colour32, 3>& colours);
    Facet Moved(const Matrix& by) const;
};

using Facets = std::vector<Facet>;
using Polygon = std::vector<Vector3>;

/// Returns the facets of a mesh. Adjacent triangles in one plane are merged.
Facets FacetsOf(const Mesh& mesh);

/// Returns the overlap of two facets. Empty if they are in different planes, or if the overlap is too narrow to notice.
Polygon CommonPart(const Facet& a, const Facet& b);
/// Returns the middle of a shape and a place near each corner, because something can hide only a part of it.
Polygon PlacesIn(const Polygon& shape);
/// True if the two facets differ in colour anywhere in that part.
bool DifferIn(const Polygon& part, const Facet& a, const Facet& b);
/// True if the facets enclose that place.
bool Enclose(const Facets& facets, const Vector3& place);

/// Returns a visible place where two of the mesh's surfaces overlap in different colours.
std::optional<Vector3> SharedPlaneIn(const Mesh& mesh);

} // namespace tarnwick
