#pragma once
#include "engine/base/Vector.h"
#include <optional>

namespace tarnwick
{

/// The velocity that carries a thing thrown at `angle` degrees above the horizon from one point to another. `gravity`
/// is the acceleration along y, below zero. None when no throw at that angle gets there.
std::optional<Vector3> LaunchVelocity(const Vector3& from, const Vector3& to, float angle, float gravity);

} // namespace tarnwick
