#pragma once
#include "engine/describe/TypeOf.h"
#include "level/hazards/PerformActionOnEachObjectThatIsInsideTrigger.h"

namespace tarnwick
{

class FirstPersonMover;
class GarbageTarget;
class MovingPlatform;

/// A volume around the sides of a platform. While the platform moves, it pushes the robots inside out of the way.
class MovingPlatformCharacterPusher : public PerformActionOnEachObjectThatIsInsideTrigger<FirstPersonMover>
{
public:
    Ref<tarnwick::MovingPlatform> MovingPlatform;

    static void Describe(TypeOf<MovingPlatformCharacterPusher>& type);
    /// The solid object that this volume was made for.
    void SetOwnerTransform(Object* ownerTransform) { _ownerTransform = ownerTransform; }

    FirstPersonMover* GetObjectFromCollider(Collider& otherCollider) override;
    void ActionOnEachObject(FirstPersonMover& mover) override;
    void OnPhysicsStep() override;

private:
    Ref<Object> _ownerTransform;
};

/// A volume around a platform. Loose pieces inside it travel with the platform. Pieces below the platform are pushed
/// aside before it comes down on them, or crushed if there is no room. Each peer moves its own pieces.
class PlatformMoveArea : public PerformActionOnEachObjectThatIsInsideTrigger<GarbageTarget>
{
public:
    Ref<tarnwick::MovingPlatform> MovingPlatform;

    static void Describe(TypeOf<PlatformMoveArea>& type);

    GarbageTarget* GetObjectFromCollider(Collider& otherCollider) override;
    void ActionOnEachObject(GarbageTarget& garbageTarget) override;
    void OnPhysicsStep() override;

private:
    void clearAway(Object& piece, const Vector3& middle) const;

    /// The pieces of the current physics step.
    std::vector<GarbageTarget*> _garbageMoved;
};

} // namespace tarnwick
