#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

/// The few numbers from which a platform's place follows for any moment of the server's clock. Lengths are counted
/// from StartTime: even ones lead from the start to the end, odd ones back.
struct PlatformMotion
{
    Vector3 StartPosition, EndPosition;
    float TimeToTravel = 1;
    float StartTime = 0;
    /// When it stops; below zero never.
    float EndTime = 0;

    bool operator==(const PlatformMotion&) const = default;
    /// A client whose clock is behind may ask about a moment before StartTime: it stands at its start then.
    bool IsStoppedAt(float time) const { return EndTime >= 0 && std::max(time, StartTime) >= EndTime; }
    /// A platform that has stopped counts the end that it is nearest to.
    int LengthsCompletedAt(float time) const;
    bool IsHeadingForEndAt(float time) const { return LengthsCompletedAt(time) % 2 == 0; }
    /// Seconds since it left the last end; 0 once it has stopped.
    float TimeInLengthAt(float time) const;
    Vector3 PositionAt(float time, bool easeInOut) const;
};

} // namespace tarnwick
