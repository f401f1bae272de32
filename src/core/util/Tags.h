#pragma once
#include <string_view>

/// Tags that mark level geometry.
namespace tarnwick::Tags
{

inline constexpr std::string_view Environment = "Environment";
/// Ignored by pathfinding.
inline constexpr std::string_view EnvironmentNoPathfinding = "EnvironmentNoPathfinding";
/// Keeps its material while selected in the level editor.
inline constexpr std::string_view DontSwapMaterialInEditor = "DontSwapMaterialInEditor";

inline bool IsEnvironment(std::string_view tag) { return tag == Environment || tag == EnvironmentNoPathfinding; }

} // namespace tarnwick::Tags
