#pragma once
#include "engine/describe/TypeOf.h"
#include "level/hazards/PerformActionOnEachObjectThatIsInsideTrigger.h"

namespace tarnwick
{

class GarbageTarget;
class ScrollMaterial;

/// The volume above a belt. It moves the loose pieces inside it.
class ConveyorMoveArea : public PerformActionOnEachObjectThatIsInsideTrigger<GarbageTarget>
{
public:
    /// Units per second.
    float MoveSpeed = 0;

    static void Describe(TypeOf<ConveyorMoveArea>& type);

    Vector3 GetCurrentMoveSpeed() const { return Forward() * (MoveSpeed * _speedMultiplier); }
    /// Limited, because levels also come from other players.
    void SetSpeedMultiplier(float speedMultiplier) { _speedMultiplier = std::clamp(speedMultiplier, -100.0f, 100.0f); }

    GarbageTarget* GetObjectFromCollider(Collider& otherCollider) override;
    void ActionOnEachObject(GarbageTarget& garbageTarget) override;
    void OnPhysicsStep() override;

private:
    float _speedMultiplier = 1;
};

/// Carries whatever lies on it along its forward axis. Robots ask for its speed and move themselves; its own volume
/// moves everything else. Each peer runs its own belt.
class ConveyorBelt : public Component
{
public:
    /// 0 or less means 1.
    float DefaultSpeedMultiplier = -1;
    Ref<ConveyorMoveArea> MoveArea;
    std::vector<Ref<ScrollMaterial>> ScrollMaterials;
    bool ReverseDirectionWhileCombatNotActive = false, StopWhenWonLevel = false;

    static void Describe(TypeOf<ConveyorBelt>& type);

    Vector3 GetCurrentMoveSpeed() const { return MoveArea->GetCurrentMoveSpeed(); }
    void SetSpeedMultiplier(float speedMultiplier);
    void SetInitialSpeedMultiplier();

    void OnStarted() override;
    void OnFrame() override;
};

} // namespace tarnwick
