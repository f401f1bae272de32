#pragma once
#include "engine/base/Bounds.h"
#include <cstdint>
#include <limits>

namespace tarnwick
{

class Collider;
class Object;
class RigidBody;

/// A ray, a line segment or a moving sphere to test against the world. See Physics::First and Physics::All.
///   Cast::Along(eye, forward, 50).In(mask)
///   Cast::Between(hilt, tip).WithTriggers()
///   Cast::Along(hip, -Vector3::Up(), 2).Ball(0.3f).FarthestFirst()
struct Cast
{
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    static Cast Along(const Vector3& from, const Vector3& direction, float length = Unlimited)
    {
        return {from, direction.Unit(), length};
    }
    static Cast Between(const Vector3& from, const Vector3& to)
    {
        return {from, (to - from).Unit(), Distance(from, to)};
    }
    Cast& In(uint32_t layers) { return Layers = layers, *this; }
    Cast& Ball(float radius) { return Radius = radius, *this; }
    Cast& WithTriggers(bool with = true) { return Triggers = with, *this; }
    Cast& FarthestFirst() { return Farthest = true, *this; }

    Vector3 From;
    /// A unit vector.
    Vector3 Direction{0, 0, 1};
    float Length = Unlimited;
    /// If above zero, a sphere of this radius moves along the ray.
    float Radius = 0;
    /// One bit per layer; see Layers::Mask.
    uint32_t Layers = 0xFFFFFFFFu;
    bool Triggers = false;
    bool Farthest = false;
};

/// Returns true if the ray hits the plane. Otherwise, `distance` is 0 if the ray is parallel to the plane, or negative
/// if it points away from it.
inline bool RayMeetsPlane(const Ray& ray, const Vector3& point, const Vector3& normal, float& distance)
{
    float towards = Dot(ray.Direction, normal);
    distance = std::abs(towards) < 1e-6f ? 0 : Dot(point - ray.Origin, normal) / towards;
    return distance > 0;
}

/// The result of a cast. Its pointers are valid until the end of the frame.
struct Hit
{
    /// How far the ray or sphere travelled. 0 for a sphere that starts inside a collider; its point and normal are then
    /// only approximate.
    float Distance = 0;
    Vector3 Point;
    /// Points out of the collider that was hit.
    Vector3 Normal;
    Collider* Who = nullptr;
    /// The body that the collider belongs to, or null.
    RigidBody* Body = nullptr;
    bool IsTrigger = false;

    Object& What() const;
    explicit operator bool() const { return Who != nullptr; }
};

} // namespace tarnwick
