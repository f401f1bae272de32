#include "ai/AICutsceneFollowController.h"
#include "core/foundation/TimeManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void AICutsceneFollowController::Describe(TypeOf<AICutsceneFollowController>& type)
{
    type.Base<AIController>();
    type.Field("HorzinotalCursorMovementPerRelativeRotation",
               &AICutsceneFollowController::HorzinotalCursorMovementPerRelativeRotation);
    type.Field("RunForwardUntilRange", &AICutsceneFollowController::RunForwardUntilRange);
}

void AICutsceneFollowController::OnFrame()
{
    if (!_targetTransform || TimeManager::Instance()->IsGamePaused())
        return;
    const Vector3 way = _targetTransform->Position() - Position();
    const bool isOnItsWay = way.Length() > RunForwardUntilRange;
    // The key has to be released explicitly. Otherwise, the robot would run past its mark.
    _character->SetUpKeyDown(isOnItsWay);
    const float wanted = YawOf(isOnItsWay ? way : _targetTransform->Forward());
    _character->SetHorizontalCursorMovement(DeltaAngle(YawOf(Forward()), wanted) *
                                            HorzinotalCursorMovementPerRelativeRotation *
                                            (60 * Time().Delta)); // the factor is for frames of 1/60 s
}

} // namespace tarnwick
