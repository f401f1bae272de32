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

/// Simulates rigid bodies, performs casts, and notifies components when colliders meet. Colliders are moved to their
/// transforms before each step and each cast. All lists have a stable order: by distance, if there is one, then by
/// creation.
class Physics : public System
{
public:
    Physics();
    ~Physics() override;

    static constexpr Vector3 UsualGravity{0, -9.81f, 0};
    Vector3 Gravity = UsualGravity;

    /// Returns the nearest hit. If there is none, the result converts to false.
    Hit First(const Cast& cast);
    /// Returns all hits in the cast's order, one per collider. They are stored in the buffer. If it is too small, the
    /// farthest hits are dropped.
    std::span<const Hit> All(const Cast& cast, std::span<Hit> into);

    /// Returns the surfaces of the solid colliders in these layers that extend into a box and cannot be pushed. There
    /// are three corners per triangle; triangles may face either way. Spheres and capsules are returned as their
    /// bounding boxes.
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
