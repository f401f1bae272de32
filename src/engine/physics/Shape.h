#pragma once
#include "engine/base/Bounds.h"
#include "engine/physics/ColliderContent.h"
#include <functional>
#include <memory>

class btCollisionShape;

namespace tarnwick
{

/// The centre line of a capsule. For a sphere, both ends are the same.
struct Core
{
    Vector3 A, B;
    Core operator+(const Vector3& by) const { return {A + by, B + by}; }
};

/// The exact geometry of a collider. Its dimensions already include the scale; a pose is a matrix without scale.
class Shape
{
public:
    static std::shared_ptr<Shape> Box(const Vector3& centre, const Vector3& size);
    /// If both ends are the same, it is a sphere.
    static std::shared_ptr<Shape> Round(const Core& core, float radius);
    static std::shared_ptr<Shape> Of(std::shared_ptr<const ColliderContent> content, const Vector3& scale);
    ~Shape();

    Bounds BoxAt(const Matrix& pose) const;
    /// Returns true if the two shapes are closer than `reach`. `axis` remembers the axis that separated them the last
    /// time.
    bool Meets(const Matrix& pose, const Shape& other, const Matrix& otherPose, float reach, Vector3& axis) const;

    struct Touch
    {
        float Distance = 0;
        Vector3 Point;
        /// Points out of this shape.
        Vector3 Normal;
    };
    /// A ray that starts inside does not hit.
    bool MeetsRay(const Matrix& pose, const Ray& ray, float length, Touch& touch) const;
    /// Finds how far away a core is, or how deep inside (below zero). Returns false if the distance is more than
    /// `within`.
    bool Gap(const Matrix& pose, const Core& core, float within, Touch& touch) const;
    /// Moves a sphere or capsule until it touches. If it already touches at the start, that is a hit if it moves
    /// further in or, with `Deep`, if it starts inside.
    enum class Start
    {
        Deep,
        Approaching
    };
    bool MeetsSweep(const Matrix& pose, const Core& core, float radius, const Vector3& direction, float length,
                    Start start, Touch& touch) const;

    /// Appends the corners of the surface in world space, three per triangle. For a mesh, only triangles near the box
    /// are added.
    void AddTriangles(const Matrix& pose, const Bounds& within, std::vector<Vector3>& corners) const;

    /// For spheres and capsules.
    const Core& Line() const { return _core; }
    float Radius() const { return _radius; }

    // For the solver.
    /// The shape that the solver uses. Its origin is at Middle() in the pose.
    btCollisionShape& Solid() const;
    /// The same for a freely moving object, for which the shape may be simpler.
    btCollisionShape& Loose() const;
    const Vector3& Middle() const { return _centre; }
    float Volume() const;
    /// For a mass of one, around the axes through the centre of the box.
    Vector3 Inertia() const;
    const Bounds& OwnBox() const { return _box; }
    /// A sphere that is completely inside the shape. Its radius is 0 for triangles.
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
    Vector3 _centre; // of a box; zero for shapes with their own points
    Vector3 _half;
    Core _core;
    float _radius = 0;
    Bounds _box;
    Ball _kernel;
    Vector3 _scale{1, 1, 1};
    std::shared_ptr<const ColliderContent> _content;
    std::vector<Vector3> _points; // of a hull, scaled
    std::vector<ColliderContent::Face> _faces;
    std::unique_ptr<btCollisionShape> _exact;         // without margin, for distances
    mutable std::unique_ptr<btCollisionShape> _solid; // as the solver needs it; created on first use
};

} // namespace tarnwick
