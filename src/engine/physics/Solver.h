#pragma once
#include "engine/physics/Space.h"

namespace tarnwick
{

/// Simulates how solid bodies fall, collide and come to rest. It knows nothing of layers or callbacks; Space decides
/// which colliders can touch.
class Solver
{
public:
    Solver();
    ~Solver();

    void Make(Body& body);
    /// Updates the mass, the centre of mass, the frozen axes, and whether the body moves at all.
    void TakeMass(Body& body);
    /// Call this after the object's pose was set from outside. A kinematic body gets the velocity that matches the
    /// movement.
    void TakePose(Body& body, float seconds);
    static void Wake(Body& body);
    /// Moves the body without changing its velocity.
    static void Shift(Body& body, const Vector3& by);

    /// Finds the contact points of two solid colliders.
    void Collide(Pair& pair);
    void Forget(Pair& pair);
    bool Touch(const Pair& pair) const;
    void Points(const Pair& pair, std::vector<ContactPoint>& awayFromB) const;

    /// Adds the body's pairs with other solid colliders to the list of pairs to be checked.
    static void Heat(Body& body, std::vector<Pair*>& hot);
    void Solve(std::span<const std::unique_ptr<Body>> bodies, std::vector<Pair*>& hot, const Vector3& gravity,
               float seconds);
    /// Returns the object's pose according to the solver.
    static void PoseOf(const Body& body, Vector3& position, Quaternion& rotation);

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

} // namespace tarnwick
