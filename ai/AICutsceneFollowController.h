#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

/// Walks an actor to a mark, and there turns it the way the mark faces.
class AICutsceneFollowController : public AIController
{
public:
    /// Units of looking in a frame, for each degree that it is off.
    float HorzinotalCursorMovementPerRelativeRotation = 0.02f;
    float RunForwardUntilRange = 3;

    static void Describe(TypeOf<AICutsceneFollowController>& type);

    void SetTargetTransform(Object* targetTransform) { _targetTransform = targetTransform; }

    void OnFrame() override;

private:
    Ref<Object> _targetTransform;
};

} // namespace tarnwick
