#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class AIBehaviour;
class FirstPersonMover;

/// An AI that is composed of AIBehaviours. By itself, it only faces its opponent and approaches it, unless a behaviour
/// takes over turning or moving.
class AIComposableBehaviourController : public AIController
{
public:
    float DistanceToMoveTowardsOpponent = 0;
    /// Cursor movement per tick: a constant while the angle is large, and the amount per degree when it is small.
    float ConstantTurnSpeed = 0, NearTurnSpeed = 0;
    /// Copied when the controller is first enabled. They run in this order.
    std::vector<Ref<AIBehaviour>> AIBehaviourTemplates;

    static void Describe(TypeOf<AIComposableBehaviourController>& type);

    /// The angles are in degrees, downwards and to the right.
    void RotateTowardsTarget(float relativeRotationX, float relativeRotationY);
    // The state in the current tick so far.
    bool IsTurningInputDisabledByAnyAIBehaviour() const { return _disableTurningFromAIBehaviour; }
    bool IsMovementInputDisabledByAnyAIBehaviour() const { return _disableMovementFromAIBehaviour; }
    bool IsWeaponInputDisabledByAnyAIBehaviour() const { return _disableWeaponsFromAIBehaviour; }

    void OnEnabled() override;
    void OnPhysicsStep() override;

private:
    float getTiltToOpponent() const;
    void addClaimsOf(const AIBehaviour& behaviour);

    Ref<FirstPersonMover> _firstPersonMover;
    std::optional<std::vector<Ref<AIBehaviour>>> _aiBehaviours;
    bool _disableTurningFromAIBehaviour = false, _disableMovementFromAIBehaviour = false,
         _disableWeaponsFromAIBehaviour = false;
};

} // namespace tarnwick
