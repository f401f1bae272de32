#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// A volume on a part that stands far out of a robot, such as a tail: what is solid in it pushes the robot forwards.
class PushCharacterIfTouchingEnvironment : public Component
{
public:
    /// A second, for each thing that it touches.
    float ForwardVelocityToAdd = 0;

    static void Describe(TypeOf<PushCharacterIfTouchingEnvironment>& type);
    void OnStarted() override;
    void OnTriggerStay(Collider& other) override;

private:
    Ref<Character> _owner;
};

} // namespace tarnwick
