#pragma once
#include "engine/physics/Collider.h"
#include <span>

namespace tarnwick
{

class ColliderContent;
class Mesh;

/// A shape made of triangles, for scenery, or the convex hull around points, for what moves. Without content it meets
/// nothing.
class MeshCollider : public Collider
{
public:
    static void Describe(TypeOf<MeshCollider>& type);

    /// It may be the drawn one. New content in it is seen when it is assigned again.
    const std::shared_ptr<Mesh>& Source() const { return _mesh; }
    void SetMesh(std::shared_ptr<Mesh> mesh);
    /// Convex: the hull around the mesh's points. Only convex ones can move as solid bodies.
    bool IsConvex() const { return _convex; }
    void SetConvex(bool convex);

    /// The hull around points in the space of its object, in place of a mesh; none for no points. Fewer than four, or
    /// flat ones, are legal.
    void SetHull(std::span<const Vector3> points);
    /// A hull that other colliders may use as well.
    void ShareHull(std::shared_ptr<ColliderContent> hull);
    /// Triangles in place of a mesh.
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
