#include "engine/physics/Shape.h"
#include "engine/physics/Bullet.h"
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>

namespace tarnwick
{

namespace
{
constexpr float touching = 0.001f;
// A hull that fills at least this fraction of its box falls and rolls like the box, at a fifth of the cost.
constexpr float boxy = 0.4f;

Matrix inverse(const Matrix& pose) // of a pose without scale
{
    Matrix turned{{pose.X.X, pose.Y.X, pose.Z.X}, {pose.X.Y, pose.Y.Y, pose.Z.Y}, {pose.X.Z, pose.Y.Z, pose.Z.Z}, {}};
    turned.Origin = -turned.Direction(pose.Origin);
    return turned;
}

Core moved(const Core& core, const Matrix& by) { return {by.Point(core.A), by.Point(core.B)}; }

Vector3 absolute(const Vector3& v) { return {std::abs(v.X), std::abs(v.Y), std::abs(v.Z)}; }

/// Finds the nearest points of two line segments.
void nearest(const Core& a, const Core& b, Vector3& onA, Vector3& onB)
{
    Vector3 u = a.B - a.A, v = b.B - b.A, w = a.A - b.A;
    float uu = Dot(u, u), vv = Dot(v, v), vw = Dot(v, w);
    float s = 0, t = 0;
    if (uu <= 1e-12f && vv <= 1e-12f)
        ;
    else if (uu <= 1e-12f)
        t = Clamp01(vw / vv);
    else
    {
        float uw = Dot(u, w);
        if (vv <= 1e-12f)
            s = Clamp01(-uw / uu);
        else
        {
            float uv = Dot(u, v), skew = uu * vv - uv * uv;
            s = skew > 1e-6f * uu * vv ? Clamp01((uv * vw - uw * vv) / skew) : 0;
            t = (uv * s + vw) / vv;
            if (t < 0)
                t = 0, s = Clamp01(-uw / uu);
            else if (t > 1)
                t = 1, s = Clamp01((uv - uw) / uu);
        }
    }
    onA = a.A + u * s;
    onB = b.A + v * t;
}

Vector3 nearestOnTriangle(const Vector3& p, const Vector3& a, const Vector3& b, const Vector3& c)
{
    Vector3 ab = b - a, ac = c - a, ap = p - a;
    float d1 = Dot(ab, ap), d2 = Dot(ac, ap);
    if (d1 <= 0 && d2 <= 0)
        return a;
    Vector3 bp = p - b;
    float d3 = Dot(ab, bp), d4 = Dot(ac, bp);
    if (d3 >= 0 && d4 <= d3)
        return b;
    if (float vc = d1 * d4 - d3 * d2; vc <= 0 && d1 >= 0 && d3 <= 0)
        return a + ab * (d1 / (d1 - d3));
    Vector3 cp = p - c;
    float d5 = Dot(ab, cp), d6 = Dot(ac, cp);
    if (d6 >= 0 && d5 <= d6)
        return c;
    if (float vb = d5 * d2 - d1 * d6; vb <= 0 && d2 >= 0 && d6 <= 0)
        return a + ac * (d2 / (d2 - d6));
    float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
        return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    float whole = va + (d5 * d2 - d1 * d6) + (d1 * d4 - d3 * d2);
    return a + ab * ((d5 * d2 - d1 * d6) / whole) + ac * ((d1 * d4 - d3 * d2) / whole);
}

/// Finds the distance from a triangle to a core. A core that passes through the triangle is pushed to the side where
/// its centre is.
bool gapToTriangle(const Vector3* corners, const Core& core, Shape::Touch& touch)
{
    const Vector3 &a = corners[0], &b = corners[1], &c = corners[2];
    Vector3 normal = Cross(b - a, c - a);
    float area = normal.Length();
    if (area < 1e-12f)
        return false;
    normal = normal / area;
    float heightA = Dot(core.A - a, normal), heightB = Dot(core.B - a, normal);
    if (heightA * heightB < 0)
    {
        Vector3 through = core.A + (core.B - core.A) * (heightA / (heightA - heightB));
        if (SquaredDistance(through, nearestOnTriangle(through, a, b, c)) < 1e-10f)
        {
            if (heightA + heightB < 0)
                normal = -normal, heightA = -heightA, heightB = -heightB;
            touch = {std::min(heightA, heightB), through, normal};
            return true;
        }
    }
    float best = std::numeric_limits<float>::max();
    Vector3 way;
    auto offer = [&](const Vector3& onTriangle, const Vector3& onCore)
    {
        if (float square = SquaredDistance(onTriangle, onCore); square < best)
            best = square, way = onCore - onTriangle, touch.Point = onTriangle;
    };
    offer(nearestOnTriangle(core.A, a, b, c), core.A);
    if (core.A != core.B)
    {
        offer(nearestOnTriangle(core.B, a, b, c), core.B);
        for (int i = 0; i < 3; ++i)
        {
            Vector3 onEdge, onCore;
            nearest({corners[i], corners[(i + 1) % 3]}, core, onEdge, onCore);
            offer(onEdge, onCore);
        }
    }
    touch.Distance = std::sqrt(best);
    touch.Normal = touch.Distance > 1e-5f ? way / touch.Distance : heightA + heightB < 0 ? -normal : normal;
    return true;
}

/// Advances repeatedly by the distance to the plane between the two shapes. Each step is safe, and only a few are
/// needed.
template <class GapAt>
bool advance(GapAt gapAt, float radius, const Vector3& direction, float length, Shape::Start start, Shape::Touch& touch)
{
    float way = 0;
    for (int i = 0; i < 32; ++i)
    {
        Shape::Touch gap;
        if (!gapAt(direction * way, gap))
            return false;
        float left = gap.Distance - radius;
        float approach = -Dot(direction, gap.Normal);
        if (left <= touching)
        {
            if (i == 0 && start == Shape::Start::Deep ? left > 0 && approach <= 0 : approach <= 0.001f)
                return false;
            touch = {way, gap.Point, gap.Normal};
            return true;
        }
        if (approach <= 1e-6f)
            return false;
        way += left / approach;
        if (way > length)
            return false;
    }
    return false; // it only grazes the shape
}
} // namespace

std::shared_ptr<Shape> Shape::Box(const Vector3& centre, const Vector3& size)
{
    std::shared_ptr<Shape> shape(new Shape(Kind::Box));
    shape->_centre = centre;
    shape->_half = absolute(size) / 2;
    shape->_box = {centre - shape->_half, centre + shape->_half};
    shape->_kernel = {centre, std::min({shape->_half.X, shape->_half.Y, shape->_half.Z})};
    auto exact = std::make_unique<btBoxShape>(ToBullet(shape->_half));
    exact->setMargin(0);
    shape->_exact = std::move(exact);
    return shape;
}

std::shared_ptr<Shape> Shape::Round(const Core& core, float radius)
{
    std::shared_ptr<Shape> shape(new Shape(Kind::Round));
    shape->_core = core;
    shape->_centre = (core.A + core.B) / 2;
    shape->_radius = std::max(std::abs(radius), 0.0001f);
    shape->_box.Add(core.A);
    shape->_box.Add(core.B);
    shape->_box.Grow(shape->_radius);
    shape->_kernel = {shape->_centre, shape->_radius};
    return shape;
}

std::shared_ptr<Shape> Shape::Of(std::shared_ptr<const ColliderContent> content, const Vector3& scale)
{
    if (!content || scale.X * scale.Y * scale.Z == 0)
        return nullptr;
    std::shared_ptr<Shape> shape(new Shape(content->IsHull() ? Kind::Hull : Kind::Surface));
    shape->_scale = scale;
    for (const Vector3& p : content->Points)
        shape->_box.Add(tarnwick::Scale(p, scale));
    if (content->IsHull())
    {
        shape->_points.reserve(content->Points.size());
        for (const Vector3& p : content->Points)
            shape->_points.push_back(tarnwick::Scale(p, scale));
        Ball& kernel = shape->_kernel;
        for (const Vector3& p : shape->_points)
            kernel.Centre += p / static_cast<float>(shape->_points.size());
        kernel.Radius = shape->_box.Size().Length();
        for (const ColliderContent::Face& face : content->Faces)
        {
            Vector3 normal(face.Normal.X / scale.X, face.Normal.Y / scale.Y, face.Normal.Z / scale.Z);
            float length = normal.Length();
            shape->_faces.push_back({normal / length, face.Distance / length});
            kernel.Radius = std::min(kernel.Radius, (face.Distance - Dot(normal, kernel.Centre)) / length);
        }
        // Points relative to the centre keep the solver's numbers small.
        shape->_centre = shape->_box.Centre();
        auto hull = std::make_unique<btConvexHullShape>();
        for (const Vector3& p : shape->_points)
            hull->addPoint(ToBullet(p - shape->_centre), false);
        hull->setMargin(0.01f);
        hull->recalcLocalAabb();
        shape->_exact = std::move(hull);
    }
    else
        shape->_exact = std::make_unique<btScaledBvhTriangleMeshShape>(
            static_cast<btBvhTriangleMeshShape*>(content->Tree.get()), ToBullet(scale));
    shape->_content = std::move(content);
    return shape;
}

Shape::Shape(Kind kind) : _kind(kind) {}
Shape::~Shape() = default;

Bounds Shape::BoxAt(const Matrix& pose) const
{
    if (_kind == Kind::Round)
    {
        Bounds box;
        box.Add(pose.Point(_core.A));
        box.Add(pose.Point(_core.B));
        box.Grow(_radius);
        return box;
    }
    if (_kind != Kind::Hull || isBoxy()) // the shape that the solver uses must fit inside
        return _box.Transformed(pose);
    Bounds box;
    for (const Vector3& p : _points)
        box.Add(pose.Point(p));
    return box;
}

bool Shape::isBoxy() const { return _kind == Kind::Hull && _content->Fill >= boxy; }

btCollisionShape& Shape::Solid() const
{
    if (_kind == Kind::Hull || _kind == Kind::Surface)
        return *_exact;
    if (_solid)
        return *_solid;
    if (_kind == Kind::Box)
        _solid = std::make_unique<btBoxShape>(ToBullet(_half));
    else
    {
        Vector3 line = _core.B - _core.A;
        float length = line.Length();
        if (length < 1e-5f)
            _solid = std::make_unique<btSphereShape>(_radius);
        else if (std::abs(line.X) > length / 2)
            _solid = std::make_unique<btCapsuleShapeX>(_radius, length);
        else if (std::abs(line.Z) > length / 2)
            _solid = std::make_unique<btCapsuleShapeZ>(_radius, length);
        else
            _solid = std::make_unique<btCapsuleShape>(_radius, length);
    }
    return *_solid;
}

btCollisionShape& Shape::Loose() const
{
    if (!isBoxy())
        return Solid();
    if (!_solid)
        _solid = std::make_unique<btBoxShape>(ToBullet(_box.Size() / 2));
    return *_solid;
}

float Shape::Volume() const
{
    Vector3 size = _box.Size();
    return std::max(size.X * size.Y * size.Z * (_kind == Kind::Box ? 1.0f : 0.6f), 1e-9f);
}

Vector3 Shape::Inertia() const
{
    Vector3 size = _box.Size();
    Vector3 square = tarnwick::Scale(size, size);
    float part = _kind == Kind::Round ? 0.1f : 1.0f / 12;
    return Vector3(square.Y + square.Z, square.X + square.Z, square.X + square.Y) * part;
}

// --- Overlap ---

float Shape::reachAlong(const Matrix& pose, const Vector3& axis) const
{
    Vector3 local(Dot(pose.X, axis), Dot(pose.Y, axis), Dot(pose.Z, axis));
    float most = std::numeric_limits<float>::lowest();
    if (_kind == Kind::Box)
        most = Dot(local, _centre) + Dot(absolute(local), _half);
    else
        for (const Vector3& p : _points)
            most = std::max(most, Dot(p, local));
    return most + Dot(pose.Origin, axis);
}

void Shape::triangles(const Bounds& within, const std::function<void(const Vector3* corners)>& visit) const
{
    struct Visitor : btTriangleCallback
    {
        const std::function<void(const Vector3*)>* Visit;
        void processTriangle(btVector3* corners, int, int) override
        {
            Vector3 own[3] = {FromBullet(corners[0]), FromBullet(corners[1]), FromBullet(corners[2])};
            (*Visit)(own);
        }
    } visitor;
    visitor.Visit = &visit;
    static_cast<btScaledBvhTriangleMeshShape&>(*_exact).processAllTriangles(&visitor, ToBullet(within.Min),
                                                                            ToBullet(within.Max));
}

void Shape::AddTriangles(const Matrix& pose, const Bounds& within, std::vector<Vector3>& corners) const
{
    const auto addFan = [&](std::span<const Vector3> outline)
    {
        for (size_t i = 2; i < outline.size(); ++i)
            corners.insert(corners.end(), {pose.Point(outline[0]), pose.Point(outline[i - 1]), pose.Point(outline[i])});
    };
    if (_kind == Kind::Surface)
        return triangles(within.Transformed(inverse(pose)), [&](const Vector3* three) { addFan({three, 3}); });
    if (_kind == Kind::Hull)
    {
        const float onFace = touching * std::max(1.0f, _box.Size().Length());
        for (const ColliderContent::Face& face : _faces)
        {
            std::vector<Vector3> outline;
            for (const Vector3& point : _points)
                if (Dot(face.Normal, point) > face.Distance - onFace)
                    outline.push_back(point);
            if (outline.size() < 3)
                continue;
            const Vector3 middle = (outline[0] + outline[1] + outline[2]) / 3;
            const Vector3 along = outline[0] - middle, across = Cross(face.Normal, along);
            std::ranges::sort(outline, {},
                              [&](const Vector3& point)
                              { return std::atan2(Dot(point - middle, across), Dot(point - middle, along)); });
            addFan(outline);
        }
        return;
    }
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {_box.Min[axis], _box.Max[axis]})
        {
            Vector3 outline[] = {_box.Min, _box.Min, _box.Max, _box.Max};
            outline[1][(axis + 1) % 3] = _box.Max[(axis + 1) % 3];
            outline[3][(axis + 1) % 3] = _box.Min[(axis + 1) % 3];
            for (Vector3& corner : outline)
                corner[axis] = side;
            addFan(outline);
        }
}

