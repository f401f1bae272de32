#pragma once
#include "engine/base/Bounds.h"
#include <vector>

namespace tarnwick
{

class MovingPlatform;

/// Handles anything that is below a platform when it comes down: it is pushed aside, or crushed if there is no room.
/// This class only reads the platform's position over time. Create one for a single query.
class PlatformUnderside
{
public:
    explicit PlatformUnderside(const MovingPlatform& platform) : _platform(platform) {}

    /// True if every collider of the platform is above `point`.
    bool IsAbove(const Vector3& point) const;
    /// How far something below the platform must move aside in that tick to avoid being crushed; zero while it is safe,
    /// or if it has nowhere to go.
    Vector3 GetWayOutFromBelow(const Vector3& feet, float radius, float height, int serverFrame) const;
    /// True if the platform moves down into something below it in that tick.
    bool ComesDownOn(const Vector3& feet, float radius, float height, int serverFrame) const;

private:
    std::vector<Bounds> solidBoxes() const;
    Bounds solidBox() const;

    const MovingPlatform& _platform;
};

} // namespace tarnwick
