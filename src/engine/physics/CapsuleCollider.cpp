#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Shape.h"

namespace tarnwick
{

void CapsuleCollider::Describe(TypeOf<CapsuleCollider>& type)
{
    type.Base<Collider>();
    type.Field("Centre", &CapsuleCollider::_centre);
    type.Field("Radius", &CapsuleCollider::_radius).AtLeast(0);
    type.Field("Height", &CapsuleCollider::_height).AtLeast(0);
    type.Field("Along", &CapsuleCollider::_along);
}

std::shared_ptr<Shape> CapsuleCollider::MakeShape(const Vector3& scale) const
{
    int along = static_cast<int>(_along);
    Vector3 size(std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z));
    float radius = _radius * std::max(size[(along + 1) % 3], size[(along + 2) % 3]);
    Vector3 half;
    half[along] = std::max(0.0f, _height * size[along] / 2 - radius);
    Vector3 centre = Scale(_centre, scale);
    return Shape::Round({centre - half, centre + half}, radius);
}

} // namespace tarnwick
