#include "tools/levels/SharedPlanes.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
class Body
{
public:
    const Seen* It;
    Bounds Around;

    explicit Body(const Seen& seen) : It(&seen)
    {
        const LaidOutThing& laid = *seen.Laid;
        // A block's origin is the middle of its underside.
        const Vector3 foot = seen.Surface ? laid.Thing->Foot() : Vector3::Up() * -0.5f,
                      size = seen.Surface ? laid.Scale : Scale(laid.Thing->Box().Size(), laid.Scale);
        _toWorld = Matrix::Of(laid.Position - laid.Rotation * Scale(foot, size), laid.Rotation, size);
        for (const Facet& facet : surface())
            Around.Add(facet.Around);
        Around = Around.Transformed(_toWorld);
        Around.Grow(0.01f);
    }
    /// In world space. Calculated once something else is near.
    const Facets& Faces() const
    {
        if (_faces.empty())
            for (const Facet& facet : surface())
                _faces.push_back(facet.Moved(_toWorld));
        return _faces;
    }
    Vector3 Axis(int axis) const { return (axis == 0 ? _toWorld.X : _toWorld.Z).Unit(); }

private:
    const Facets& surface() const
    {
        static const Facets box = FacetsOf(*Mesh::MakeBox());
        return It->Surface ? *It->Surface : box;
    }
    Matrix _toWorld;
    mutable Facets _faces;
};

bool areEverTogether(const Seen& a, const Seen& b)
{
    return a.Sections.empty() || b.Sections.empty() ||
           std::ranges::any_of(a.Sections,
                               [&](const std::string& section) { return std::ranges::count(b.Sections, section) > 0; });
}

/// True if both are blocks with the same look, aligned the same way. Props never match, since each of their surfaces
/// has its own colours.
bool lookAlike(const Body& a, const Body& b)
{
    return !a.It->Surface && !b.It->Surface && a.It->Look == b.It->Look &&
           (!a.It->HasPattern || std::abs(Dot(a.Axis(0), b.Axis(0))) > 0.99999f ||
            std::abs(Dot(a.Axis(0), b.Axis(2))) > 0.99999f);
}

/// Returns a visible place that both of them share.
std::optional<Vector3> flickerOf(const Body& a, const Body& b, const std::vector<Body>& all)
{
    const auto isHidden = [&](const Vector3& place)
    {
        return std::ranges::any_of(all,
                                   [&](const Body& body)
                                   {
                                       return (body.It->Surface || !body.It->Look.empty()) &&
                                              body.Around.Contains(place) && Enclose(body.Faces(), place);
                                   });
    };
    const Bounds common{Max(a.Around.Min, b.Around.Min), Min(a.Around.Max, b.Around.Max)};
    for (const Facet& one : a.Faces())
        if (one.Normal.Y > -0.9f && one.Around.Overlaps(common)) // nobody looks up there
            for (const Facet& other : b.Faces())
            {
                const Polygon part = CommonPart(one, other);
                if (part.empty() || (a.It->Surface && b.It->Surface && !DifferIn(part, one, other)))
                    continue;
                for (const Vector3& place : PlacesIn(part))
                    if (!isHidden(place + one.Normal * 0.03f))
                        return place;
            }
    return {};
}
} // namespace

void RefuseSharedPlanes(const std::vector<Seen>& things)
{
    const std::vector<Body> bodies(things.begin(), things.end());
    for (size_t i = 0; i < bodies.size(); ++i)
        for (size_t j = 0; j < i; ++j)
        {
            const Body &a = bodies[i], &b = bodies[j];
            if (!a.Around.Overlaps(b.Around) || lookAlike(a, b) || !areEverTogether(*a.It, *b.It))
                continue;
            if (const std::optional<Vector3> place = flickerOf(a, b, bodies))
                a.It->Laid->Line->Fail(Format(
                    "it flickers at {0} {1} {2}, because it is in the same plane as {3}; move it by 0.02",
                    std::round(place->X * 10) / 10, std::round(place->Y * 10) / 10, std::round(place->Z * 10) / 10,
                    Format("{0}:{1}", b.It->Laid->Line->File, b.It->Laid->Line->Number)));
        }
}

} // namespace tarnwick
