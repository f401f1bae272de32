#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"
#include "engine/world/App.h"

namespace tarnwick
{

Collider::~Collider() = default;

void Collider::Describe(TypeOf<Collider>& type)
{
    type.Field("IsTrigger", &Collider::_isTrigger);
    type.Field("Friction", &Collider::Friction).AtLeast(0);
    type.Field("Bounce", &Collider::Bounce).Range(0, 1);
}

void Collider::SetTrigger(bool trigger)
{
    if (_isTrigger == trigger)
        return;
    _isTrigger = trigger;
    OnPoseChanged();
}

void Collider::SetTriggersBelow(Object& root, bool trigger)
{
    for (Collider* collider : root.AllBelow<Collider>(Look::Everywhere))
        collider->SetTrigger(trigger);
}

void Collider::SetEnabledBelow(Object& root, bool enabled)
{
    for (Collider* collider : root.AllBelow<Collider>(Look::Everywhere))
        collider->SetEnabled(enabled);
}

const std::shared_ptr<Shape>& Collider::shapeAt(const Vector3& scale) const
{
    // The scale of a rotating object varies slightly due to rounding.
    if (!_shapeIsRight || SquaredDistance(scale, _shapeScale) > 1e-8f * scale.SquaredLength())
    {
        _shape = MakeShape(scale);
        _shapeScale = scale;
        _shapeIsRight = true;
    }
    return _shape;
}

Bounds Collider::Box() const
{
    Matrix pose;
    Vector3 scale = Space::TakeScale(Self(), pose);
    const std::shared_ptr<Shape>& shape = shapeAt(scale);
    return shape ? shape->BoxAt(pose) : Bounds();
}

bool Collider::RayMeetsBox(const Ray& ray, float& distance) const
{
    Bounds box = Box();
    distance = 0;
    float leave = std::numeric_limits<float>::max();
    return !box.IsEmpty() && Space::Clip(ray, box, distance, leave) && distance > 0;
}

Found<RigidBody> Collider::Body() const
{
    for (const Object* at = &Self(); at; at = at->Parent())
        if (RigidBody* body = at->Find<RigidBody>(); body && body->IsEnabled())
            return body;
    return {};
}

void Collider::ShapeChanged()
{
    _shapeIsRight = false;
    OnPoseChanged();
}

void Collider::OnEnabled()
{
    Physics* physics = App::Current().Find<Physics>();
    if (!physics)
        return;
    _space = physics->_space.get();
    _space->Add(*this);
    Self().Follow(*this);
}

void Collider::OnDisabled()
{
    if (!_proxy)
        return;
    Self().Unfollow(*this);
    _space->Remove(*this);
}

void Collider::OnPoseChanged()
{
    if (_proxy)
        _space->Changed(*_proxy);
}

void Collider::OnParentChanged()
{
    if (!_proxy)
        return;
    _proxy->ParentChanged = true;
    _space->Changed(*_proxy);
}

} // namespace tarnwick
