#pragma once
#include "engine/base/Bounds.h"
#include "engine/world/Ref.h"
#include <memory>
#include <vector>

namespace tarnwick
{

class Mesh;
class MeshRenderer;
class Object;

/// Lines of sight among what is drawn. Colliders won't do for that: a sign has one at its posts alone, and a wall that
/// only robots feel hides nobody. What one sees through is left out.
class DrawnThings
{
public:
    /// Looks which there are now; whatever moves later is still found where it is then. `except` hides nobody, nor does
    /// what it carries.
    void Gather(const Bounds& around, uint32_t layers, const Object* except = nullptr);
    /// As if FadedThings had not faded any.
    bool CountsFaded = false;

    struct Hit
    {
        MeshRenderer* Who = nullptr;
        /// The share of the way to it.
        float Share = 1;
        /// Such a surface is not drawn, yet tells that one is inside.
        bool IsFromBehind = false;
    };
    /// The first on the way, if any.
    Hit First(const Vector3& from, const Vector3& to, bool alsoFromBehind = false) const;
    /// Adds whatever stands between them, each once. False for nothing.
    bool AddAll(const Vector3& from, const Vector3& to, std::vector<MeshRenderer*>& into) const;
    bool IsHidden(const Vector3& point, const Vector3& eye) const { return First(eye, point).Who; }
    /// In what a point lies: wherever one looks from there, the next surface turns its back. May name a thing twice.
    std::vector<MeshRenderer*> Around(const Vector3& point) const;
    bool IsInside(const Vector3& point) const { return !Around(point).empty(); }
    /// Fewer of them.
    DrawnThings Those(const Bounds& within, uint32_t layers = ~0u) const;

private:
    bool hides(const MeshRenderer* renderer) const;

    class Solid;
    struct Cache;
    struct Thing
    {
        Ref<MeshRenderer> Renderer;
        /// Worked out when the first line comes near.
        mutable std::shared_ptr<Solid> Shape;
        mutable const Mesh* Of;
        /// Before the share of the way in `hit`, which it then changes.
        bool Stops(const Vector3& from, const Vector3& to, bool alsoFromBehind, Hit& hit) const;
    };
    std::vector<Thing> _things;
};

} // namespace tarnwick
