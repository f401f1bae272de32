#include "engine/physics/BoxCollider.h"
#include "engine/physics/Shape.h"

namespace tarnwick
{

void BoxCollider::Describe(TypeOf<BoxCollider>& type)
{
    type.Base<Collider>();
    type.Field("Centre", &BoxCollider::_centre);
    type.Field("Size", &BoxCollider::_size);
}

void BoxCollider::SetCentre(const Vector3& centre)
{
    _centre = centre;
    ShapeChanged();
}

void BoxCollider::SetSize(const Vector3& size)
{
    _size = size;
    ShapeChanged();
}

std::shared_ptr<Shape> BoxCollider::MakeShape(const Vector3& scale) const
{
    return Shape::Box(Scale(_centre, scale), Scale(_size, scale));
}

} // namespace tarnwick
