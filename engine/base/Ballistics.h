#pragma once
#include "engine/base/Vector.h"
#include <optional>

namespace tarnwick
{

/// Returns the velocity that takes an object from one point to another if it is thrown at `angle` degrees above the
/// horizon. `gravity` is the acceleration along y, below zero. Null if no throw at that angle reaches the target.
std::optional<Vector3> LaunchVelocity(const Vector3& from, const Vector3& to, float angle, float gravity);

} // namespace tarnwick
