#pragma once
#include "engine/base/Vector.h"
#include "engine/describe/Asset.h"
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// The content of a MeshCollider, before scaling: triangles, or the corners and faces of a convex hull. Copies of a
/// collider share it.
class ColliderContent : public Asset
{
public:
    struct Face
    {
        Vector3 Normal;
        float Distance;
    };
    static std::shared_ptr<ColliderContent> Hull(std::span<const Vector3> points);
    static std::shared_ptr<ColliderContent> Surface(std::span<const Vector3> points,
                                                    std::span<const uint32_t> triangles);

    bool IsHull() const { return Triangles.empty(); }

    std::vector<Vector3> Points;
    std::vector<Face> Faces;
    /// The fraction of its bounding box that a hull fills.
    float Fill = 0;
    std::vector<uint32_t> Triangles;
    /// The physics library's search tree for the triangles.
    std::shared_ptr<void> Tree;
};

} // namespace tarnwick
