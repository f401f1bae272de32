#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class CommentatorAnimator;

/// Keeps an emperor that is placed in a level on the ground, whatever his legs do.
class EmperorHolder : public Component
{
public:
    bool DontLookAtPlayer = false;
    Ref<tarnwick::CommentatorAnimator> CommentatorAnimator;
    /// His animations raise the first object to lower him. The second one carries his body.
    Ref<Object> LegsCollider, ChildTransform;

    static void Describe(TypeOf<EmperorHolder>& type);

    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    float _floorStartPositionY = 0;
    Vector3 _localPos;
    float _localStartY = 0;
};

} // namespace tarnwick
