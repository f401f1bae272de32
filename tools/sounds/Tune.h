#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Puts what "%let Name = …" says in place of each "$Name", and "$Name*4" four times. Throws std::runtime_error for a
/// name that was not given before.
std::string ExpandTune(std::string_view text);

/// How long a MIDI file takes from its first beat to its last, in seconds; 0 when it is none.
double LengthOfTune(std::span<const uint8_t> midi);

} // namespace tarnwick
