#pragma once
#include "engine/base/Vector.h"
#include <optional>

namespace tarnwick
{

class Animator;
class Object;

/// Nobody tells the legs how the ground moves below them: that the robot turns on the spot, goes elsewhere than they
/// point, is held up by a wall or has stepped off a ledge. This sees it from where the model is, the same on every
/// peer, and tells the animators, so that no foot slides. The parameters are listed in docs/animation.md.
class Gait
{
public:
    /// Once a tick, before the animators advance.
    void Follow(const Object& model, Animator& legs, Animator* upper);

private:
    void followTurn(float rate, Animator& legs);
    void followWay(const Vector3& velocity, float yaw, Animator& legs);
    void followFall(const Object& model, float sinking, bool isJumping);

    std::optional<Vector3> _lastPosition;
    float _lastYaw = 0, _turning = 0, _heading = 0, _pace = 0;
    float _secondsHeldUp = 0;
    bool _isInAir = false;
};

} // namespace tarnwick
