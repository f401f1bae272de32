#pragma once
#include "engine/physics/Collider.h"
#include <span>

namespace tarnwick
{

class ColliderContent;
class Mesh;

/// A shape made of triangles, for scenery, or the convex hull of a set of points, for moving objects. Without content,
/// it collides with nothing.
class MeshCollider : public Collider
{
public:
    static void Describe(TypeOf<MeshCollider>& type);

    /// May be the same mesh that is drawn. If its content changes, assign it again to update the collider.
    const std::shared_ptr<Mesh>& Source() const { return _mesh; }
    void SetMesh(std::shared_ptr<Mesh> mesh);
    /// If true, the shape is the convex hull of the mesh's points. Only convex shapes can move as solid bodies.
    bool IsConvex() const { return _convex; }
    void SetConvex(bool convex);

    /// Uses the hull of these points, in the object's space, instead of a mesh. No points mean no hull. Fewer than four
    /// points, or points in one plane, are allowed.
    void SetHull(std::span<const Vector3> points);
    /// Uses a hull that other colliders may share.
    void ShareHull(std::shared_ptr<ColliderContent> hull);
    /// Uses these triangles instead of a mesh.
    void SetTriangles(std::span<const Vector3> points, std::span<const uint32_t> triangles);

protected:
    std::shared_ptr<Shape> MakeShape(const Vector3& scale) const override;

private:
    void takeMesh();

    std::shared_ptr<Mesh> _mesh;
    bool _convex = false;
    std::shared_ptr<ColliderContent> _content; // shared by copies
};

} // namespace tarnwick