namespace
{
/// Returns an axis of one of two boxes along which the first box is more than `reach` beyond the other, or zero if
/// there is none.
Vector3 sideBetween(const Bounds& box, const Matrix& pose, const Bounds& other, const Matrix& otherPose, float reach)
{
    const Vector3 half = box.Size() * 0.5f, otherHalf = other.Size() * 0.5f;
    const Vector3 way = pose.Point(box.Centre()) - otherPose.Point(other.Centre());
    const auto extent = [](const Matrix& at, const Vector3& size, const Vector3& axis)
    {
        return std::abs(Dot(at.X, axis)) * size.X + std::abs(Dot(at.Y, axis)) * size.Y +
               std::abs(Dot(at.Z, axis)) * size.Z;
    };
    for (const Vector3& axis : {pose.X, pose.Y, pose.Z, otherPose.X, otherPose.Y, otherPose.Z})
        if (const float apart = Dot(way, axis);
            std::abs(apart) - extent(pose, half, axis) - extent(otherPose, otherHalf, axis) > reach)
            return apart > 0 ? axis : -axis;
    return {};
}
} // namespace

bool Shape::Meets(const Matrix& pose, const Shape& other, const Matrix& otherPose, float reach, Vector3& axis) const
{
    Touch touch;
    if (_kind == Kind::Round)
        return other.Gap(otherPose, moved(_core, pose), _radius + reach, touch);
    if (other._kind == Kind::Round)
        return Gap(pose, moved(other._core, otherPose), other._radius + reach, touch);
    if (_kind == Kind::Surface)
        return other._kind != Kind::Surface && other.Meets(otherPose, *this, pose, reach, axis);
    btGjkEpaSolver2::sResults result;
    if (other._kind == Kind::Surface)
    {
        Matrix toOther = inverse(otherPose) * pose;
        Bounds box = BoxAt(toOther);
        box.Grow(reach);
        bool met = false;
        btTransform here = btTransform::getIdentity(),
                    there = ToBullet(toOther) * btTransform(btMatrix3x3::getIdentity(), ToBullet(_centre));
        other.triangles(box,
                        [&](const Vector3* corners)
                        {
                            if (met)
                                return;
                            btTriangleShape triangle(ToBullet(corners[0]), ToBullet(corners[1]), ToBullet(corners[2]));
                            met =
                                !btGjkEpaSolver2::Distance(static_cast<btConvexShape*>(_exact.get()), there, &triangle,
                                                           here, there.getOrigin() - ToBullet(corners[0]), result) ||
                                result.distance <= reach;
                        });
        return met;
    }
    // The axis that separated them the last time usually still does.
    if (axis != Vector3() && -reachAlong(pose, -axis) - other.reachAlong(otherPose, axis) > reach)
        return false;
    if (const Vector3 side = sideBetween(_box, pose, other._box, otherPose, reach); side != Vector3())
    {
        axis = side;
        return false;
    }
    btTransform a = ToBullet(pose), b = ToBullet(otherPose);
    a.setOrigin(ToBullet(pose.Point(_centre)));
    b.setOrigin(ToBullet(otherPose.Point(other._centre)));
    if (!btGjkEpaSolver2::Distance(static_cast<btConvexShape*>(_exact.get()), a,
                                   static_cast<btConvexShape*>(other._exact.get()), b, a.getOrigin() - b.getOrigin(),
                                   result))
        return true;
    if (result.distance <= reach)
        return true;
    axis = FromBullet(result.normal);
    return false;
}

