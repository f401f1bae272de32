#pragma once
#include "engine/base/Vector.h"
#include <span>

namespace tarnwick
{

class Collider;
class RigidBody;

/// Where two solid colliders touch.
struct ContactPoint
{
    Vector3 Point;
    /// Away from the other collider.
    Vector3 Normal;
};

/// Two solid colliders that touch, as one side sees it. Handed to the components on the collider's own object and on
/// the object that holds its rigid body. Good only inside the callback.
struct Contact
{
    Collider& Own;
    Collider& Other;
    /// The other's body; null for level geometry.
    RigidBody* OtherBody;
    /// May be empty, and is when the contact ends.
    std::span<const ContactPoint> Points;
};

} // namespace tarnwick
