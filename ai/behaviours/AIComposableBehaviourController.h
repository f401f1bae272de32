#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class AIBehaviour;
class FirstPersonMover;

/// A mind that is put together of AIBehaviours. By itself it only faces its opponent and walks up to him, unless a
/// behaviour claims turning or walking.
class AIComposableBehaviourController : public AIController
{
public:
    float DistanceToMoveTowardsOpponent = 0;
    /// Units of looking in a tick: while it is far off, and for each degree when it is nearly there.
    float ConstantTurnSpeed = 0, NearTurnSpeed = 0;
    /// Copied when it is first enabled. Earlier ones go first.
    std::vector<Ref<AIBehaviour>> AIBehaviourTemplates;

    static void Describe(TypeOf<AIComposableBehaviourController>& type);

    /// So many degrees down, and to the right.
    void RotateTowardsTarget(float relativeRotationX, float relativeRotationY);
    // In this tick, so far.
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
