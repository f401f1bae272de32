#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

class FirstPersonMover;

// What robots ask of the ground they stand on.

/// Ground that travels: its place is a function of the server's clock. While it is enabled, MovingGrounds knows it.
class MovingGround
{
public:
    virtual ~MovingGround() = default;
    virtual bool IsCurrentlyMoving() const { return false; }
    /// Puts it where that tick has it.
    virtual void StandAsInFrame(int /*serverFrame*/) {}
    /// How far it goes between two moments of server time.
    virtual Vector3 GetPositionDiff(float /*startTime*/, float /*endTime*/) const { return {}; }
    /// How far it goes in the tick that begins then.
    virtual Vector3 GetMoveVelocityPerFrameDelta(float /*velocityAtTime*/) const { return {}; }
};

/// Ground that throws whoever steps on it.
class LaunchingGround
{
public:
    virtual ~LaunchingGround() = default;
    virtual int GetUniqueSceneIndex() const { return 0; }
    /// Ends in the robot's TriggerJump.
    virtual void SendCharacterFlying(FirstPersonMover& /*character*/, bool /*createVFX*/) {}
};

/// Ground that drags along whoever stands on it.
class ConveyingGround
{
public:
    virtual ~ConveyingGround() = default;
    virtual Vector3 GetCurrentMoveSpeed() const { return {}; }
};

} // namespace tarnwick
