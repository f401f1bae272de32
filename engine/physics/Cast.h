#pragma once
#include "engine/base/Bounds.h"
#include <cstdint>
#include <limits>

namespace tarnwick
{

class Collider;
class Object;
class RigidBody;

/// A ray, a line or a moving ball to be tested against the world; see Physics::First and Physics::All.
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
    /// Of length one.
    Vector3 Direction{0, 0, 1};
    float Length = Unlimited;
    /// Above zero a ball moves along the ray.
    float Radius = 0;
    /// A bit a layer; see Layers::Mask.
    uint32_t Layers = 0xFFFFFFFFu;
    bool Triggers = false;
    bool Farthest = false;
};

/// Where a ray meets a plane. False when it runs along the plane, with distance 0, or away from it, with a distance
/// below zero.
inline bool RayMeetsPlane(const Ray& ray, const Vector3& point, const Vector3& normal, float& distance)
{
    float towards = Dot(ray.Direction, normal);
    distance = std::abs(towards) < 1e-6f ? 0 : Dot(point - ray.Origin, normal) / towards;
    return distance > 0;
}

/// What a cast met. Its pointers are good until the end of the frame.
struct Hit
{
    /// How far the ray or ball went; 0 for a ball that starts inside, whose point and normal then only say roughly
    /// where.
    float Distance = 0;
    Vector3 Point;
    /// Out of what was met.
    Vector3 Normal;
    Collider* Who = nullptr;
    /// The body that the collider belongs to, or null.
    RigidBody* Body = nullptr;
    bool IsTrigger = false;

    Object& What() const;
    explicit operator bool() const { return Who != nullptr; }
};

} // namespace tarnwick
