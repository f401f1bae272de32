#include "tools/levels/Facets.h"
#include <map>
#include <numeric>

namespace tarnwick
{

namespace
{
/// Planes closer together than this flicker.
constexpr float apart = 0.004f;
/// Nobody looks at the underside of a prop below this height.
constexpr float eyeHeight = 3;
/// People would not notice a narrower stripe.
constexpr float narrow = 0.15f;

Polygon cutOff(const Polygon& shape, const Vector3& normal, float limit)
{
    Polygon rest;
    for (size_t i = 0; i < shape.size(); ++i)
    {
        const Vector3 &from = shape[i], &to = shape[(i + 1) % shape.size()];
        const float a = Dot(from, normal) - limit, b = Dot(to, normal) - limit;
        if (a <= 0)
            rest.push_back(from);
        if ((a < 0 && b > 0) || (a > 0 && b < 0))
            rest.push_back(Lerp(from, to, a / (a - b)));
    }
    return rest;
}

bool isBroad(const Polygon& shape)
{
    Vector3 area;
    float longest = 0;
    for (size_t i = 2; i < shape.size(); ++i)
        area += Cross(shape[i - 1] - shape[0], shape[i] - shape[0]) * 0.5f;
    for (const Vector3& from : shape)
        for (const Vector3& to : shape)
            longest = std::max(longest, Distance(from, to));
    return longest > 0 && area.Length() / longest > narrow;
}

/// Returns red, green and blue, and how strongly it glows.
std::array<float, 4> colourAt(const Facet& facet, const Vector3& place)
{
    const Vector3 a = facet.Places[1] - facet.Places[0], b = facet.Places[2] - facet.Places[0],
                  way = place - facet.Places[0];
    const float aa = Dot(a, a), ab = Dot(a, b), bb = Dot(b, b), wa = Dot(way, a), wb = Dot(way, b),
                whole = aa * bb - ab * ab, u = (wa * bb - wb * ab) / whole, v = (wb * aa - wa * ab) / whole;
    const auto mixed = [&](uint8_t Colour32::*part)
    {
        const auto& [first, second, third] = facet.Colours;
        return (1 - u - v) * static_cast<float>(first.*part) + u * static_cast<float>(second.*part) +
               v * static_cast<float>(third.*part);
    };
    return {mixed(&Colour32::R), mixed(&Colour32::G), mixed(&Colour32::B), mixed(&Colour32::A)};
}

Bounds around(const Polygon& shape)
{
    Bounds box;
    for (const Vector3& corner : shape)
        box.Add(corner);
    box.Grow(apart / 2);
    return box;
}

/// Inserts a triangle's third corner between the two that it shares with the shape.
bool join(Polygon& shape, std::vector<uint32_t>& corners, const Mesh& mesh, const uint32_t* triangle)
{
    for (size_t i = 0; i < corners.size(); ++i)
        for (int j = 0; j < 3; ++j)
            if (triangle[j] == corners[(i + 1) % corners.size()] && triangle[(j + 1) % 3] == corners[i])
            {
                const uint32_t added = triangle[(j + 2) % 3];
                corners.insert(corners.begin() + static_cast<ptrdiff_t>(i) + 1, added);
                shape.insert(shape.begin() + static_cast<ptrdiff_t>(i) + 1, mesh.Positions[added]);
                return true;
            }
    return false;
}
} // namespace

Facet::Facet(const std::array<Vector3, 3>& places, const std::array<Colour32, 3>& colours)
    : Corners(places.begin(), places.end()), Normal(Cross(places[1] - places[0], places[2] - places[0]).Unit()),
      Height(Dot(Normal, places[0])), Places(places), Colours(colours)
{
}

Facet Facet::Moved(const Matrix& by) const
{
    Facet moved({by.Point(Places[0]), by.Point(Places[1]), by.Point(Places[2])}, Colours);
    moved.Corners.clear();
    for (const Vector3& corner : Corners)
        moved.Corners.push_back(by.Point(corner));
    moved.Around = around(moved.Corners);
    moved.Material = Material;
    return moved;
}

Facets FacetsOf(const Mesh& mesh)
{
    Facets facets;
    std::vector<std::vector<uint32_t>> corners;
    std::map<std::array<long, 4>, size_t> lastIn; // the last facet in each plane
    for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3)
    {
        const uint32_t* triangle = &mesh.Triangles[i];
        std::array<Vector3, 3> places;
        std::array<Colour32, 3> colours;
        for (size_t j = 0; j < 3; ++j)
        {
            places[j] = mesh.Positions[triangle[j]];
            colours[j] = mesh.Colours.empty() ? Colour32{255, 255, 255, 255} : mesh.Colours[triangle[j]];
        }
        if (Cross(places[1] - places[0], places[2] - places[0]).Length() < 1e-6f)
            continue;
        Facet facet(places, colours);
        const auto rounded = [](float number) { return std::lround(number * 500); };
        const auto [last, isFirst] = lastIn.try_emplace(
            {rounded(facet.Normal.X), rounded(facet.Normal.Y), rounded(facet.Normal.Z), rounded(facet.Height)},
            facets.size());
        if (!isFirst && join(facets[last->second].Corners, corners[last->second], mesh, triangle))
            continue;
        last->second = facets.size();
        facets.push_back(std::move(facet));
        corners.push_back({triangle[0], triangle[1], triangle[2]});
    }
    for (Facet& facet : facets)
        facet.Around = around(facet.Corners);
    return facets;
}

