/*
 * Each setter stores its value before calling ShapeChanged, and MakeShape builds the sphere from
 * the centre and radius held at that time.
 */
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Shape.h"

namespace tarnwick
{

void SphereCollider::Describe(TypeOf<SphereCollider>& type)
{
    type.Base<Collider>();
    type.Field("Centre", &SphereCollider::_centre);
    type.Field("Radius", &SphereCollider::_radius).AtLeast(0);
}

void SphereCollider::SetCentre(const Vector3& centre)
{
    _centre = centre;
    ShapeChanged();
}

void SphereCollider::SetRadius(float radius)
{
    _radius = radius;
    ShapeChanged();
}

std::shared_ptr<Shape> SphereCollider::MakeShape(const Vector3& scale) const
{
    Vector3 centre = Scale(_centre, scale);
    // Both end points coincide, and absolute values keep mirrored scales positive: radius 0.5 at
    // scale (1, -3, 2) becomes 1.5.
    return Shape::Round({centre, centre},
                        _radius * std::max({std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)}));
}

} // namespace tarnwick
