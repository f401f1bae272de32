#include "engine/physics/ColliderContent.h"
#include "engine/base/Bounds.h"
#include "engine/physics/Bullet.h"
#include <LinearMath/btConvexHullComputer.h>
#include <btBulletCollisionCommon.h>

namespace tarnwick
{

namespace
{
/// Flat hulls are made this thick, so that objects can rest on them.
constexpr float thinnest = 0.01f;

bool isFlat(std::span<const Vector3> points)
{
    // Checks the thickness with the largest tetrahedron that can be found quickly.
    Vector3 first = points[0], far = first;
    for (const Vector3& p : points)
        if (SquaredDistance(p, first) > SquaredDistance(far, first))
            far = p;
    Vector3 line = (far - first).Unit();
    Vector3 side = first;
    float widest = 0;
    for (const Vector3& p : points)
        if (float width = Cross(p - first, line).Length(); width > widest)
            widest = width, side = p;
    Vector3 normal = Cross(line, side - first).Unit();
    float highest = 0;
    for (const Vector3& p : points)
        highest = std::max(highest, std::abs(Dot(p - first, normal)));
    return highest < thinnest / 2;
}

/// Owns the data that the tree refers to.
struct TriangleTree
{
    explicit TriangleTree(const ColliderContent& content)
        : Array(int(content.Triangles.size() / 3),
                const_cast<int*>(reinterpret_cast<const int*>(content.Triangles.data())), 3 * sizeof(uint32_t),
                int(content.Points.size()), const_cast<float*>(&content.Points[0].X), sizeof(Vector3)),
          Shape(&Array, true)
    {
    }
    btTriangleIndexVertexArray Array;
    btBvhTriangleMeshShape Shape;
};
} // namespace

std::shared_ptr<ColliderContent> ColliderContent::Hull(std::span<const Vector3> points)
{
    if (points.empty())
        return nullptr;
    std::vector<Vector3> padded;
    if (isFlat(points))
    {
        for (const Vector3& p : points)
            for (int corner = 0; corner < 8; ++corner)
                padded.push_back(
                    p + Vector3(corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f) *
                            (thinnest / 2));
        points = padded;
    }
    btConvexHullComputer computer;
    computer.compute(&points[0].X, sizeof(Vector3), int(points.size()), 0, 0);
    auto content = std::make_shared<ColliderContent>();
    for (int i = 0; i < computer.vertices.size(); ++i)
        content->Points.push_back(FromBullet(computer.vertices[i]));
    Bounds box;
    Vector3 inside; // the centre of the box may be on a face: a wedge's slope passes right through it
    for (const Vector3& p : content->Points)
        box.Add(p), inside += p / static_cast<float>(content->Points.size());
    float volume = 0;
    for (int i = 0; i < computer.faces.size(); ++i)
    {
        const btConvexHullComputer::Edge* first = &computer.edges[computer.faces[i]];
        // Sums over all corners, so that the normal is correct even if three of them are almost in line.
        Vector3 normal;
        const Vector3& start = content->Points[size_t(first->getSourceVertex())];
        for (auto* edge = first->getNextEdgeOfFace(); edge != first; edge = edge->getNextEdgeOfFace())
            normal += Cross(content->Points[size_t(edge->getSourceVertex())] - start,
                            content->Points[size_t(edge->getTargetVertex())] - start);
        float length = normal.Length();
        if (length < 1e-12f)
            continue;
        normal = normal / length;
        if (Dot(normal, start - inside) < 0)
            normal = -normal;
        content->Faces.push_back({normal, Dot(normal, start)});
        volume += length * Dot(normal, start - inside) / 6; // a pyramid; the length is twice the area of its base
    }
    const Vector3 size = box.Size();
    content->Fill = volume / std::max(size.X * size.Y * size.Z, 1e-12f);
    return content;
}

std::shared_ptr<ColliderContent> ColliderContent::Surface(std::span<const Vector3> points,
                                                          std::span<const uint32_t> triangles)
{
    if (points.empty() || triangles.size() < 3)
        return nullptr;
    auto content = std::make_shared<ColliderContent>();
    content->Points.assign(points.begin(), points.end());
    for (size_t i = 0; i + 2 < triangles.size(); i += 3)
        if (triangles[i] < points.size() && triangles[i + 1] < points.size() && triangles[i + 2] < points.size())
            content->Triangles.insert(content->Triangles.end(), {triangles[i], triangles[i + 1], triangles[i + 2]});
    if (content->Triangles.empty())
        return nullptr;
    auto tree = std::make_shared<TriangleTree>(*content);
    content->Tree = std::shared_ptr<void>(tree, &tree->Shape);
    return content;
}

} // namespace tarnwick
