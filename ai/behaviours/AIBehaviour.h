#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AIComposableBehaviourController;
class AIController;
class Character;
class FirstPersonMover;

/// One thing that an AIComposableBehaviourController does. It stands on a child of the robot and presses its keys.
class AIBehaviour : public Component
{
public:
    /// Whoever overrides it calls it first.
    virtual void Initialize(AIController& controller);
    /// Once a tick, while there is an opponent. `positionDiff` leads from the robot to him; the angles are how far it
    /// would have to tilt down and to turn right to face him.
    virtual void UpdateBehaviour(Character& /*targetOpponentCharacter*/, const Vector3& /*positionDiff*/,
                                 float /*relativeRotationX*/, float /*relativeRotationY*/)
    {
    }

    // What it keeps to itself for now.
    virtual bool DisableOtherTurningThisFrame() const { return false; }
    virtual bool DisableOtherMovementInputThisFrame() const { return false; }
    virtual bool DisableOtherWeaponsFireThisFrame() const { return false; }

protected:
    Ref<AIController> _controller;
    Ref<Character> _character;
};

/// One for robots on two legs. In others it does nothing.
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