Polygon CommonPart(const Facet& a, const Facet& b)
{
    if (std::abs(a.Height - b.Height) > apart || Dot(a.Normal, b.Normal) < 0.99999f || !a.Around.Overlaps(b.Around))
        return {};
    Polygon shape = a.Corners;
    for (size_t i = 0; i < b.Corners.size() && !shape.empty(); ++i)
    {
        const Vector3 &from = b.Corners[i], &to = b.Corners[(i + 1) % b.Corners.size()];
        const Vector3 outside = Cross(to - from, b.Normal).Unit();
        shape = cutOff(shape, outside, Dot(outside, from));
    }
    return isBroad(shape) ? shape : Polygon();
}

Polygon PlacesIn(const Polygon& shape)
{
    const Vector3 middle = std::accumulate(shape.begin(), shape.end(), Vector3()) / static_cast<float>(shape.size());
    Polygon places{middle};
    for (const Vector3& corner : shape)
        places.push_back(corner + (middle - corner).Unit() * narrow);
    return places;
}

bool DifferIn(const Polygon& part, const Facet& a, const Facet& b)
{
    constexpr float alike = 24; // out of 255
    return a.Material != b.Material || std::ranges::any_of(part,
                                                           [&](const Vector3& place)
                                                           {
                                                               const auto one = colourAt(a, place),
                                                                          other = colourAt(b, place);
                                                               for (size_t i = 0; i < one.size(); ++i)
                                                                   if (std::abs(one[i] - other[i]) > alike)
                                                                       return true;
                                                               return false;
                                                           });
}

bool Enclose(const Facets& facets, const Vector3& place)
{
    const Vector3 way(0.2341f, 0.871f, 0.3127f); // any direction that meets no edges
    int depth = 0;
    for (const Facet& facet : facets)
    {
        const float along = Dot(way, facet.Normal), distance = facet.Height - Dot(place, facet.Normal);
        if (distance * along <= 0)
            continue;
        const Vector3 met = place + way * (distance / along);
        bool isInside = true;
        for (size_t i = 0; i < facet.Corners.size() && isInside; ++i)
        {
            const Vector3 &from = facet.Corners[i], &to = facet.Corners[(i + 1) % facet.Corners.size()];
            isInside = Dot(Cross(to - from, met - from), facet.Normal) >= 0;
        }
        if (isInside)
            depth += along > 0 ? 1 : -1;
    }
    return depth > 0;
}

std::optional<Vector3> SharedPlaneIn(const Mesh& mesh)
{
    Facets facets = FacetsOf(mesh);
    std::ranges::sort(facets, {}, &Facet::Height);
    for (size_t i = 0; i < facets.size(); ++i)
        for (size_t j = i + 1; j < facets.size() && facets[j].Height - facets[i].Height < apart; ++j)
        {
            const Polygon common = CommonPart(facets[i], facets[j]);
            if (common.empty() || !DifferIn(common, facets[i], facets[j]))
                continue;
            const Vector3& outside = facets[i].Normal;
            for (const Vector3& place : PlacesIn(common))
                if ((outside.Y > -0.9f || place.Y > eyeHeight) && !Enclose(facets, place + outside * 0.02f))
                    return place;
        }
    return {};
}

} // namespace tarnwick
