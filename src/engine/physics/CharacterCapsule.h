#pragma once
#include "engine/physics/Collider.h"
#include "engine/world/Layers.h"

namespace tarnwick
{

/// A collider that a capsule touched while it moved. A concave collider is reported once for each side that was
/// touched.
struct CapsuleTouch
{
    Collider& Other;
    Vector3 Point;
    /// Points out of the other collider.
    Vector3 Normal;
    /// The direction in which the capsule was supposed to move; a unit vector, or zero.
    Vector3 Direction;
};

/// Implemented by components on the capsule's object. CharacterCapsule::Move calls it for each collider that the
/// capsule touches, before it returns.
class HearsCapsule
{
public:
    virtual ~HearsCapsule() = default;
    virtual void OnCapsuleTouch(const CapsuleTouch& touch) = 0;
};

/// An upright capsule that moves where it is told to. It slides along walls, climbs steps and stops at slopes that are
/// too steep. It has no gravity and no velocity of its own. For all other objects it is a solid collider.
class CharacterCapsule : public Collider
{
public:
    static void Describe(TypeOf<CharacterCapsule>& type);

    /// The sides that touched something.
    struct Touched
    {
        bool Sides = false, Above = false, Below = false;
    };
    /// Moves the object at once, as far as solid colliders allow. Does nothing while disabled.
    Touched Move(const Vector3& displacement);

    /// The layers that stop it. Only those that its own layer collides with have an effect.
    uint32_t StoppedBy = Layers::Everything;
    /// The highest step that it climbs automatically.
    float StepHeight = 1;
    /// In degrees. On steeper ground, the capsule slides down and cannot walk up.
    float SteepestSlope = 45;
    /// Something that would penetrate the capsule by less than this does not stop it, so that it ignores small bumps.
    /// Should be much less than the radius.
    float SkinWidth = 0.1f;

    const Vector3& Centre() const { return _centre; }
    void SetCentre(const Vector3& centre);
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    /// From end to end.
    float Height() const { return _height; }
    void SetHeight(float height);

protected:
    std::shared_ptr<Shape> MakeShape(const Vector3& scale) const override;

private:
    Vector3 _centre;
    float _radius = 0.9f;
    float _height = 4.3f;
};

} // namespace tarnwick
