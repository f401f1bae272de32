#pragma once
#include "engine/physics/Space.h"

namespace tarnwick
{

/// Lets solid bodies fall, collide and come to rest. Knows nothing of layers or callbacks: Space says who may touch
/// whom.
class Solver
{
public:
    Solver();
    ~Solver();

    void Make(Body& body);
    /// Mass, centre of mass, what is frozen, and whether it moves at all.
    void TakeMass(Body& body);
    /// After somebody wrote the object's pose; a kinematic one gets the velocity that this took.
    void TakePose(Body& body, float seconds);
    static void Wake(Body& body);
    /// Keeps its velocity.
    static void Shift(Body& body, const Vector3& by);

    /// Looks where two solid colliders touch.
    void Collide(Pair& pair);
    void Forget(Pair& pair);
    bool Touch(const Pair& pair) const;
    void Points(const Pair& pair, std::vector<ContactPoint>& awayFromB) const;

    /// Adds its pairs with other solid colliders to those that have to be looked at.
    static void Heat(Body& body, std::vector<Pair*>& hot);
    void Solve(std::span<const std::unique_ptr<Body>> bodies, std::vector<Pair*>& hot, const Vector3& gravity,
               float seconds);
    /// The object's pose, as the solver has it.
    static void PoseOf(const Body& body, Vector3& position, Quaternion& rotation);

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

} // namespace tarnwick
