#pragma once
#include "engine/base/Bounds.h"
#include "engine/world/Ref.h"
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace tarnwick
{

class Mesh;
class MeshRenderer;
class Object;

/// Line-of-sight tests against what is drawn. Colliders do not work for this: a sign only has colliders at its posts,
/// and a wall that only stops robots hides nothing. Transparent meshes are ignored.
class DrawnThings
{
public:
    /// Collects the meshes that are currently in this area. Meshes that move later are still tested at their current
    /// position. `except` and its children are ignored.
    void Gather(const Bounds& around, uint32_t layers, const Object* except = nullptr);
    /// True if meshes that FadedThings has made transparent count as opaque.
    bool CountsFaded = false;

    struct Hit
    {
        MeshRenderer* Who = nullptr;
        /// Where the hit is on the line, from 0 (start) to 1 (end).
        float Share = 1;
        /// True if the line hit the back of a surface. Backs are not drawn, but they show that the start of the line is
        /// inside the mesh.
        bool IsFromBehind = false;
        /// The direction in which the surface faces, on the side of the line's start. Not a unit vector.
        Vector3 Normal;
    };
    /// Returns the first hit on the line; `Who` is null if there is none.
    Hit First(const Vector3& from, const Vector3& to, bool alsoFromBehind = false) const;
    /// Looks from one point to many others, and calls `visit` with the first hit on every mesh in between and the
    /// number of the line. This is much faster than looking at one point after the other.
    void EachBetween(const Vector3& from, std::span<const Vector3> to,
                     const std::function<void(size_t, const Hit&)>& visit) const;
    /// Adds every mesh between the two points to `into`, each only once. Returns false if there is none.
    bool AddAll(const Vector3& from, const Vector3& to, std::vector<MeshRenderer*>& into) const;
    bool IsHidden(const Vector3& point, const Vector3& eye) const { return First(eye, point).Who; }
    /// Returns the meshes that enclose a point, that is, where the nearest surface in every direction shows its back.
    /// Can contain a mesh more than once.
    std::vector<MeshRenderer*> Around(const Vector3& point) const;
    bool IsInside(const Vector3& point) const { return !Around(point).empty(); }
    /// Returns the subset within these bounds and layers.
    DrawnThings Those(const Bounds& within, uint32_t layers = ~0u) const;

private:
    bool hides(const MeshRenderer* renderer) const;

    class Solid;
    struct Cache;
    struct Thing
    {
        Ref<MeshRenderer> Renderer;
        /// Computed when the first line comes close.
        mutable std::shared_ptr<Solid> Shape;
        mutable const Mesh* Of;
        /// True if this mesh is hit before `hit.Share`. It then updates `hit`.
        bool Stops(const Vector3& from, const Vector3& to, bool alsoFromBehind, Hit& hit) const;
        /// The same for a mesh whose pose and box are known.
        bool Stops(const Matrix& at, const Bounds& box, const Vector3& from, const Vector3& to, bool alsoFromBehind,
                   Hit& hit) const;
    };
    std::vector<Thing> _things;
};

} // namespace tarnwick
