#include "engine/physics/RigidBody.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Solver.h"
#include "engine/world/App.h"
#include <btBulletDynamicsCommon.h>

namespace tarnwick
{

RigidBody::~RigidBody() = default;

void RigidBody::Describe(TypeOf<RigidBody>& type)
{
    type.Field("IsKinematic", &RigidBody::_isKinematic);
    type.Field("UsesGravity", &RigidBody::_usesGravity);
    type.Field("Mass", &RigidBody::_mass).AtLeast(0.0001);
    type.Field("Drag", &RigidBody::_drag).AtLeast(0);
    type.Field("AngularDrag", &RigidBody::_angularDrag).AtLeast(0);
    type.Field("Frozen", &RigidBody::_frozen).Range(0, FreezesAll);
}

void RigidBody::OnEnabled()
{
    Physics* physics = App::Current().Find<Physics>();
    if (!physics)
        return;
    _space = physics->_space.get();
    _space->Add(*this);
    Self().Follow(*this);
    SetVelocity(_velocity);
    SetAngularVelocity(_angularVelocity);
}

void RigidBody::OnDisabled()
{
    if (!_body)
        return;
    _velocity = _angularVelocity = {};
    Self().Unfollow(*this);
    _space->Remove(*this);
}

void RigidBody::OnPoseChanged()
{
    if (_space->Writing != _body)
        _body->Moved = true;
}

void RigidBody::changed()
{
    if (!_body)
        return;
    _body->MassChanged = true;
    Solver::Wake(*_body);
}

void RigidBody::SetKinematic(bool kinematic)
{
    if (_isKinematic == kinematic)
        return;
    _isKinematic = kinematic;
    halt();
    if (_body)
        _space->KindChanged(*_body);
    changed();
}

void RigidBody::halt()
{
    _velocity = _angularVelocity = {};
    if (!_body)
        return;
    _body->Rigid->setLinearVelocity({0, 0, 0});
    _body->Rigid->setAngularVelocity({0, 0, 0});
    _body->Rigid->clearForces();
}

void RigidBody::SetGravity(bool uses)
{
    _usesGravity = uses;
    WakeUp();
}

void RigidBody::SetMass(float mass)
{
    _mass = std::max(mass, 0.0001f);
    changed();
}

void RigidBody::SetFrozen(uint32_t axes)
{
    if (_frozen == axes)
        return;
    _frozen = axes;
    changed();
    if (_body)
        _space->Settle(*_body); // a push may follow immediately
}

Vector3 RigidBody::Velocity() const { return _body ? FromBullet(_body->Rigid->getLinearVelocity()) : _velocity; }

void RigidBody::SetVelocity(const Vector3& velocity)
{
    if (_isKinematic || !velocity.IsFinite())
        return;
    _velocity = velocity;
    if (!_body)
        return;
    _body->Rigid->setLinearVelocity(ToBullet(velocity) * _body->Rigid->getLinearFactor());
    if (velocity != Vector3())
        WakeUp();
}

Vector3 RigidBody::AngularVelocity() const
{
    return _body ? FromBullet(_body->Rigid->getAngularVelocity()) : _angularVelocity;
}

void RigidBody::SetAngularVelocity(const Vector3& velocity)
{
    if (_isKinematic || !velocity.IsFinite())
        return;
    _angularVelocity = velocity;
    if (!_body)
        return;
    _body->Rigid->setAngularVelocity(ToBullet(velocity) * _body->Rigid->getAngularFactor());
    if (velocity != Vector3())
        WakeUp();
}

void RigidBody::AddForce(const Vector3& force) { AddForceAt(force, CentreOfMass()); }

void RigidBody::AddForceAt(const Vector3& force, const Vector3& point)
{
    if (!_body || _isKinematic || !force.IsFinite() || !point.IsFinite())
        return;
    _body->Rigid->applyForce(ToBullet(force), ToBullet(point - CentreOfMass()));
    WakeUp();
}

void RigidBody::AddTorque(const Vector3& torque)
{
    if (!_body || _isKinematic || !torque.IsFinite())
        return;
    _body->Rigid->applyTorque(ToBullet(torque));
    WakeUp();
}

Vector3 RigidBody::CentreOfMass() const
{
    if (!_body)
        return Position();
    _space->Settle(*_body);
    return Position() + Rotation() * _body->Frame.Origin;
}

bool RigidBody::IsAsleep() const { return _body && _body->Asleep; }

void RigidBody::Sleep()
{
    if (!_body || _isKinematic)
        return;
    _space->Settle(*_body); // otherwise, pending changes would wake it up again
    halt();
    _body->Asleep = true;
    _body->AtRest = 1;
}

void RigidBody::WakeUp()
{
    if (_body)
        Solver::Wake(*_body);
}

} // namespace tarnwick