// --- Distance ---

bool Shape::gapToBox(const Core& core, Touch& touch) const
{
    Vector3 start = core.A - _centre, way = core.B - core.A;
    // How the squared distance changes along the core. The distance first falls, then rises.
    auto slope = [&](float t)
    {
        float sum = 0;
        for (int i = 0; i < 3; ++i)
        {
            float p = start[i] + way[i] * t;
            float outside = p > _half[i] ? p - _half[i] : p < -_half[i] ? p + _half[i] : 0;
            sum += outside * way[i];
        }
        return sum;
    };
    float t = 0;
    if (float low = slope(0); low < 0)
    {
        float high = slope(1), from = 0, to = 1;
        if (high <= 0)
            t = 1;
        else
        {
            // The slope is linear between the points where the core crosses the planes of the sides.
            for (int i = 0; i < 3; ++i)
                for (float side : {-_half[i], _half[i]})
                    if (way[i] != 0)
                        if (float at = (side - start[i]) / way[i]; at > from && at < to)
                        {
                            float there = slope(at);
                            if (there < 0)
                                from = at, low = there;
                            else
                                to = at, high = there;
                        }
            t = from + (to - from) * (-low / (high - low));
        }
    }
    Vector3 p = start + way * t;
    Vector3 on = Max(-_half, Min(_half, p));
    float distance = Distance(p, on);
    if (distance > 1e-5f)
    {
        touch = {distance, on + _centre, (p - on) / distance};
        return true;
    }
    // Inside the box: leaves through the side that is nearest for the whole core.
    Vector3 end = start + way;
    float least = std::numeric_limits<float>::max();
    for (int i = 0; i < 3; ++i)
        for (float side : {-1.0f, 1.0f})
            if (float depth = _half[i] - std::min(start[i] * side, end[i] * side); depth < least)
            {
                least = depth;
                Vector3 normal;
                normal[i] = side;
                touch = {-depth, p + _centre, normal};
            }
    return true;
}

