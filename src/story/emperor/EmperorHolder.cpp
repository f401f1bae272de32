/*
 * Shifts the body each frame by the opposite of the legs collider's movement since enabling, so
 * that the two cancel out.
 */
#include "story/emperor/EmperorHolder.h"
#include "presentation/speech/CommentatorAnimator.h"

namespace tarnwick
{

void EmperorHolder::Describe(TypeOf<EmperorHolder>& type)
{
    type.Field("DontLookAtPlayer", &EmperorHolder::DontLookAtPlayer).IncludeInLevelEditor();
    type.Field("CommentatorAnimator", &EmperorHolder::CommentatorAnimator);
    type.Field("LegsCollider", &EmperorHolder::LegsCollider);
    type.Field("ChildTransform", &EmperorHolder::ChildTransform);
}

void EmperorHolder::OnEnabled()
{
    _floorStartPositionY = LegsCollider->LocalPosition().Y;
    _localPos = ChildTransform->LocalPosition();
    _localStartY = _localPos.Y;
}

void EmperorHolder::OnStarted()
{
    if (CommentatorAnimator)
        CommentatorAnimator->DontLookAtPlayer = DontLookAtPlayer;
}

void EmperorHolder::OnFrame()
{
    // If the collider rises from 1 to 1.4, a body that started at 3 goes to 2.6. X and Z stay at
    // their recorded values.
    const float raised = LegsCollider->LocalPosition().Y - _floorStartPositionY;
    ChildTransform->SetLocalPosition({_localPos.X, _localStartY - raised, _localPos.Z});
}

} // namespace tarnwick
