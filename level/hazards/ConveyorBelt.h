#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class GarbageTarget;
class ScrollMaterial;

/// The volume above a belt: it shifts the loose pieces that lie in it.
class ConveyorMoveArea : public Component
{
public:
    /// Units a second.
    float MoveSpeed = 0;

    static void Describe(TypeOf<ConveyorMoveArea>& type);

    Vector3 GetCurrentMoveSpeed() const { return Forward() * (MoveSpeed * _speedMultiplier); }
    /// Levels come from other players, too.
    void SetSpeedMultiplier(float speedMultiplier) { _speedMultiplier = std::clamp(speedMultiplier, -100.0f, 100.0f); }

    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void forget(GarbageTarget* garbage);

    float _speedMultiplier = 1;
    std::vector<Ref<GarbageTarget>> _listOfTargetsInsideTrigger;
};

/// Carries along its forward axis what lies on it. Robots ask it how fast, and carry themselves; its own volume moves
/// the rest. Each peer runs its own.
class ConveyorBelt : public Component
{
public:
    /// 0 and less mean 1.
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
