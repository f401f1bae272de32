#include "ai/behaviours/AIBehaviour.h"
#include "ai/behaviours/AIComposableBehaviourController.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIBehaviour::Initialize(AIController& controller)
{
    _controller = controller;
    _character = controller.GetCharacter();
}

void ComposableFirstPersonMoverBehaviour::Initialize(AIController& controller)
{
    AIBehaviour::Initialize(controller);
    _firstPersonMover = controller.Find<FirstPersonMover>();
    _composableController = controller.As<AIComposableBehaviourController>();
}

bool ComposableFirstPersonMoverBehaviour::hasAliveCharacter() const
{
    return _firstPersonMover && _firstPersonMover->IsAttachedAndAlive() && _firstPersonMover->HasCharacterModel();
}

} // namespace tarnwick
