#pragma once
#include "engine/base/Vector.h"
#include <span>

namespace tarnwick
{

class Collider;
class RigidBody;

/// A point where two solid colliders touch.
struct ContactPoint
{
    Vector3 Point;
    /// Points away from the other collider.
    Vector3 Normal;
};

/// Two solid colliders that touch, from the point of view of one of them. It is passed to the components on the
/// collider's own object and on the object with its rigid body. Valid only during the callback.
struct Contact
{
    Collider& Own;
    Collider& Other;
    /// The other collider's body, or null for level geometry.
    RigidBody* OtherBody;
    /// May be empty. It always is when the contact ends.
    std::span<const ContactPoint> Points;
};

} // namespace tarnwick
