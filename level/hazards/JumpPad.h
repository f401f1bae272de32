#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Throws whoever steps on it.
class JumpPad : public Component
{
public:
    /// Enemies seek it from no farther; 0 for from anywhere.
    float AIMaxSeekDistance = 0;

    int GetUniqueSceneIndex() const
    {
        NotYet();
        return 0;
    }
    /// Ends in the robot's TriggerJump.
    virtual void SendCharacterFlying(FirstPersonMover& /*character*/, bool /*createVFX*/) { NotYet(); }
};

/// Stands on the floor of a pad, where robots look for it.
class JumpPadReference : public Component
{
public:
    Ref<tarnwick::JumpPad> JumpPad;
};

} // namespace tarnwick
