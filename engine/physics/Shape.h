#pragma once
#include "engine/base/Bounds.h"
#include "engine/physics/ColliderContent.h"
#include <functional>
#include <memory>

class btCollisionShape;

namespace tarnwick
{

/// The middle line of a ball (both ends alike) or capsule.
struct Core
{
    Vector3 A, B;
    Core operator+(const Vector3& by) const { return {A + by, B + by}; }
};

/// The exact geometry of a collider. Scale is in its numbers already; a pose is a matrix without scale.
class Shape
{
public:
    static std::shared_ptr<Shape> Box(const Vector3& centre, const Vector3& size);
    /// A ball for equal ends.
    static std::shared_ptr<Shape> Round(const Core& core, float radius);
    static std::shared_ptr<Shape> Of(std::shared_ptr<const ColliderContent> content, const Vector3& scale);
    ~Shape();

    Bounds BoxAt(const Matrix& pose) const;
    /// Closer than `reach`? `axis` is a memory of what kept these two apart the last time.
    bool Meets(const Matrix& pose, const Shape& other, const Matrix& otherPose, float reach, Vector3& axis) const;

    struct Touch
    {
        float Distance = 0;
        Vector3 Point;
        /// Out of this shape.
        Vector3 Normal;
    };
    /// A start inside is no hit.
    bool MeetsRay(const Matrix& pose, const Ray& ray, float length, Touch& touch) const;
    /// How far a core is away, or how deep inside (below zero). Nothing when that is further than `within`.
    bool Gap(const Matrix& pose, const Core& core, float within, Touch& touch) const;
    /// Moves a ball or capsule until it touches. What touches at the start counts if `Deep` says so or it moves further
    /// in.
    enum class Start
    {
        Deep,
        Approaching
    };
    bool MeetsSweep(const Matrix& pose, const Core& core, float radius, const Vector3& direction, float length,
                    Start start, Touch& touch) const;

    /// Appends the corners of its surface in the world, three a triangle; of a mesh only those near the box.
    void AddTriangles(const Matrix& pose, const Bounds& within, std::vector<Vector3>& corners) const;

    /// Of balls and capsules.
    const Core& Line() const { return _core; }
    float Radius() const { return _radius; }

    // For the solver.
    /// Its frame lies at Middle() in the pose.
    btCollisionShape& Solid() const;
    /// The same for a loose piece, which may be rougher.
    btCollisionShape& Loose() const;
    const Vector3& Middle() const { return _centre; }
    float Volume() const;
    /// Of a unit of mass, about the axes through the middle of the box.
    Vector3 Inertia() const;
    const Bounds& OwnBox() const { return _box; }
    /// A ball that lies wholly inside; of no size for triangles.
    struct Ball
    {
        Vector3 Centre;
        float Radius = 0;
    };
    const Ball& Kernel() const { return _kernel; }

private:
    enum class Kind
    {
        Box,
        Round,
        Hull,
        Surface
    };
    Shape(Kind kind);
    bool isBoxy() const;
    float reachAlong(const Matrix& pose, const Vector3& axis) const;
    void triangles(const Bounds& within, const std::function<void(const Vector3* corners)>& visit) const;
    bool gapToBox(const Core& local, Touch& touch) const;
    bool gapToRound(const Core& local, Touch& touch) const;
    bool gapToHull(const Core& local, Touch& touch) const;

    Kind _kind;
    Vector3 _centre; // of a box; zero for what has its own points
    Vector3 _half;
    Core _core;
    float _radius = 0;
    Bounds _box;
    Ball _kernel;
    Vector3 _scale{1, 1, 1};
    std::shared_ptr<const ColliderContent> _content;
    std::vector<Vector3> _points; // of a hull, scaled
    std::vector<ColliderContent::Face> _faces;
    std::unique_ptr<btCollisionShape> _exact;         // without rounding, for distances
    mutable std::unique_ptr<btCollisionShape> _solid; // as the solver likes it, made when first needed
};

} // namespace tarnwick
