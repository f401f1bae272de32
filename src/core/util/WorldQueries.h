#pragma once
#include "engine/world/App.h"

/// Angles and distances in the world. Angles are in degrees: 0 points along +z, 90 along +x.
namespace tarnwick::WorldQueries
{

inline float GetRotationYFromDirection(const Vector3& direction) { return YawOf(direction); }
inline float GetRotationYFromDirection(float directionX, float directionZ)
{
    return YawOf({directionX, 0, directionZ});
}
/// 30 points 30 degrees down, 330 points 30 degrees up.
inline float GetRotationXFromDirection(const Vector3& direction) { return PitchOf(direction); }
inline Vector3 GetDirectionFromYRotation(float rotationY)
{
    float angle = rotationY * DegreesToRadians;
    return {std::sin(angle), 0, std::cos(angle)};
}

/// True if the target is in a corridor that starts at `startPosition` and runs towards `rotationY`. Ignores heights.
inline bool IsTargetInDistanceFromLine(const Object& target, float maxDistanceFromLine, float maxRange,
                                       const Vector3& startPosition, float rotationY)
{
    Vector3 way = target.Position() - startPosition;
    way.Y = 0;
    float length = way.Length(), angle = std::abs(DeltaAngle(YawOf(way), rotationY));
    return length < maxRange && angle < 90 && length * std::sin(angle * DegreesToRadians) <= maxDistanceFromLine;
}

/// Returns all active components of type T in the loaded scenes that are at most `range` away.
template <class T>
std::vector<T*> GetAllOnbjectsInRangeOf(const Vector3& worldPosition, float range)
{
    std::vector<T*> all = App::Current().World.All<T>();
    std::erase_if(all, [&](T* one) { return Distance(one->Position(), worldPosition) > range; });
    return all;
}

} // namespace tarnwick::WorldQueries
