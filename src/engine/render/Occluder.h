#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Vector.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include <span>
#include <vector>

namespace tarnwick
{

/// An opaque floor. Anything that is completely behind it, as seen from the camera, need not be drawn. It extends along
/// the x and z axes of its object and may have a hole. The hole counts as closed while another occluder is level with
/// the floor in it.
class Occluder : public Component
{
public:
    Vector2 Size{1, 1};
    Vector2 HoleCentre, HoleSize;

    static void Describe(TypeOf<Occluder>& type);
    void OnEnabled() override;
    void OnDisabled() override;

    bool Hides(const Bounds& box, const Vector3& eye) const;
    /// Updates which holes are closed. Called once per frame.
    static void Update(std::span<Occluder* const> all);

private:
    bool _isOpen = false;
};

} // namespace tarnwick
