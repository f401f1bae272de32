#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AIComposableBehaviourController;
class AIController;
class Character;
class FirstPersonMover;

/// A single behaviour of an AIComposableBehaviourController. It is on a child object of the robot, and presses the
/// robot's keys.
class AIBehaviour : public Component
{
public:
    /// Overrides must call this first.
    virtual void Initialize(AIController& controller);
    /// Called once per tick while there is an opponent. `positionDiff` points from the robot to the opponent. The
    /// angles are how far the robot would have to tilt down and turn right to face the opponent.
    virtual void UpdateBehaviour(Character& /*targetOpponentCharacter*/, const Vector3& /*positionDiff*/,
                                 float /*relativeRotationX*/, float /*relativeRotationY*/)
    {
    }

    // While these return true, other behaviours must leave that part of the controls alone.
    virtual bool DisableOtherTurningThisFrame() const { return false; }
    virtual bool DisableOtherMovementInputThisFrame() const { return false; }
    virtual bool DisableOtherWeaponsFireThisFrame() const { return false; }

protected:
    Ref<AIController> _controller;
    Ref<Character> _character;
};

/// Base of behaviours for two-legged robots. They do nothing in other robots.
class ComposableFirstPersonMoverBehaviour : public AIBehaviour
{
public:
    void Initialize(AIController& controller) override;

protected:
    bool hasAliveCharacter() const;

    Ref<FirstPersonMover> _firstPersonMover;
    Ref<AIComposableBehaviourController> _composableController;
};

} // namespace tarnwick
