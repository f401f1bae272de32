#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Space;
struct Body;

/// Moves its object by forces. All solid colliders on the object and below, down to the next RigidBody, move as one
/// piece. While kinematic, it is not affected by forces; it follows its transform or parent and pushes whatever it
/// hits.
class RigidBody : public Component, private PoseFollower
{
public:
    ~RigidBody() override;
    static void Describe(TypeOf<RigidBody>& type);

    bool IsKinematic() const { return _isKinematic; }
    /// The body is at rest after any change.
    void SetKinematic(bool kinematic);
    bool UsesGravity() const { return _usesGravity; }
    void SetGravity(bool uses);
    float Mass() const { return _mass; }
    void SetMass(float mass);
    /// The rate at which it slows down by itself, per second.
    float Drag() const { return _drag; }
    float AngularDrag() const { return _angularDrag; }

    enum : uint32_t
    {
        FreezesX = 1,
        FreezesY = 2,
        FreezesZ = 4,
        FreezesPosition = 7,
        FreezesTurnX = 8,
        FreezesTurnY = 16,
        FreezesTurnZ = 32,
        FreezesTurn = 56,
        FreezesAll = 63
    };
    uint32_t Frozen() const { return _frozen; }
    void SetFrozen(uint32_t axes);

    /// Units per second. For a kinematic body, the velocity of its last movement.
    Vector3 Velocity() const;
    void SetVelocity(const Vector3& velocity);
    void AddVelocity(const Vector3& change) { SetVelocity(Velocity() + change); }
    /// Radians per second around the world's axes.
    Vector3 AngularVelocity() const;
    void SetAngularVelocity(const Vector3& velocity);
    /// Applied during the next step. For a lasting push, call it in every OnPhysicsStep.
    void AddForce(const Vector3& force);
    void AddForceAt(const Vector3& force, const Vector3& point);
    void AddTorque(const Vector3& torque);

    /// In world space.
    Vector3 CentreOfMass() const;
    bool IsAsleep() const;
    void Sleep();
    void WakeUp();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Space;
    void OnPoseChanged() override;
    void changed();
    void halt();

    bool _isKinematic = false;
    bool _usesGravity = true;
    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    uint32_t _frozen = 0;
    Vector3 _velocity, _angularVelocity; // initial values for when it is enabled
    Space* _space = nullptr;
    Body* _body = nullptr; // while enabled
};

} // namespace tarnwick
