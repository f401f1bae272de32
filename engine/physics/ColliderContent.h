#pragma once
#include "engine/base/Vector.h"
#include "engine/describe/Asset.h"
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// What a MeshCollider is made of, before any scale: triangles, or the corners and faces of a hull. Shared by copies.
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
    /// How much of its box a hull takes.
    float Fill = 0;
    std::vector<uint32_t> Triangles;
    /// The library's search tree over the triangles.
    std::shared_ptr<void> Tree;
};

} // namespace tarnwick
