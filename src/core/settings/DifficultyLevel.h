#pragma once

namespace tarnwick
{

/// How hard the story is. Stored by number.
enum class DifficultyLevel : int
{
    Normal,
    Hard,
    Insane
};

} // namespace tarnwick
