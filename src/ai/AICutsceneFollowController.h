#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

/// Makes a robot in a cutscene walk to a mark, and then face the same way as the mark.
class AICutsceneFollowController : public AIController
{
public:
    /// Cursor movement per frame, for each degree that the robot has to turn.
    float HorzinotalCursorMovementPerRelativeRotation = 0.02f;
    float RunForwardUntilRange = 3;

    static void Describe(TypeOf<AICutsceneFollowController>& type);

    void SetTargetTransform(Object* targetTransform) { _targetTransform = targetTransform; }

    void OnFrame() override;

private:
    Ref<Object> _targetTransform;
};

} // namespace tarnwick
