#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Vector.h"
#include "engine/world/Component.h"
#include <span>
#include <vector>

namespace tarnwick
{

/// A floor that nobody sees through: what lies wholly behind it, from where the eye is, need not be drawn. It spans x
/// and z of its object, and may have a hole. While another occluder lies in that, it is closed.
class Occluder : public Component
{
public:
    Vector2 Size{1, 1};
    Vector2 HoleCentre, HoleSize;

    static void Describe(TypeOf<Occluder>& type);
    void OnEnabled() override;
    void OnDisabled() override;

    bool Hides(const Bounds& box, const Vector3& eye) const;
    /// Looks again which holes are closed: once a frame.
    static void Update(std::span<Occluder* const> all);

private:
    bool _isOpen = false;
};

} // namespace tarnwick