bool Shape::gapToRound(const Core& core, Touch& touch) const
{
    Vector3 mine, theirs;
    nearest(_core, core, mine, theirs);
    Vector3 way = theirs - mine;
    float distance = way.Length();
    Vector3 normal = distance > 1e-5f ? way / distance : Vector3::Up();
    touch = {distance - _radius, mine + normal * _radius, normal};
    return true;
}

bool Shape::gapToHull(const Core& core, Touch& touch) const
{
    btTriangleShape line(ToBullet(core.A - _centre), ToBullet(core.B - _centre), ToBullet(core.B - _centre));
    btTransform here = btTransform::getIdentity();
    btGjkEpaSolver2::sResults result;
    if (btGjkEpaSolver2::Distance(&line, here, static_cast<btConvexShape*>(_exact.get()), here,
                                  ToBullet((core.A + core.B) / 2 - _centre), result) &&
        result.distance > 1e-4f)
    {
        touch = {float(result.distance), FromBullet(result.witnesses[1]) + _centre, FromBullet(result.normal)};
        return true;
    }
    float least = std::numeric_limits<float>::max();
    for (const ColliderContent::Face& face : _faces)
        if (float depth = face.Distance - std::min(Dot(core.A, face.Normal), Dot(core.B, face.Normal)); depth < least)
            least = depth, touch = {-depth, (core.A + core.B) / 2, face.Normal};
    return !_faces.empty();
}

