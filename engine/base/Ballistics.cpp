/*
 * Solves the parabola of a throw for its horizontal speed.
 */
#include "engine/base/Ballistics.h"

namespace tarnwick
{

std::optional<Vector3> LaunchVelocity(const Vector3& from, const Vector3& to, float angle, float gravity)
{
    Vector3 way = (to - from).Flat();
    float distance = way.Length(), rise = std::tan(angle * DegreesToRadians);
    // At 45 degrees, 10 away on the level and gravity -10: the root of 500 / 10, about 7.07.
    float along = std::sqrt(-gravity * 0.5f * distance * distance / (from.Y - to.Y + distance * rise));
    Vector3 velocity = way.Unit() * along + Vector3::Up() * (along * rise);
    // A target above the line of aim put a negative number under the root; its NaN ends here.
    return velocity.IsFinite() ? std::optional(velocity) : std::nullopt;
}

} // namespace tarnwick
