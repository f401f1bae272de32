#pragma once
#include "engine/base/Bounds.h"
#include "engine/world/Ref.h"
#include <memory>
#include <vector>

namespace tarnwick
{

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

    struct Hit
    {
        const Object* Who = nullptr;
        /// The share of the way to it.
        float Share = 1;
        /// Such a surface is not drawn, yet tells that one is inside.
        bool IsFromBehind = false;
    };
    /// The first on the way, if any.
    Hit First(const Vector3& from, const Vector3& to, bool alsoFromBehind = false) const;
    bool IsHidden(const Vector3& point, const Vector3& eye) const { return First(eye, point).Who; }
    /// Wherever one looks from there, the next surface turns its back.
    bool IsInside(const Vector3& point) const;

private:
    class Solid;
    struct Cache;
    struct Thing
    {
        Ref<MeshRenderer> Renderer;
        std::shared_ptr<const Solid> Shape;
    };
    std::vector<Thing> _things;
};

} // namespace tarnwick
