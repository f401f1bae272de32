#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

/// The few numbers that determine a platform's position at any point in server time. A length is one trip along the
/// track, counted from StartTime: even ones lead from the start to the end, odd ones back.
struct PlatformMotion
{
    Vector3 StartPosition, EndPosition;
    float TimeToTravel = 1;
    float StartTime = 0;
    /// When it stops; negative if it never does.
    float EndTime = 0;

    bool operator==(const PlatformMotion&) const = default;
    /// A client whose clock is behind may ask about a time before StartTime. The platform then counts as being at its
    /// start.
    bool IsStoppedAt(float time) const { return EndTime >= 0 && std::max(time, StartTime) >= EndTime; }
    /// Once stopped, the platform counts as having reached the nearest end.
    int LengthsCompletedAt(float time) const;
    bool IsHeadingForEndAt(float time) const { return LengthsCompletedAt(time) % 2 == 0; }
    /// Seconds since it left the last end; 0 if it has stopped.
    float TimeInLengthAt(float time) const;
    Vector3 PositionAt(float time, bool easeInOut) const;
};

} // namespace tarnwick
