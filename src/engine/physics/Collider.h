#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include <memory>

namespace tarnwick
{

class RigidBody;
class Shape;
class Space;
struct Proxy;

/// A shape in the world that follows its object, including its scale. It is either solid or a trigger.
///
/// A trigger stops nothing. It reports every collider that it meets to the components on its own object and on the
/// other one (Component::OnTriggerEnter, Stay, Exit; one call per collider). It reports colliders of all layers that
/// its own layer collides with, including other triggers, colliders that never move, parts of the same robot, and
/// anything that is already inside when it is enabled. Only colliders of the same object never meet. If one of the two
/// is disabled or destroyed, OnTriggerExit is not called.
///
/// A collider belongs to the nearest RigidBody on its object or above. Without one, it is level geometry.
class Collider : public Component, private PoseFollower
{
public:
    ~Collider() override;
    static void Describe(TypeOf<Collider>& type);

    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool trigger);
    /// Affect all colliders on an object and below, including inactive ones.
    static void SetTriggersBelow(Object& root, bool trigger);
    static void SetEnabledBelow(Object& root, bool enabled);

    /// For two colliders that touch, the average of both values applies.
    float Friction = 0.6f;
    float Bounce = 0;

    /// The bounding box in the world. It is correct immediately after any change, and also for disabled colliders.
    /// Empty while there is no shape.
    Bounds Box() const;
    /// Finds where a ray enters that box. For a start inside the box, `distance` is 0 and the result is false.
    bool RayMeetsBox(const Ray& ray, float& distance) const;
    /// The body that the collider belongs to, or null.
    Found<RigidBody> Body() const;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    /// Returns the shape for this world scale, or null.
    virtual std::shared_ptr<Shape> MakeShape(const Vector3& scale) const = 0;
    /// Call this after a change of size or content. The collider remains the same one: a trigger that it is still
    /// inside of does not report it as entering again.
    void ShapeChanged();

private:
    friend class Space;
    friend class CharacterCapsule;
    const std::shared_ptr<Shape>& shapeAt(const Vector3& scale) const;
    void OnPoseChanged() override;
    void OnParentChanged() override;

    bool _isTrigger = false;
    Space* _space = nullptr;
    Proxy* _proxy = nullptr; // while enabled
    mutable std::shared_ptr<Shape> _shape;
    mutable Vector3 _shapeScale;
    mutable bool _shapeIsRight = false;
};

} // namespace tarnwick
