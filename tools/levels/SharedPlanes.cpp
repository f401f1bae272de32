#include "tools/levels/SharedPlanes.h"
#include "engine/base/Text.h"
#include <numeric>

namespace tarnwick
{

namespace
{
struct Body
{
    const Slab* It;
    Vector3 Centre, Half, Axes[3];
    Bounds Around;

    explicit Body(const Slab& slab) : It(&slab)
    {
        const LaidOutThing& laid = *slab.Laid;
        Half = Scale(laid.Thing->Box().Size(), laid.Scale) * 0.5f;
        for (int i = 0; i < 3; ++i)
        {
            Half[i] = std::abs(Half[i]);
            Vector3 axis;
            axis[i] = 1;
            Axes[i] = laid.Rotation * axis;
        }
        Centre = laid.Position + Axes[1] * Half.Y; // a block stands on the middle of its underside
        Vector3 reach;
        for (int i = 0; i < 3; ++i)
            for (int axis = 0; axis < 3; ++axis)
                reach[i] += std::abs(Axes[axis][i]) * Half[axis];
        Around = {Centre - reach, Centre + reach};
        Around.Grow(0.01f);
    }
    bool Contains(const Vector3& point) const
    {
        for (int i = 0; i < 3; ++i)
            if (std::abs(Dot(point - Centre, Axes[i])) > Half[i] + 0.001f)
                return false;
        return true;
    }
};

using Polygon = std::vector<Vector3>;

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

/// What two faces have in common; empty where they lie in different planes.
Polygon commonPart(const Body& a, int axisOfA, float sideOfA, const Body& b, int axisOfB)
{
    constexpr float apart = 0.004f;
    const Vector3 normal = a.Axes[axisOfA] * sideOfA;
    const float along = Dot(normal, b.Axes[axisOfB]);
    if (std::abs(along) < 0.99999f ||
        std::abs(Dot(normal, a.Centre) + a.Half[axisOfA] - Dot(normal, b.Centre) - b.Half[axisOfB]) > apart)
        return {};
    const int u = (axisOfA + 1) % 3, v = (axisOfA + 2) % 3;
    const Vector3 middle = a.Centre + normal * a.Half[axisOfA], right = a.Axes[u] * a.Half[u],
                  up = a.Axes[v] * a.Half[v];
    Polygon shape{middle - right - up, middle + right - up, middle + right + up, middle - right + up};
    for (const int side : {(axisOfB + 1) % 3, (axisOfB + 2) % 3})
        for (const float sign : {1.0f, -1.0f})
            shape = cutOff(shape, b.Axes[side] * sign, Dot(b.Centre, b.Axes[side]) * sign + b.Half[side]);
    return shape;
}

/// As broad as a stripe that anybody would notice.
bool isBroad(const Polygon& shape)
{
    constexpr float narrow = 0.15f;
    Vector3 area;
    float longest = 0;
    for (size_t i = 2; i < shape.size(); ++i)
        area += Cross(shape[i - 1] - shape[0], shape[i] - shape[0]) * 0.5f;
    for (const Vector3& from : shape)
        for (const Vector3& to : shape)
            longest = std::max(longest, Distance(from, to));
    return longest > 0 && area.Length() / longest > narrow;
}

bool areEverTogether(const Slab& a, const Slab& b)
{
    return a.Sections.empty() || b.Sections.empty() ||
           std::ranges::any_of(a.Sections,
                               [&](const std::string& section) { return std::ranges::count(b.Sections, section) > 0; });
}

bool lookAlike(const Body& a, const Body& b)
{
    return a.It->Look == b.It->Look && (!a.It->HasPattern || std::abs(Dot(a.Axes[0], b.Axes[0])) > 0.99999f ||
                                        std::abs(Dot(a.Axes[0], b.Axes[2])) > 0.99999f);
}

/// The middle of a visible part that two of them share.
std::optional<Vector3> flickerOf(const Body& a, const Body& b, const std::vector<Body>& all)
{
    for (int axisOfA = 0; axisOfA < 3; ++axisOfA)
        for (const float side : {1.0f, -1.0f})
            for (int axisOfB = 0; axisOfB < 3; ++axisOfB)
            {
                const Vector3 outside = a.Axes[axisOfA] * side;
                const Polygon common =
                    outside.Y < -0.9f ? Polygon() : commonPart(a, axisOfA, side, b, axisOfB); // nobody looks up there
                if (!isBroad(common))
                    continue;
                const Vector3 middle =
                    std::accumulate(common.begin(), common.end(), Vector3()) / static_cast<float>(common.size());
                if (std::ranges::none_of(all,
                                         [&](const Body& other) {
                                             return !other.It->Look.empty() && other.Contains(middle + outside * 0.03f);
                                         }))
                    return middle;
            }
    return {};
}
} // namespace

void RefuseSharedPlanes(const std::vector<Slab>& slabs)
{
    const std::vector<Body> bodies(slabs.begin(), slabs.end());
    for (size_t i = 0; i < bodies.size(); ++i)
        for (size_t j = 0; j < i; ++j)
        {
            const Body &a = bodies[i], &b = bodies[j];
            if (!a.Around.Overlaps(b.Around) || lookAlike(a, b) || !areEverTogether(*a.It, *b.It))
                continue;
            if (const std::optional<Vector3> place = flickerOf(a, b, bodies))
                a.It->Laid->Line->Fail(Format("it flickers at {0} {1} {2}, in one plane with {3}; move it by 0.02",
                                              std::round(place->X * 10) / 10, std::round(place->Y * 10) / 10,
                                              std::round(place->Z * 10) / 10,
                                              Format("{0}:{1}", b.It->Laid->Line->File, b.It->Laid->Line->Number)));
        }
}

} // namespace tarnwick
