#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// A volume on a part that sticks far out of a robot, such as a tail. Solid objects inside it push the robot forwards.
class PushCharacterIfTouchingEnvironment : public Component
{
public:
    /// Per second, for each object that it touches.
    float ForwardVelocityToAdd = 0;

    static void Describe(TypeOf<PushCharacterIfTouchingEnvironment>& type);
    void OnStarted() override;
    void OnTriggerStay(Collider& other) override;

private:
    Ref<Character> _owner;
};

} // namespace tarnwick
