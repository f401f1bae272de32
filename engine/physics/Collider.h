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

/// A shape in the world that follows its object, scale included. It is either solid or a trigger: a volume that stops
/// nothing and tells the components on its own object, and on the other's, about every collider it meets
/// (Component::OnTriggerEnter, Stay, Exit; one call a collider). All layers that meet count; so do other triggers,
/// colliders that never move, parts of the same robot, and whatever is inside already when it is switched on; only
/// colliders of one and the same object never meet. When one side is disabled or destroyed there is no exit.
///
/// A collider belongs to the nearest RigidBody on its object or above; without one it is level geometry.
class Collider : public Component, private PoseFollower
{
public:
    ~Collider() override;
    static void Describe(TypeOf<Collider>& type);

    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool trigger);
    /// Of all colliders below an object, itself included, the inactive ones too.
    static void SetTriggersBelow(Object& root, bool trigger);
    static void SetEnabledBelow(Object& root, bool enabled);

    /// How it rubs and bounces; for two that touch the mean counts.
    float Friction = 0.6f;
    float Bounce = 0;

    /// The box around it in the world, right at once after any change. Empty while there is no shape. Asking works for
    /// disabled ones too.
    Bounds Box() const;
    /// Where a ray enters that box. A start inside gives 0 and false.
    bool RayMeetsBox(const Ray& ray, float& distance) const;
    /// The body it belongs to, or none.
    Found<RigidBody> Body() const;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    /// The shape for this scale in the world, or none.
    virtual std::shared_ptr<Shape> MakeShape(const Vector3& scale) const = 0;
    /// After a change of size or content: it stays the same collider, inside what it was inside of.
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
