#pragma once
#include "engine/base/Bounds.h"
#include <vector>

namespace tarnwick
{

class MovingPlatform;

/// What a platform does to whatever stands below it when it comes down: shoves it aside, or crushes it where there is
/// no room. Only asks the platform where it is at which moment. Made for one question and then dropped.
class PlatformUnderside
{
public:
    explicit PlatformUnderside(const MovingPlatform& platform) : _platform(platform) {}

    /// Whether all that is solid of the platform lies higher.
    bool IsAbove(const Vector3& point) const;
    /// How far something that stands below must go aside in that tick so as not to be crushed; nothing while it is safe
    /// or has nowhere to go.
    Vector3 GetWayOutFromBelow(const Vector3& feet, float radius, float height, int serverFrame) const;
    /// Whether the platform sinks in that tick into something that stands below it.
    bool ComesDownOn(const Vector3& feet, float radius, float height, int serverFrame) const;

private:
    std::vector<Bounds> solidBoxes() const;
    Bounds solidBox() const;

    const MovingPlatform& _platform;
};

} // namespace tarnwick
