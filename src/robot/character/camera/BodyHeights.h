#pragma once

namespace tarnwick
{

/// How far parts of a robot of normal size are below its head.
constexpr float FromHeadToChest = 1.2f, FromHeadToHips = 2, FromHeadWhenLying = 3;

} // namespace tarnwick
