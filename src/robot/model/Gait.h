#pragma once
#include "engine/base/Vector.h"
#include <optional>

namespace tarnwick
{

class Animator;
class Object;

/// Tells a robot's animators how the ground moves below its feet, so that no foot slides. The robot may turn on the
/// spot, move in another direction than its legs point, be blocked by a wall, or step off a ledge. Gait derives this
/// from the position of the model, so it is the same on every peer. The animator parameters are listed in
/// docs/animation.md.
class Gait
{
public:
    /// Call this once per tick, before the animators advance.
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
