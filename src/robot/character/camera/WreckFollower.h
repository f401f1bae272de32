#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Ref.h"

namespace tarnwick
{

class Object;

/// Keeps a dead player's robot in the middle of the picture while it sinks to the ground, and leads the camera's rig
/// after the wreck, wherever it is thrown or carried.
class WreckFollower
{
public:
    /// Call this when the robot has died and the camera stays in the level.
    void Follow(Object& part) { _wreck = &part; }
    bool HasWreck() const { return _wreck; }
    /// False while the wreck falls out of the level.
    bool CanReachWreck() const { return _wreck && !_fallsOut; }
    /// From 0 for a living robot to 1 for a wreck that has had time to fall, even if it still leans on a wall.
    float Fallen() const { return _fallen; }
    /// Call this in every frame, with the topmost part of the rig.
    void Update(Object& rig, bool isRobotDead);
    /// Returns what the camera should keep in sight: the chest of a living robot, the wreck of a dead one, or else the
    /// place where it sinks to the ground.
    Vector3 Middle(const Vector3& chest, float size) const;

private:
    Ref<Object> _wreck;
    float _fallen = 0;
    bool _fallsOut = false;
};

} // namespace tarnwick