bool Shape::Gap(const Matrix& pose, const Core& core, float within, Touch& touch) const
{
    Matrix toLocal = inverse(pose);
    Core local = moved(core, toLocal);
    Bounds around;
    around.Add(local.A);
    around.Add(local.B);
    around.Grow(within + touching);
    if (!around.Overlaps(_box))
        return false;
    bool found = false;
    switch (_kind)
    {
    case Kind::Box:
        found = gapToBox(local, touch);
        break;
    case Kind::Round:
        found = gapToRound(local, touch);
        break;
    case Kind::Hull:
        found = gapToHull(local, touch);
        break;
    case Kind::Surface:
        triangles(around,
                  [&](const Vector3* corners)
                  {
                      Touch gap;
                      if (gapToTriangle(corners, local, gap) && (!found || gap.Distance < touch.Distance))
                          found = true, touch = gap;
                  });
        break;
    }
    if (!found || touch.Distance > within)
        return false;
    touch.Point = pose.Point(touch.Point);
    touch.Normal = pose.Direction(touch.Normal);
    return true;
}

// --- Casts ---

bool Shape::MeetsSweep(const Matrix& pose, const Core& core, float radius, const Vector3& direction, float length,
                       Start start, Touch& touch) const
{
    Matrix toLocal = inverse(pose);
    Core local = moved(core, toLocal);
    Vector3 way = toLocal.Direction(direction);
    bool met = false;
    if (_kind == Kind::Surface)
    {
        Bounds swept;
        for (const Vector3& p : {local.A, local.B, local.A + way * length, local.B + way * length})
            swept.Add(p);
        swept.Grow(radius + touching);
        triangles(swept,
                  [&](const Vector3* corners)
                  {
                      Touch one;
                      float most = met ? touch.Distance : length;
                      auto gap = [&](const Vector3& by, Touch& at) { return gapToTriangle(corners, local + by, at); };
                      if (advance(gap, radius, way, most, start, one) && (!met || one.Distance < touch.Distance))
                          met = true, touch = one;
                  });
    }
    else
        met = advance(
            [&](const Vector3& by, Touch& at)
            {
                return _kind == Kind::Box     ? gapToBox(local + by, at)
                       : _kind == Kind::Round ? gapToRound(local + by, at)
                                              : gapToHull(local + by, at);
            },
            radius, way, length, start, touch);
    if (!met)
        return false;
    touch.Point = pose.Point(touch.Point);
    touch.Normal = pose.Direction(touch.Normal);
    return true;
}

