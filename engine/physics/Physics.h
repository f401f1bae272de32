#pragma once
#include "engine/physics/Cast.h"
#include "engine/physics/Contact.h"
#include "engine/world/System.h"
#include <memory>
#include <span>
#include <vector>

namespace tarnwick
{

class Space;

/// Steps bodies, answers casts, and tells components who meets whom. Colliders stand where their transforms are before
/// each step and each cast. Whatever comes in a list comes in a stable order: by distance where there is one, then by
/// creation.
class Physics : public System
{
public:
    Physics();
    ~Physics() override;

    static constexpr Vector3 UsualGravity{0, -9.81f, 0};
    Vector3 Gravity = UsualGravity;

    /// The nearest hit; none reads as false.
    Hit First(const Cast& cast);
    /// Fills the buffer in the cast's order, one hit a collider, and says how many there are. When it is too small the
    /// farthest are dropped.
    int All(const Cast& cast, std::span<Hit> into);

    /// The surfaces of the solid colliders in these layers that reach into a box and that nothing can push: three
    /// corners a triangle, facing either way. Balls and capsules count as their boxes.
    std::vector<Vector3> FixedTriangles(const Bounds& box, uint32_t layers);

    void OnSolve() override;
    void OnReport() override;

private:
    friend class Collider;
    friend class RigidBody;
    friend class CharacterCapsule;
    std::unique_ptr<Space> _space;
    std::vector<Hit> _hits;
};

} // namespace tarnwick
