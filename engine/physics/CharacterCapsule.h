#pragma once
#include "engine/physics/Collider.h"
#include "engine/world/Layers.h"

namespace tarnwick
{

/// A collider that a capsule touched while it moved; a concave one once for each of its sides.
struct CapsuleTouch
{
    Collider& Other;
    Vector3 Point;
    /// Out of the other collider.
    Vector3 Normal;
    /// Where the capsule was to go; length one, or zero.
    Vector3 Direction;
};

/// For components on the capsule's object that want to hear, inside CharacterCapsule::Move, of each collider it
/// touches.
class HearsCapsule
{
public:
    virtual ~HearsCapsule() = default;
    virtual void OnCapsuleTouch(const CapsuleTouch& touch) = 0;
};

/// An upright capsule that goes where it is told: it slides along walls, climbs steps and stops at what is too steep.
/// It has no gravity and no speed of its own. To everybody else it is a solid collider.
class CharacterCapsule : public Collider
{
public:
    static void Describe(TypeOf<CharacterCapsule>& type);

    /// Which sides met something.
    struct Touched
    {
        bool Sides = false, Above = false, Below = false;
    };
    /// Moves the object at once, as far as solid colliders let it. Does nothing while disabled.
    Touched Move(const Vector3& displacement);

    /// Which layers stop it, of those that its own layer meets.
    uint32_t StoppedBy = Layers::Everything;
    /// The highest step that it climbs by itself.
    float StepHeight = 1;
    /// Degrees; on steeper ground it slides down, and cannot walk up.
    float SteepestSlope = 45;
    /// How deep something may reach into it before it stops: unevenness below that is not felt. Much less than the
    /// radius.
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
