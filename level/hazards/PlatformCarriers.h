#pragma once
#include "engine/describe/TypeOf.h"
#include "level/hazards/PerformActionOnEachObjectThatIsInsideTrigger.h"

namespace tarnwick
{

class FirstPersonMover;
class GarbageTarget;
class MovingPlatform;

/// A volume around a platform's sides: robots in it are pushed out of its way while it moves.
class MovingPlatformCharacterPusher : public PerformActionOnEachObjectThatIsInsideTrigger<FirstPersonMover>
{
public:
    Ref<tarnwick::MovingPlatform> MovingPlatform;

    static void Describe(TypeOf<MovingPlatformCharacterPusher>& type);
    /// The solid object that it stands for.
    void SetOwnerTransform(Object* ownerTransform) { _ownerTransform = ownerTransform; }

    FirstPersonMover* GetObjectFromCollider(Collider& otherCollider) override;
    void ActionOnEachObject(FirstPersonMover& mover) override;
    void OnPhysicsStep() override;

private:
    Ref<Object> _ownerTransform;
};

/// A volume around a platform: loose pieces in it travel along, and those below it are swept aside before it comes down
/// on them, or crushed where there is no room. Each peer moves its own.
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

    /// Within one step.
    std::vector<GarbageTarget*> _garbageMoved;
};

} // namespace tarnwick