bool Shape::MeetsRay(const Matrix& pose, const Ray& ray, float length, Touch& touch) const
{
    Matrix toLocal = inverse(pose);
    Vector3 from = toLocal.Point(ray.Origin), way = toLocal.Direction(ray.Direction);
    float enter = 0, leave = length;
    Vector3 normal;
    auto cut = [&](const Vector3& outwards, float distance)
    {
        float towards = Dot(way, outwards), above = Dot(from, outwards) - distance;
        if (std::abs(towards) < 1e-9f)
            return above <= 0;
        float at = -above / towards;
        if (towards > 0)
            leave = std::min(leave, at);
        else if (at > enter || (at == enter && normal == Vector3()))
            enter = at, normal = outwards;
        return enter <= leave;
    };
    switch (_kind)
    {
    case Kind::Box:
        for (int i = 0; i < 3; ++i)
        {
            Vector3 outwards;
            outwards[i] = 1;
            if (!cut(outwards, _centre[i] + _half[i]) || !cut(-outwards, _half[i] - _centre[i]))
                return false;
        }
        break;
    case Kind::Hull:
        for (const ColliderContent::Face& face : _faces)
            if (!cut(face.Normal, face.Distance))
                return false;
        break;
    case Kind::Round:
    {
        auto gap = [&](const Vector3& by, Touch& at) { return gapToRound({from + by, from + by}, at); };
        Touch start;
        gap({}, start);
        if (start.Distance <= 0 || !advance(gap, 0, way, length, Start::Approaching, touch))
            return false;
        enter = touch.Distance, normal = touch.Normal;
        break;
    }
    case Kind::Surface:
    {
        struct Nearest : btTriangleRaycastCallback
        {
            using btTriangleRaycastCallback::btTriangleRaycastCallback;
            btVector3 Normal;
            btScalar reportHit(const btVector3& normal, btScalar fraction, int, int) override
            {
                Normal = normal;
                return fraction;
            }
        };
        auto unscaled = [&](const Vector3& v) { return btVector3(v.X / _scale.X, v.Y / _scale.Y, v.Z / _scale.Z); };
        btVector3 start = unscaled(from), end = unscaled(from + way * length);
        Nearest nearest(start, end);
        static_cast<btBvhTriangleMeshShape*>(_content->Tree.get())->performRaycast(&nearest, start, end);
        if (nearest.m_hitFraction >= 1)
            return false;
        enter = nearest.m_hitFraction * length;
        normal = FromBullet(unscaled(FromBullet(nearest.Normal))).Unit();
        break;
    }
    }
    if (normal == Vector3()) // the ray starts inside
        return false;
    touch = {enter, ray.At(enter), pose.Direction(normal)};
    return true;
}

} // namespace tarnwick
