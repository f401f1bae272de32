#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Replaces each "$Name" with the text from "%let Name = …", and "$Name*4" with four copies of it. Throws
/// std::runtime_error for a name that has not been defined yet.
std::string ExpandTune(std::string_view text);

/// Returns the length of a MIDI file from its first beat to its last, in seconds. Returns 0 if it is not a MIDI file.
double LengthOfTune(std::span<const uint8_t> midi);

} // namespace tarnwick
