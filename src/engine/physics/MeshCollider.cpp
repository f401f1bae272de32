#include "engine/physics/MeshCollider.h"
#include "engine/physics/Shape.h"
#include "engine/render/Mesh.h"

namespace tarnwick
{

void MeshCollider::Describe(TypeOf<MeshCollider>& type)
{
    type.Base<Collider>();
    type.Field("Mesh", &MeshCollider::_mesh);
    type.Field("IsConvex", &MeshCollider::_convex);
    type.Field("Content", &MeshCollider::_content).RunTimeOnly();
    type.AfterReading(&MeshCollider::takeMesh);
}

void MeshCollider::takeMesh()
{
    _content = !_mesh    ? nullptr
               : _convex ? ColliderContent::Hull(_mesh->Positions)
                         : ColliderContent::Surface(_mesh->Positions, _mesh->Triangles);
    ShapeChanged();
}

void MeshCollider::SetMesh(std::shared_ptr<Mesh> mesh)
{
    _mesh = std::move(mesh);
    takeMesh();
}

void MeshCollider::SetConvex(bool convex)
{
    if (_convex == convex)
        return;
    _convex = convex;
    if (_mesh)
        takeMesh();
}

void MeshCollider::SetHull(std::span<const Vector3> points) { ShareHull(ColliderContent::Hull(points)); }

void MeshCollider::ShareHull(std::shared_ptr<ColliderContent> hull)
{
    _mesh = nullptr;
    _convex = true;
    _content = std::move(hull);
    ShapeChanged();
}

void MeshCollider::SetTriangles(std::span<const Vector3> points, std::span<const uint32_t> triangles)
{
    _mesh = nullptr;
    _convex = false;
    _content = ColliderContent::Surface(points, triangles);
    ShapeChanged();
}

std::shared_ptr<Shape> MeshCollider::MakeShape(const Vector3& scale) const { return Shape::Of(_content, scale); }

} // namespace tarnwick
