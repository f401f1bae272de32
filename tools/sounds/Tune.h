#pragma once
#include <cstdint>
#include <span>

namespace tarnwick
{

/// How long a MIDI file takes from its first beat to its last, in seconds; 0 when it is none.
double LengthOfTune(std::span<const uint8_t> midi);

} // namespace tarnwick
