/*
 * Computes a platform's position from server time alone, by counting the completed trips and
 * interpolating along the current one.
 */
#include "level/hazards/PlatformMotion.h"
#include "core/util/NumberUtils.h"

namespace tarnwick
{

int PlatformMotion::LengthsCompletedAt(float time) const
{
    // With a start at 10, a length of 4 and an end at 21, 11 / 4 = 2.75 rounds to 3. That is odd,
    // so the platform rests at EndPosition.
    if (IsStoppedAt(time))
        return RoundToInt((EndTime - StartTime) / TimeToTravel);
    return CutToInt(std::max(time - StartTime, 0.0f) / TimeToTravel);
}

float PlatformMotion::TimeInLengthAt(float time) const
{
    return IsStoppedAt(time) ? 0 : time - StartTime - TimeToTravel * static_cast<float>(LengthsCompletedAt(time));
}

Vector3 PlatformMotion::PositionAt(float time, bool easeInOut) const
{
    float part = Clamp01(TimeInLengthAt(time) / TimeToTravel);
    if (easeInOut)
        part = NumberUtils::EaseInOutQuad(0, 1, part);
    return IsHeadingForEndAt(time) ? Lerp(StartPosition, EndPosition, part) : Lerp(EndPosition, StartPosition, part);
}

} // namespace tarnwick
